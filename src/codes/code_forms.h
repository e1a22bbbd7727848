#pragma once

/// In which forms a product group's codes come.
enum class CodeForms {
    Usual,
    WithShort, ///< also as splitFluidCode() reads them
};
