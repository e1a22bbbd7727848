#include "upd_line_model.h"

#include "money.h"
#include "ordering.h"
#include "text.h"
#include "typed_number.h"
#include "typed_text.h"

#include <QBrush>
#include <QRegularExpression>

#include <algorithm>

namespace
{
using Amount = std::optional<qint64> UpdLine::*;
using Text = QString UpdLine::*;

struct ColumnKind {
    QString title;
    Text text = nullptr;
    Amount money = nullptr;
    bool isEditable = true;
};

const ColumnKind &kindOf(int column)
{
    static const QList<ColumnKind> kinds = {
        {.title = "№", .text = &UpdLine::number, .isEditable = false},
        {.title = "GTIN", .text = &UpdLine::gtin, .isEditable = false},
        {.title = "Наименование", .text = &UpdLine::name},
        {.title = "Кол-во"},
        {.title = "ЕИ", .text = &UpdLine::unit},
        {.title = "Цена без НДС", .money = &UpdLine::price},
        {.title = "Стоимость без НДС", .money = &UpdLine::cost},
        {.title = "Ставка НДС", .text = &UpdLine::vatRate},
        {.title = "НДС", .money = &UpdLine::vat},
        {.title = "Сумма c НДС", .money = &UpdLine::sum},
        {.title = "КИЗ", .isEditable = false},
        {.title = "ID OZON", .text = &UpdLine::ozonId},
        {.title = "Код товара", .text = &UpdLine::productCode},
        {.title = "Артикул", .text = &UpdLine::article}};
    return kinds.at(column);
}

QString textOf(const UpdLine &line, int column)
{
    const ColumnKind &kind = kindOf(column);
    if (kind.text)
        return line.*kind.text;
    if (kind.money)
        return line.*kind.money ? moneyText(*(line.*kind.money)) : QString();
    if (column == UpdLineModel::Quantity)
        return line.quantity ? quantityText(*line.quantity) : QString();
    return line.codes.isEmpty() ? QString() : QString::number(line.codes.size());
}

/// Whether the cost of the line can still be counted in kopecks, with room for the other lines.
bool isCountable(const UpdLine &line)
{
    constexpr double most = 1e17;
    const double price = double(std::max(line.price.value_or(0), line.priceWithVat.value_or(0)));
    return double(line.quantity.value_or(0)) * price < most;
}

/// Of a file or card from before the rates changed.
bool isForeignRate(const UpdLine &line)
{
    return !line.vatRate.isEmpty() && !vatRates().contains(line.vatRate);
}

UpdTotals added(UpdTotals totals, const UpdLine &line, int sign)
{
    totals.cost += sign * line.cost.value_or(0);
    totals.vat += sign * line.vat.value_or(0);
    totals.sum += sign * line.sum.value_or(0);
    return totals;
}
} // namespace

QString quantityText(qint64 thousandths)
{
    const QString digits = QString::number(thousandths).rightJustified(4, '0');
    return digits.chopped(3) + ',' + digits.right(3);
}

std::optional<qint64> toThousandths(const QString &text)
{
    static const QRegularExpression number(R"(\A([0-9]{1,9})(?:[.,]([0-9]{0,3}))?0*\z)");
    const QRegularExpressionMatch match = number.match(plainNumber(text));
    if (!match.hasMatch())
        return {};
    return (match.captured(1) + match.captured(2).leftJustified(3, '0')).toLongLong();
}

bool setCell(UpdLine &line, UpdLineModel::Column column, const QString &text, PriceKind priceKind)
{
    const ColumnKind &kind = kindOf(column);
    UpdLine changed = line;
    if (column == UpdLineModel::VatRate) {
        const QString rate = trimmedText(text);
        if (!vatPercent(rate))
            return false;
        changed.vatRate = rate;
    } else if (kind.text) {
        if (text != line.*kind.text) // else it was only looked at
            changed.*kind.text = typedLine(text);
        line = changed;
        return true;
    } else if (column == UpdLineModel::Quantity) {
        changed.quantity = text.isEmpty() ? 0 : toThousandths(text);
        if (!changed.quantity)
            return false;
        changed.settledSum.reset();
    } else {
        const std::optional<qint64> amount = text.isEmpty() ? 0 : toKopecks(plainAmount(text));
        if (!amount)
            return false;
        if (column != UpdLineModel::Price) { // set by hand, whatever the price says
            line.*kind.money = amount;
            if (column == UpdLineModel::Vat)
                line.sum = line.cost.value_or(0) + *amount;
            return true;
        }
        (priceKind == PriceKind::WithVat ? changed.priceWithVat : changed.price) = amount;
        if (!isCountable(changed))
            return false;
        setPrice(changed, *amount, priceKind);
    }
    if (!isCountable(changed))
        return false;
    computeLine(changed);
    line = changed;
    return true;
}

UpdLineModel::UpdLineModel(QObject *parent)
    : QAbstractTableModel(parent)
{
}

void UpdLineModel::setLines(const QVector<UpdLine> &lines)
{
    beginResetModel();
    m_previewedRow = -1;
    m_steps.clear();
    m_lines = lines;
    countAnew();
    endResetModel();
    emit totalsChanged();
}

void UpdLineModel::edit(const std::function<void(QVector<UpdLine> &lines)> &change)
{
    beginStep();
    QVector<UpdLine> lines = m_lines;
    change(lines);
    replaceLines(std::move(lines));
}

void UpdLineModel::sortByName(Qt::SortOrder order)
{
    edit([order](QVector<UpdLine> &lines) {
        const auto compare = order == Qt::AscendingOrder ? CompareStringsAsc : CompareStringsDesc;
        std::stable_sort(lines.begin(), lines.end(), [compare](const UpdLine &a, const UpdLine &b) {
            return compare(a.name, b.name) < 0;
        });
    });
}

