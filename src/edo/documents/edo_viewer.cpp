/*
 * Shows one invoice in a dialog and offers what can be done with it. The constructor copies the
 * invoice and its list entry and fills the fields and the grid once; the buttons then work from
 * these copies. Whether the entry has an id decides if the panels for a stored document appear.
 * Signing leaves the dialog open with its panel disabled, while moving codes closes it, and each
 * announces itself with a signal.
 */
#include "edo_viewer.h"
#include "ui_edo_viewer.h"

#include "dates.h"
#include "document_codes_shown.h"
#include "edo_commands.h"
#include "money.h"
#include "operator_exchange.h"
#include "text.h"
#include "upd_lines.h"
#include "upd_summary.h"

#include <QLocale>

#include <numeric>

namespace
{
// Places in a row as rowOf() builds it and in titles, so the order of all three has to agree. The
// last two titles, at 11 and 12, have no name here because no code asks for them.
enum Column { Number, Name, Unit, UnitName, Quantity, Price, Cost, Rate, Vat, Sum, Codes };

const QStringList titles = {"№",
                            "Наименование",
                            "ОКЕИ",
                            "ЕИ",
                            "Кол-во",
                            "Цена",
                            "Сумма без НДС",
                            "Ставка НДС",
                            "НДС",
                            "Сумма с НДС",
                            "КИ",
                            "Код товара",
                            "Артикул продавца"};

// Highlights the quantity and the number of codes in lines that have codes. It reads that number
// back from the text of the Codes column, so the cell has to hold a plain number; other text gives
// 0 in toInt() and no highlight.
class LineModel : public GridModel
{
public:
    using GridModel::GridModel;

    QVariant data(const QModelIndex &index, int role) const override
    {
        const int column = index.column();
        if (role == Qt::TextAlignmentRole)
            return int((column == Name ? Qt::AlignLeft : Qt::AlignRight) | Qt::AlignVCenter);
        const bool isMarked =
            (column == Quantity || column == Codes) && text(index.row(), Codes).toInt() > 0;
        if (role == Qt::BackgroundRole && isMarked)
            return QColor(192, 220, 192);
        // The pale green needs dark text even where the desktop's theme writes in a light colour.
        if (role == Qt::ForegroundRole && isMarked)
            return QColor(Qt::black);
        return GridModel::data(index, role);
    }
};

QString amount(const std::optional<qint64> &kopecks)
{
    // An amount that the invoice doesn't state leaves the cell blank, so it can't be mistaken for
    // zero.
    return kopecks ? moneyText(*kopecks) : QString();
}

QString quantityText(const std::optional<qint64> &thousandths)
{
    // The format 'g' drops trailing zeros: 1500 thousandths become "1.5" and 2000 become "2".
    return thousandths ? QString::number(double(*thousandths) / 1000, 'g', 15) : QString();
}

GridModel::Row rowOf(const UpdLine &line)
{
    // The empty fourth value fills UnitName; without it all later values would slip one column to
    // the left.
    return {line.number,
            line.name,
            line.unit,
            {},
            quantityText(line.quantity),
            amount(line.price),
            amount(line.cost),
            line.vatRate,
            amount(line.vat),
            amount(line.sum),
            QString::number(line.codes.size()),
            line.productCode,
            line.article};
}

QString heading(const UpdDocument &document)
{
    QString text = "Документ ";
    // The prefix also covers СЧФДОП, an invoice that serves as a transfer document too. Kinds that
    // match neither test keep the neutral word.
    if (document.kind.startsWith("СЧФ"))
        text = "Счет-фактура ";
    else if (document.kind == "ДОП")
        text = "Товарная накладная ";
    text += numberText(document.number);
    return document.date.isValid() ? text + " от " + dateText(document.date) : text;
}

QString innAndKpp(const UpdParty &party)
{
    return party.kpp.isEmpty() ? party.inn : party.inn + '/' + party.kpp;
}
} // namespace

