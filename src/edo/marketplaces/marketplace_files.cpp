/*
 * Opens a marketplace's file and routes it by its content. An XML invoice is read and handed on at
 * once, while a workbook is kept in m_sheets so that takeSheet() can switch sheets without reading
 * the file again. take() decides what a sheet is: sales and acceptance acts replace the code
 * table, a buyout notice becomes an invoice and leaves the table alone. The results go out as
 * signals, and failures are shown to the user here.
 */
#include "marketplace_files.h"

#include "acceptance_act.h"
#include "busy.h"
#include "buyout_notice.h"
#include "dates.h"
#include "dialogs.h"
#include "marketplace_sheet.h"
#include "program_state.h"
#include "sales_report.h"
#include "unsaved_codes.h"
#include "upd_check.h"
#include "upd_reader.h"
#include "whole_file.h"

#include <QFileInfo>

namespace
{
struct Marketplace {
    QString title; ///< of the file dialog
    QString filter;
    QString folderKey;
    QString unreadable;
};

// The texts are built once and live as long as the program, so the reference may be kept. Any
// source other than OZ gets those of Wildberries.
const Marketplace &marketplaceOf(TableSource source)
{
    const QString advice = "\r\nПопробуйте открыть его в Excel и сохранить под другим именем"
                           "\r\nЗатем снова загрузите в программу";
    static const Marketplace wildberries = {
        "Выбор файла отчета, акта или УПД от Wildberries",
        "Файлы отчетов,актов или УПД от Wildberries (*.xlsx *.xml)", "PathWB",
        "Ошибка! Не удалось разобрать отчет от WildBerries" + advice};
    static const Marketplace ozon = {"Выбор файла отчета, акта или УПД от OZON",
                                     "Файлы отчетов или УПД от OZON (*.xlsx *.xml)", "PathOZ",
                                     "Ошибка! Не удалось разобрать отчет от Ozon" + advice};
    return source == TableSource::OZ ? ozon : wildberries;
}

/// Wildberries puts the codes into a sheet of their own, or behind a summary.
int sheetToTake(TableSource marketplace, const QList<Xlsx::Sheet> &sheets)
{
    if (marketplace == TableSource::OZ)
        return 0;
    // A sheet with this name wins wherever it stands. Without one, a workbook of exactly two
    // sheets gives its second, index 1, and any other number of sheets gives the first.
    for (int i = 0; i < sheets.size(); ++i) {
        if (sheets.at(i).name == "КИЗ")
            return i;
    }
    return sheets.size() == 2 ? 1 : 0;
}

/// Wildberries has traded through two companies.
QString buyerName(const QString &inn)
{
    // Any other INN, an empty one too, gets the second name.
    return inn == "7721546864" ? QString("ООО \"Вайлдберриз\"") : "ООО \"РВБ\"";
}
} // namespace

MarketplaceFiles::MarketplaceFiles(QWidget *window, ProgramState &state)
    : QObject(window)
    , m_window(window)
    , m_state(state)
{
}

void MarketplaceFiles::openWildberries()
{
    open(TableSource::WB);
}

void MarketplaceFiles::openOzon()
{
    open(TableSource::OZ);
}

void MarketplaceFiles::open(TableSource marketplace)
{
    const Marketplace &place = marketplaceOf(marketplace);
    const Dialogs::ChosenFiles chosen =
        askForFile(m_window, m_state.settings, place.folderKey,
                   {.title = place.title, .filters = {place.filter}});
    if (chosen.names.isEmpty())
        return;
    const QString fileName = chosen.names.first();
    if (QFileInfo(fileName).suffix().toLower() == "xml") {
        openInvoice(marketplace, fileName);
        return;
    }

    std::optional<QList<Xlsx::Sheet>> sheets;
    {
        // The inner block ends the busy state before an error is shown below.
        const Busy busy(m_window);
        sheets = Xlsx::read(fileName);
    }
    if (!sheets || sheets->isEmpty()) {
        showError(m_window, place.unreadable);
        return;
    }
    // These are replaced only after the file was read, so an unreadable one leaves the former
    // workbook in place for takeSheet().
    m_marketplace = marketplace;
    m_fileName = fileName;
    m_sheets = std::move(*sheets);
    take(sheetToTake(marketplace, m_sheets));
}

void MarketplaceFiles::openInvoice(TableSource marketplace, const QString &fileName)
{
    const std::optional<QByteArray> file = readWholeFile(fileName);
    if (!file) {
        showError(m_window, "Не удалось открыть файл " + fileName);
        return;
    }
    const std::optional<UpdDocument> document = readUpd(*file);
    if (!document) {
        showMessage(m_window, "Вы загрузили не корректный xml для УПД");
        return;
    }
    // The raw bytes go along with the parsed document, since makeUpd() builds the outgoing file
    // from the marketplace's supplied one.
    emit invoiceOpened({.source = marketplace == TableSource::OZ ? OutgoingUpd::Source::Ozon
                                                                 : OutgoingUpd::Source::Wildberries,
                        .file = *file,
                        .document = *document});
}

void MarketplaceFiles::takeSheet(int sheet)
{
    // An index out of range is ignored, and so is the sheet already taken, which would only load
    // the same sales again.
    if (sheet >= 0 && sheet < m_sheets.size() && sheet != m_taken)
        take(sheet);
}

