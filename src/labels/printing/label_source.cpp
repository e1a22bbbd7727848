#include "label_source.h"

#include "code_checks.h"
#include "code_table.h"
#include "column_key.h"
#include "filled_objects.h"
#include "marking_code.h"
#include "report_template.h"
#include "text.h"

namespace
{
const QString productName = "Pr3";

/// The columns whose titles say which variable prints them: "Владелец (9)", "Владелец [Pr9]".
QHash<int, int> titledVariables(const CodeLayout &layout)
{
    QHash<int, int> columns;
    for (int column = int(layout.size()) - 1; column >= 0; --column) {
        if (const int variable = variableIn(layout.at(column).title); variable > 0)
            columns.insert(variable, column);
    }
    return columns;
}

/// The columns that may name the goods, the best first. Most tables have the names where the number
/// of the variable says, but those from accounting programs or marketplaces elsewhere.
QList<int> nameColumns(const CodeLayout &layout, int usual)
{
    if (!layout.value(usual).fact && !layout.value(usual).title.isEmpty())
        return {usual}; // a text that the user has put there for his labels
    QList<int> columns;
    for (const Fact name : {&CodeFacts::actName, &CodeFacts::productName}) {
        if (const int column = ::columnOf(layout, name); column >= 0)
            columns << column;
    }
    return columns;
}

/// An SSCC of 18 digits gets its application identifier; anything else stays.
QString withSsccPrefix(const QString &sscc)
{
    return sscc.size() == 18 ? "00" + sscc : sscc;
}

std::vector<GridModel::Row> rowsOf(const CodeTable &table, CodeTable::RowRange range)
{
    std::vector<GridModel::Row> rows;
    for (int row = range.first; row <= range.last; ++row)
        rows.push_back(table.row(row));
    return rows;
}

/// In the built-in layouts, and in copies of them, the name of the goods lies over kind and origin,
/// and they are printed only where there is no name. Moved apart, all three are.
QStringList textsUnderName(const ReportBand &band)
{
    const auto isName = [](const ReportObject &text) {
        return text.kind == ReportObject::Kind::Text && text.text.contains("[" + productName + "]");
    };
    QStringList under;
    for (const ReportObject &text : band.objects) {
        const bool givesWay = (text.name == "Memo3" && text.text.trimmed() == "[Vid]") ||
                              (text.name == "Memo5" && text.text.trimmed() == "[Prz]");
        const bool isCovered =
            std::any_of(band.objects.begin(), band.objects.end(), [&](const ReportObject &other) {
                return isName(other) && other.place.intersects(text.place);
            });
        if (givesWay && isCovered)
            under << text.name;
    }
    return under;
}
} // namespace

LabelSource::LabelSource(std::vector<GridModel::Row> rows, CodeLayout layout, LabelOptions options)
    : m_rows(std::move(rows))
    , m_layout(std::move(layout))
    , m_checkPart(::columnOf(m_layout, &CodeFacts::checkPart))
    , m_titled(titledVariables(m_layout))
    , m_names(nameColumns(m_layout, columnOf(3)))
    , m_options(std::move(options))
    , m_eanColumn(columnWithKey(m_layout, m_options.ean.column))
{
    if (m_options.ean.isEan13()) // as it stands under the bars, with blanks
        m_options.ean.number.removeIf([](QChar character) { return character.isSpace(); });
}

LabelSource::LabelSource(const CodeTable &table, LabelOptions options)
    : LabelSource(table, {0, table.rows() - 1}, std::move(options))
{
}

LabelSource::LabelSource(const CodeTable &table, CodeTable::RowRange rows, LabelOptions options)
    : LabelSource(rowsOf(table, rows), table.layout(), std::move(options))
{
}

void LabelSource::setLayout(const ReportTemplate &layout)
{
    m_underName.clear();
    for (const ReportPage &page : layout.pages) {
        for (const ReportBand &band : page.bands)
            m_underName += textsUnderName(band);
    }
}

int LabelSource::firstNumber() const
{
    return toInteger(cell(0, CodeTable::Number)).value_or(1);
}

int LabelSource::columnOf(int variable) const
{
    return m_titled.value(variable, labelColumn(variable));
}

QString LabelSource::cell(int record, int column) const
{
    return record < count() ? m_rows[std::size_t(record)].value(column) : QString();
}

/// Marks of a comparison with the goods are not for labels.
QString LabelSource::printed(int record, int column) const
{
    return m_layout.value(column).fact == &CodeFacts::mark ? QString() : cell(record, column);
}

QString LabelSource::name(int record) const
{
    for (const int column : m_names) {
        if (const QString name = cell(record, column); !name.isEmpty())
            return name;
    }
    return {};
}

QString LabelSource::code(int record)
{
    return cell(record, CodeTable::Identifier);
}