Tfrm_EDO::Tfrm_EDO(OperatorExchange &exchange, const UpdDocument &document,
                   const ListedEdoDocument &listed, QWidget *parent)
    : QDialog(parent)
    , ui(std::make_unique<Ui::Tfrm_EDO>())
    , m_exchange(exchange)
    , m_document(document)
    , m_listed(listed)
{
    ui->setupUi(this);
    if (parent)
        setGeometry(parent->window()->geometry());
    const bool isStored = !listed.id.isEmpty();
    ui->Panel2->setVisible(isStored && listed.canBeAccepted());
    ui->Panel4->setVisible(isStored);
    showParties();
    showLines();

    connect(ui->SpeedButton3, &QPushButton::clicked, this, &Tfrm_EDO::SpeedButton3Click);
    connect(ui->sbSkanEDO, &QPushButton::clicked, this, &Tfrm_EDO::sbSkanEDOClick);
    connect(ui->sbViewPDF, &QPushButton::clicked, this,
            [this] { ViewPDF_EDO(this, m_exchange, m_listed); });
    connect(ui->sbSaveDoc, &QPushButton::clicked, this, &Tfrm_EDO::sbSaveDocClick);
    ui->sgEDO->setFocus();
}

Tfrm_EDO::~Tfrm_EDO() = default;

void Tfrm_EDO::showParties()
{
    ui->pNameSF->setText(heading(m_document));
    ui->pOKV->setText(m_document.currency == "643" ? u"Валюта: российский рубль, 643"_qs
                                                   : QString());
    // A long text may not fit its field: the tooltip holds all of it, and the cursor at 0 shows
    // its beginning instead of its end.
    const auto show = [](QLineEdit *field, const QString &text) {
        field->setText(text);
        field->setToolTip(text);
        field->setCursorPosition(0);
    };
    show(ui->edSeller, m_document.seller.name);
    show(ui->edSellerINN, innAndKpp(m_document.seller));
    show(ui->edSellerAdres, m_document.seller.address.text);
    show(ui->edClient, m_document.buyer.name);
    show(ui->edClientINN, innAndKpp(m_document.buyer));
    show(ui->edClientAdres, m_document.buyer.address.text);
}

void Tfrm_EDO::showLines()
{
    std::vector<GridModel::Row> rows;
    // Summed over all lines for the text below the grid; Panel3 is hidden when it stays 0. Lines
    // with 2, 0 and 5 codes give 7.
    qsizetype codes = 0;
    for (const UpdLine &line : m_document.lines) {
        rows.push_back(rowOf(line));
        codes += line.codes.size();
    }
    auto *lines = new LineModel(ui->sgEDO);
    lines->setTitles(titles);
    lines->replaceRows(std::move(rows), int(titles.size()));
    ui->sgEDO->setGrid(lines);
    ui->sgEDO->CorrektColumn();
    ui->Panel3->setVisible(codes > 0);
    ui->lbItogEDO->setText("Всего к оплате: " + sumText(totalsOf(m_document.lines).sum) +
                           "      Кодов в документе: " + QLocale(QLocale::Russian).toString(codes));
}

void Tfrm_EDO::sbSaveDocClick()
{
    // The index is cast straight to EdoFile, so the entries of the box have to stand in the order
    // Xml, Pdf, Zip.
    saveEdoFile(this, m_exchange, m_listed, EdoFile(ui->cbType->currentIndex()),
                m_document.fileId.isEmpty() ? m_listed.id : m_document.fileId);
}

void Tfrm_EDO::acceptDocument()
{
    // The members are const, so the summary goes into a copy. It is built from the invoice on
    // display, for the signer to see what he signs.
    ListedEdoDocument accepted = m_listed;
    accepted.summary = updSummary(m_document, m_document.seller);
    if (!acceptFromUser(this, m_exchange, accepted))
        return;
    ui->Panel2->setEnabled(false); // gone, it would move another button under the pointer
    emit documentSigned();
}

void Tfrm_EDO::sbSkanEDOClick()
{
    QVector<UpdLine> lines = m_document.lines;
    // A grid row serves as an index into the lines, since showLines() adds one row for each line
    // in their order. For a row outside the list mid() returns nothing, and moveCodesToTable()
    // then reports that there are no codes.
    if (ui->cbVidEDO->currentIndex() == 1)
        lines = lines.mid(ui->sgEDO->currentRow(), 1);
    if (!moveCodesToTable(this, m_exchange.state(), lines))
        return;
    // This is QDialog's accept(), which closes the window, not the acceptance of the document. It
    // comes first so that the dialog is hidden when receivers show the table.
    accept();
    emit codesMoved();
}