void UpdLineModel::renumber()
{
    for (int row = 0; row < int(m_lines.size()); ++row)
        m_lines[row].number = QString::number(row + 1);
    if (!m_lines.isEmpty())
        emit dataChanged(index(0, Number), index(rowCount() - 1, Number));
}

void UpdLineModel::preview(const QModelIndex &index, const QString &text)
{
    if (m_previewedRow != index.row()) {
        endPreview();
        m_previewedRow = index.row();
        m_lineBefore = m_lines.at(index.row());
    }
    UpdLine line = m_lineBefore;
    setCell(line, Column(index.column()), text, m_priceKind);
    replaceLine(index.row(), line);
}

void UpdLineModel::endPreview()
{
    if (m_previewedRow < 0)
        return;
    const int row = m_previewedRow;
    m_previewedRow = -1;
    replaceLine(row, m_lineBefore);
}

void UpdLineModel::beginStep()
{
    endPreview();
    constexpr std::size_t mostSteps = 30;
    if (m_steps.size() == mostSteps)
        m_steps.pop_front();
    m_steps.push_back(m_lines); // shares its lines until one changes
}

void UpdLineModel::undo()
{
    endPreview();
    while (!m_steps.empty() && m_steps.back().isSharedWith(m_lines))
        m_steps.pop_back(); // a cell that was only opened
    if (m_steps.empty())
        return;
    replaceLines(std::move(m_steps.back()));
    m_steps.pop_back();
}

int UpdLineModel::rowCount(const QModelIndex &parent) const
{
    return parent.isValid() ? 0 : int(m_lines.size());
}

int UpdLineModel::columnCount(const QModelIndex &parent) const
{
    return parent.isValid() ? 0 : ColumnCount;
}

QVariant UpdLineModel::data(const QModelIndex &index, int role) const
{
    if (!index.isValid())
        return {};
    const UpdLine &line = m_lines.at(index.row());
    const int column = index.column();
    if (column == Codes && !m_showsCodes)
        return {};
    const bool hasCodes =
        m_showsCodes && !line.codes.isEmpty() && (column == Quantity || column == Codes);
    const bool isMarked = column == VatRate && isForeignRate(line);
    switch (role) {
    case Qt::EditRole:
    case Qt::DisplayRole:
        if (column == Price && m_priceKind == PriceKind::WithVat)
            return line.priceWithVat ? moneyText(*line.priceWithVat) : QString();
        return textOf(line, column);
    case Qt::ToolTipRole:
        if (column == VatRate && isForeignRate(line))
            return QString("Такой ставки НДС нет. Выберите ставку из списка");
        if (column == Price && m_priceKind == PriceKind::WithoutVat && line.priceWithVat)
            return QString("Цена с НДС: " + moneyText(*line.priceWithVat));
        return column == Name ? line.name : QVariant();
    case Qt::TextAlignmentRole: {
        const bool isNumber = kindOf(column).money || column == Quantity || column == Codes;
        return int(Qt::AlignVCenter | (isNumber ? Qt::AlignRight : Qt::AlignLeft));
    }
    case Qt::BackgroundRole:
        if (isMarked)
            return QBrush(QColor(255, 221, 221));
        return hasCodes ? QBrush(QColor(192, 220, 192)) : QVariant();
    case Qt::ForegroundRole:
        return hasCodes || isMarked ? QBrush(Qt::black) : QVariant();
    default:
        return {};
    }
}

bool UpdLineModel::setData(const QModelIndex &index, const QVariant &value, int role)
{
    if (role != Qt::EditRole || !(flags(index) & Qt::ItemIsEditable))
        return false;
    endPreview();
    // A cell that was only opened keeps amounts that were set by hand.
    const QString text = value.toString();
    if (text == data(index, Qt::EditRole).toString())
        return true;
    UpdLine line = m_lines.at(index.row());
    if (!setCell(line, Column(index.column()), text, m_priceKind))
        return false;
    replaceLine(index.row(), line);
    return true;
}

QVariant UpdLineModel::headerData(int section, Qt::Orientation orientation, int role) const
{
    if (orientation == Qt::Horizontal && role == Qt::DisplayRole)
        return section == Price && m_priceKind == PriceKind::WithVat ? u"Цена с НДС"_qs
                                                                     : kindOf(section).title;
    return QAbstractTableModel::headerData(section, orientation, role);
}

Qt::ItemFlags UpdLineModel::flags(const QModelIndex &index) const
{
    const Qt::ItemFlags flags = QAbstractTableModel::flags(index);
    return index.isValid() && !m_isLocked && kindOf(index.column()).isEditable
               ? flags | Qt::ItemIsEditable
               : flags;
}

void UpdLineModel::replaceLine(int row, const UpdLine &line)
{
    m_totals = added(added(m_totals, m_lines.at(row), -1), line, 1);
    m_lines[row] = line;
    emit dataChanged(index(row, 0), index(row, ColumnCount - 1));
    emit totalsChanged();
}

/// Views keep their selection as long as the number of lines stays.
void UpdLineModel::replaceLines(QVector<UpdLine> lines)
{
    Q_ASSERT(lines.size() == m_lines.size());
    m_lines = std::move(lines);
    countAnew();
    if (!m_lines.isEmpty())
        emit dataChanged(index(0, 0), index(rowCount() - 1, ColumnCount - 1));
    emit totalsChanged();
}

void UpdLineModel::countAnew()
{
    m_totals = totalsOf(m_lines);
    m_codeCount = 0;
    for (const UpdLine &line : std::as_const(m_lines))
        m_codeCount += line.codes.size();
}