void MarketplaceFiles::take(int sheet)
{
    // This refers into m_sheets, which therefore must not change until the handler below returns,
    // not even in a slot that its signals call.
    const QList<QStringList> &rows = m_sheets.at(sheet).rows;
    // Only sheets from Wildberries are examined; one from Ozon goes by the default kind.
    const MarketplaceSheet kind =
        m_marketplace == TableSource::WB ? marketplaceSheet(rows) : MarketplaceSheet();
    switch (kind.kind) {
    case MarketplaceSheet::Kind::Sales:
        takeSales(sheet, kind.buyerInn);
        break;
    case MarketplaceSheet::Kind::AcceptanceAct:
        takeAct(kind, rows);
        break;
    case MarketplaceSheet::Kind::BuyoutNotice:
        takeNotice(kind, rows);
        break;
    }
}

void MarketplaceFiles::takeSales(int sheet, const QString &buyerInn)
{
    std::vector<GridModel::Row> sales = salesOf(m_marketplace, m_sheets.at(sheet).rows);
    // A sheet without sales is reported before the question about unsaved codes, and the table
    // stays as it is.
    if (sales.empty()) {
        showError(m_window, marketplaceOf(m_marketplace).unreadable);
    } else if (mayLoseCodes(m_window, m_state)) {
        // Set only once the sheet is really going to be loaded. When takeSheet() is refused, the
        // former index stays and sheetsOpened reports that one.
        m_taken = sheet;
        m_state.codeTable.load(std::move(sales), codeLayout(TableContent::Sales), m_marketplace,
                               "Загружен файл: ", m_fileName);
        emit salesLoaded();
        // The buyer is announced only if the sheet names one, and after salesLoaded.
        if (!buyerInn.isEmpty())
            emit buyerFound(buyerInn, buyerName(buyerInn));
    }
    QStringList names;
    for (const Xlsx::Sheet &known : m_sheets)
        names << known.name;
    emit sheetsOpened(names, m_taken);
}

bool MarketplaceFiles::hasDate(const QDate &date, const QString &document, const QString &place)
{
    // It shows the error itself, so callers just stop when it returns false.
    if (date.isValid())
        return true;
    showError(m_window, "Не удалось прочитать дату документа \"" + document +
                            "\". Без неё УПД создать нельзя\r\nИсправьте дату в файле (" + place +
                            ") и загрузите его снова");
    return false;
}

void MarketplaceFiles::takeNotice(const MarketplaceSheet &notice, const QList<QStringList> &rows)
{
    // The setting under the participant's INN supplies the VAT rate for rows whose own can't be
    // read.
    const OutgoingUpd invoice =
        boughtOut(notice, rows, m_state.settings.ReadString(m_state.participant.inn(), "SnoWB"));
    // There is no question about unsaved codes, since the code table isn't touched.
    if (hasDate(invoice.basis.date, invoice.basis.name + " № " + invoice.basis.number,
                "в его названии, после слова \"от\""))
        emit invoiceOpened(invoice);
}

void MarketplaceFiles::takeAct(const MarketplaceSheet &act, const QList<QStringList> &rows)
{
    AcceptedGoods goods = acceptedGoods(act, rows);
    const QString unmarked = " товары без маркировки. Всего (" + QString::number(goods.unmarked) +
                             ")\r\nОни были удалены";
    // Nothing is left to ship, so the act ends here with the table unchanged. The message tells an
    // act with only unmarked goods from one that has no codes at all.
    if (goods.rows.empty()) {
        showMessage(m_window, goods.unmarked > 0
                                  ? "ВНИМАНИЕ!\r\nВ акте присутствовли" + unmarked +
                                        ". Для отгрузки кодов не осталось"
                                  : QString("ВНИМАНИЕ!\r\nВ акте нет ни одного кода (КИЗ). "
                                            "Отгружать нечего"));
        return;
    }
    // The date is checked first, so the user is asked about unsaved codes only for an act that can
    // be used.
    if (!hasDate(goods.act.date, "Акт приемки товара № " + goods.act.number,
                 "в строке под его названием, например 15.03.2026") ||
        !mayLoseCodes(m_window, m_state))
        return;
    // Only the rows are moved out; the act, the count of unmarked goods and the list of lines
    // without a code are still needed below.
    m_state.codeTable.load(std::move(goods.rows), codeLayout(TableContent::Act), TableSource::CZ,
                           "Загружен файл: ", m_fileName);
    // The shipment is dated today, while the act keeps its own date.
    emit actLoaded({.buyerInn = act.buyerInn,
                    .buyerName = buyerName(act.buyerInn),
                    .date = now().date(),
                    .act = goods.act});
    // What was left out is told last, in one message, when the remaining goods are already loaded.
    // Each kind of gap adds a sentence, and without gaps no message appears.
    QStringList missing;
    if (goods.unmarked > 0)
        missing << "В акте присутствуют" + unmarked;
    if (!goods.withoutCode.isEmpty())
        missing << "В акте есть товары без кода (КИЗ) и без короба, в УПД их не будет: " +
                       lineList(goods.withoutCode);
    if (!missing.isEmpty())
        showMessage(m_window, "ВНИМАНИЕ!\r\n" + missing.join("\r\n"));
}
