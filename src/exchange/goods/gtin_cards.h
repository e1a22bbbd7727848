#pragma once

#include "grid_model.h"
#include "gtin_card_fields.h"
#include "ini_file.h"

#include <optional>

struct ProgramState;

/// What the participant himself tells of his goods, for labels and invoices: a file such as
/// "Gtin_tires_7701234567.ini" with a section for each GTIN.
class GtinCards
{
public:
    explicit GtinCards(const ProgramState &state);
    explicit GtinCards(const QString &fileName);

    /// All that have a card.
    QStringList gtins() const;

    /// Puts the card into its columns of the row; without a card they are empty.
    void read(const QString &gtin, GridModel::Row &row) const;

    /// What the goods are called on labels and invoices; "" where the card doesn't say.
    QString name(const QString &gtin) const;

    /// Keeps the card that stands in the row. Name and brand are kept where they differ from those
    /// of the catalogue, a price where it is not zero. An empty rate leaves the one that is there.
    /// False when the file can't be written; the user has been told by then. With the card as it
    /// was shown before the user changed it, only what he changed is written: the rest may be newer
    /// by now.
    bool write(const GridModel::Row &row, const GridModel::Row &shown = {});

    /// What the goods were sold for last.
    struct AgreedPrice {
        QString gtin;
        qint64 amount = 0; ///< of one piece, in kopecks
        bool holdsVat = false;
        QString vatRate;
    };
    bool writePrices(const QList<AgreedPrice> &prices);
    /// The agreed price with VAT that the card's price was reckoned from. Nothing when price or
    /// rate are others by now: imports and older versions change them without a word.
    std::optional<qint64> priceWithVat(const QString &gtin) const;

    /// One field of a card; an empty text removes it.
    struct Field {
        QString gtin;
        int column;
        QString text;
    };
    bool writeFields(const QList<Field> &fields);

    bool erase(const QString &gtin);

private:
    IniFile m_file;
};

/// What a file of prices, barcodes or Ozon ids can bring into the cards.
enum class CardImport { Price, Ean, OzonId };
/// The value in the first line that names the goods; empty when there is none or it is none of the
/// kind.
QString importedValue(const QStringList &lines, const QString &gtin, CardImport kind);