std::optional<QString> LabelSource::value(int record, const QString &variable)
{
    const QString code = cell(record, CodeTable::Identifier);
    if (variable == "GTIN")
        return cutText(code, 3, 14);
    if (variable == "KM")
        return cutText(code, 19, 13);
    if (variable == "Nm")
        return m_options.isNumbered ? cell(record, CodeTable::Number) : QString();
    if (variable == "Vid")
        return m_options.kind;
    if (variable == "Prz")
        return m_options.origin;
    if (variable == "INN")
        return m_options.inn;
    if (variable == "User")
        return m_options.userName;
    if (variable == "Ost")
        return m_options.isRemainder ? QString("МАРКИРОВКА ОСТАТКОВ") : QString();
    if (variable == "SSCC")
        return code;
    if (variable == "GTINW")
        return cutText(code, 3, 14) + cutText(code, 19, 2);
    if (variable == "KMW")
        return cutText(code, 21, 9);
    if (variable == "KW")
        return cutText(code, 30, 2);
    if (variable == productName)
        return name(record);
    if (variable.startsWith("Pr"))
        return printed(record, columnOf(toInteger(variable.sliced(2)).value_or(0)));
    return std::nullopt;
}

QList<ReportVariable> LabelSource::variables() const
{
    QList<ReportVariable> variables = {
        {productName, "Наименование товара"},
        {"GTIN", "GTIN (код товара)"},
        {"KM", "Серийный номер"},
        {"Nm", "Номер этикетки"},
        {"Vid", "Вид товара"},
        {"Prz", "Ввезена или произведена"},
        {"Ost", "Строка «МАРКИРОВКА ОСТАТКОВ»"},
        {"INN", "ИНН участника"},
        {"User", "Имя пользователя"},
        {"SSCC", "Код упаковки (SSCC)"},
        {"GTINW", "GTIN и начало серийного номера"},
        {"KMW", "Середина серийного номера"},
        {"KW", "Конец серийного номера"},
    };
    // Further columns are worth a line only where the table has something in them.
    for (int variable = 1; count() > 0 && labelColumn(variable) < m_layout.size(); ++variable) {
        const int column = columnOf(variable);
        if (variable != 3 && !m_names.contains(column) && !printed(0, column).trimmed().isEmpty())
            variables.append(
                {"Pr" + QString::number(variable), QString("Столбец %1 таблицы").arg(column)});
    }
    return variables;
}

std::optional<QString> LabelSource::symbol(int record, const QString &picture)
{
    if (picture != FilledObjects::symbol)
        return std::nullopt;
    const QString code = cell(record, CodeTable::Identifier);
    if (m_options.hasPlainSymbols)
        return withSsccPrefix(code);
    return FNC1 + code + (m_options.hasCheckParts ? cell(record, m_checkPart) : QString());
}

std::optional<QString> LabelSource::barcode(int record, const QString &name)
{
    if (name != FilledObjects::barcode)
        return std::nullopt;
    const QString code = cell(record, CodeTable::Identifier);
    m_tookBarcodes = m_options.hasBarcode;
    switch (m_options.ean.source) {
    case LabelEan::Gtin:
        return code.startsWith(u"01") ? cutText(code, 4, 13) : QString();
    case LabelEan::SameNumber:
        return m_options.ean.number;
    case LabelEan::NewNumbers:
        return eanAfter(m_options.ean.number, record);
    case LabelEan::TableColumn:
        return cell(record, m_eanColumn);
    case LabelEan::Sscc:
        return isPackageCode(code) ? withSsccPrefix(code) : QString("0");
    }
    return std::nullopt;
}

bool LabelSource::isVisible(int /*record*/, const QString &name)
{
    if (name == FilledObjects::logo)
        return m_options.hasLogo;
    if (name == FilledObjects::barcode)
        return m_options.hasBarcode;
    return m_names.isEmpty() || !m_underName.contains(name);
}

QStringList LabelSource::unprintable() const
{
    QStringList numbers;
    for (int record = 0; record < count(); ++record) {
        QString code = cell(record, CodeTable::Identifier) + cell(record, m_checkPart);
        if (fitsSymbol(code.remove(GS)))
            continue;
        const QString shown = cell(record, CodeTable::Number);
        numbers << (shown.isEmpty() ? QString::number(record + 1) : shown);
    }
    return numbers;
}

QString LabelSource::eanFault() const
{
    if (!m_tookBarcodes)
        return {};
    if (m_options.ean.isEan13())
        return eanNumberFault(m_options.ean.number);
    if (m_options.ean.source != LabelEan::TableColumn)
        return {};
    if (m_eanColumn < 0)
        return "В таблице нет колонки, из которой берутся штрих-коды.\r\nВыберите другую или "
               "другой "
               "источник: кнопка \"Параметры\"";
    QStringList texts;
    for (int record = 0; record < count() && !m_options.ean.isAnyText; ++record)
        texts << cell(record, m_eanColumn);
    return eanColumnFault(texts);
}

std::optional<QString> LabelSource::nextEan() const
{
    if (!m_tookBarcodes || m_options.ean.source != LabelEan::NewNumbers)
        return std::nullopt;
    return eanAfter(m_options.ean.number, count());
}
