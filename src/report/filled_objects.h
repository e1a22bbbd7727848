#pragma once

/// The pictures and barcodes of these names are filled by the program, label by label.
namespace FilledObjects
{
constexpr char symbol[] = "Picture1";  ///< the Data Matrix
constexpr char logo[] = "Picture2";    ///< shown when the user wants the logo
constexpr char barcode[] = "BarCode1"; ///< the row's own number
} // namespace FilledObjects
