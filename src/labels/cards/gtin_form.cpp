/*
 * Shows the goods in a list beside the card of one of them, and lets the user edit, save, delete
 * and import cards. showCard() fills the fields from a row and rememberCard() then reads them back
 * as the state to compare with; isChanged() measures edits against it. Whatever would replace the
 * card through a click, a search, an import or closing asks cardMayGo() first. The GTIN field
 * serves both to search and to name new goods, so m_shownGtin and m_wasChanged record whose card
 * the fields hold.
 */
#include "gtin_form.h"
#include "ui_gtin_form.h"

#include "busy.h"
#include "check_digits.h"
#include "code_lines.h"
#include "counted.h"
#include "dialogs.h"
#include "fields.h"
#include "money.h"
#include "name_by_inn.h"
#include "program_state.h"
#include "text.h"
#include "whole_file.h"

#include <QPixmap>

#include <utility>

namespace
{
constexpr int gtinLength = 14;
// What an empty card shows as its price; isChanged() takes it for no price.
const QString noPrice = "0,00";

/// What an import of prices has made of the goods' rates.
QString rateTold(CardImport kind, const QString &rate)
{
    if (kind != CardImport::Price)
        return {};
    // An import of prices without a chosen rate leaves the rates alone, and the user is told so.
    return rate.isEmpty() ? u"\r\nСтавки НДС остались прежними"_qs
                          : "\r\nСтавка НДС этих товаров: " + rate;
}
} // namespace

TGtin_Frm::TGtin_Frm(ProgramState &state, CompanyLookup &companies, QWidget *parent,
                     const QString &gtin)
    : QDialog(parent)
    , ui(std::make_unique<Ui::TGtin_Frm>())
    , m_goods(state)
    , m_view(m_goods)
{
    ui->setupUi(this);
    m_producerName = new NameByInn(companies, ui->edINN_GTIN, ui->edProduser_GTIN);
    ui->cbStavka->addItems(vatRates());
    ui->sgGtin->setModel(&m_view);
    if (parent)
        resize(parent->window()->size());
    // Pairs each plain text field with its column, so that clearing, showing and reading the card
    // run over the same list. A new field of this sort needs only a line here; the name, brand,
    // description and rate are handled one by one.
    m_fields = {{GtinColumn::Country, ui->edCountry},
                {GtinColumn::Producer, ui->edProduser_GTIN},
                {GtinColumn::Inn, ui->edINN_GTIN},
                {GtinColumn::Address, ui->edAdres},
                {GtinColumn::Phone, ui->edTelefon},
                {GtinColumn::Email, ui->edEmail},
                {GtinColumn::Site, ui->edWww},
                {GtinColumn::Ean, ui->edEan},
                {GtinColumn::Price, ui->edPrice},
                {GtinColumn::OzonArticle, ui->edArtOzon},
                {GtinColumn::OzonId, ui->edOzon},
                {GtinColumn::Quantity, ui->edKol},
                {GtinColumn::FirstPair, ui->edDp1Name},
                {GtinColumn::FirstPair + 1, ui->edDp1Value},
                {GtinColumn::FirstPair + 2, ui->edDp2Name},
                {GtinColumn::FirstPair + 3, ui->edDp2Value},
                {GtinColumn::FirstPair + 4, ui->edDp3Name},
                {GtinColumn::FirstPair + 5, ui->edDp3Value},
                {GtinColumn::FirstPair + 6, ui->edDp4Name},
                {GtinColumn::FirstPair + 7, ui->edDp4Value},
                {GtinColumn::FirstPair + 8, ui->edDp5Name},
                {GtinColumn::FirstPair + 9, ui->edDp5Value},
                {GtinColumn::Picture, ui->edPicture}};

    ui->pGruppNk->setText("   " + state.group.group().name);
    ui->pINN->setText(" ИНН: " + state.participant.inn());
    ui->pNameUOT->setText(state.participant.userName());
    // Has to come before the signals are connected and the GTIN is set: the handler of that field
    // calls isChanged(), which reads cells of the remembered card.
    rememberCard();
    connectFields();
    // Set before FormShow(), which leaves this field alone and looks for the goods named in it.
    ui->edGTIN->setText(gtin);
    FormShow();
}

TGtin_Frm::~TGtin_Frm() = default;

void TGtin_Frm::connectFields()
{
    keepDigits(ui->edGTIN, gtinLength);
    keepDigits(ui->edINN_GTIN, 12);
    keepCount(ui->edKol, 6);
    keepDigits(ui->edEan, gtinLength);
    keepPrice(ui->edPrice);
    // Room for fifteen digits, one more than the longest code allowed here.
    ui->edEan->setMinimumWidth(fontMetrics().horizontalAdvance(QString(15, u'0')));
    connect(ui->edGTIN, &QLineEdit::textChanged, this, [this] {
        showValid(ui->edGTIN, ui->edGTIN->text().size() == gtinLength);
        // Notes whether the card had edits at the moment the GTIN first departed from the shown
        // one. Later keystrokes don't ask again, so edits made after that moment can be told from
        // edits made before.
        const bool hadOther = std::exchange(m_hasOtherGtin, typedGtin() != m_shownGtin);
        if (m_hasOtherGtin && !hadOther)
            m_wasChanged = isChanged();
    });
    // activated also comes when the user picks the entry that is already current, which counts as
    // a choice; currentIndexChanged covers changes by other ways. The form's own changes set the
    // flag too, so rememberCard() has to clear it afterwards.
    for (const auto chosen : {&QComboBox::activated, &QComboBox::currentIndexChanged})
        connect(ui->cbStavka, chosen, this, [this] {
            m_isRateChosen = true;
            showValid(ui->cbStavka, true);
        });
    connect(ui->mNamePrint, &QPlainTextEdit::textChanged, this,
            [this] { showValid(ui->mNamePrint, !ui->mNamePrint->document()->isEmpty()); });
    // textEdited comes only from the user's typing, so showing another card doesn't start a lookup
    // of its INN.
    connect(ui->edINN_GTIN, &QLineEdit::textEdited, this, &TGtin_Frm::edINN_GTINChange);
    connect(ui->edINN_GTIN, &QLineEdit::editingFinished, this, &TGtin_Frm::edINN_GTINExit);
    // From now on the producer's name belongs to this INN, and edINN_GTINChange() will clear it
    // when the INN changes.
    connect(m_producerName, &NameByInn::found, this, [this] { m_inn = ui->edINN_GTIN->text(); });
    connect(ui->edPicture, &QLineEdit::textChanged, this, &TGtin_Frm::showPicture);
    connect(ui->sbPicture, &QToolButton::clicked, this, &TGtin_Frm::choosePicture);

    connect(ui->sgGtin, &StringGrid::rowClicked, this, [this](int viewRow) {
        // Translated before cardMayGo(), because a save in there shows the saved goods and moves
        // the current row. If the user stays with the card, the list goes back to its row.
        const int row = m_view.listRow(viewRow);
        if (cardMayGo())
            showGoods(row);
        else
            ui->sgGtin->setCurrentRow(m_view.viewRow(m_shownRow));
    });
    connect(ui->sbSearsh, &QToolButton::clicked, this, &TGtin_Frm::search);
    connect(ui->edGTIN, &QLineEdit::returnPressed, this, &TGtin_Frm::search);
    connect(ui->sbSaveGtin, &QPushButton::clicked, this, &TGtin_Frm::sbSaveGtinClick);
    connect(ui->sbDelGtin, &QPushButton::clicked, this, &TGtin_Frm::sbDelGtinClick);
    connect(ui->sbPrice, &QPushButton::clicked, this, &TGtin_Frm::sbPriceClick);
    connect(ui->sbCloseForm, &QPushButton::clicked, this, &QDialog::reject);
}

// Reads everything anew and picks the goods to show. It runs at the start and again after an
// import, and drops what is in the fields without asking, so the caller must have called
// cardMayGo() before.
void TGtin_Frm::FormShow()
{
    clearCard();
    {
        const Busy busy(this);
        m_goods.load();
        ui->ACcbBrand->setEntries(m_goods.brands());
        ui->sgGtin->CorrektColumn();
    }
    const bool isEmpty = m_goods.isEmpty();
    // The widths are set here only for an empty list; otherwise the loop ends at once and the
    // widths come from CorrektColumn().
    for (int column = 0; isEmpty && column < GtinColumn::Count; ++column)
        ui->sgGtin->setColumnWidth(column, column > GtinColumn::Brand   ? -1
                                           : column == GtinColumn::Name ? 500
                                                                        : 150);
    ui->sgGtin->setShowGrid(!isEmpty);
    ui->sbDelGtin->setVisible(!isEmpty);
    (isEmpty ? static_cast<QWidget *>(ui->edGTIN) : ui->sgGtin)->setFocus();
    // A GTIN in the field survives the reload, so after an import the same goods come back. If it
    // isn't listed, the card stays blank and ready for new goods.
    if (!trimmedText(ui->edGTIN->text()).isEmpty())
        sbSearshClick();
    else
        showGoods(m_view.listRow(0));
}

// Leaves the GTIN field as it is, since callers still need what was typed there. The price "0,00"
// and the quantity "1" are the defaults of a blank card.
void TGtin_Frm::clearCard()
{
    ui->mNamePrint->clear();
    ui->ACcbBrand->setEditText({});
    ui->mmDeskription->clear();
    ui->pNameTovar->clear();
    for (const auto &[column, field] : std::as_const(m_fields))
        field->clear();
    ui->edPrice->setText(noPrice);
    ui->edKol->setText("1");
    ui->cbStavka->setCurrentIndex(0);
    // Clearing the name has just made its handler mark the field as invalid; a blank card
    // shouldn't start with an error.
    showValid(ui->mNamePrint, true);
    showValid(ui->edINN_GTIN, true);
    m_inn.clear();
    m_shownGtin.clear();
    // Comes last, so that the defaults set above count as unchanged.
    rememberCard();
}

void TGtin_Frm::showGoods(int row)
{
    ui->sgGtin->setCurrentRow(m_view.viewRow(row));
    showCard(row);
}

void TGtin_Frm::showCard(int row)
{
    // A negative row stands for no goods and leaves the fields untouched.
    if (row < 0)
        return;
    const auto cell = [&](int column) { return trimmedText(m_goods.text(row, column)); };
    // The text for printing falls back on the published one. As the remembered card is read from
    // the fields, this substitute doesn't count as an edit.
    const auto printed = [&](int own, int published) {
        return cell(own).isEmpty() ? cell(published) : cell(own);
    };
    ui->edGTIN->setText(cell(GtinColumn::Gtin));
    ui->pNameTovar->setText(cell(GtinColumn::Name));
    ui->mNamePrint->setPlainText(printed(GtinColumn::NamePrint, GtinColumn::Name));
    ui->ACcbBrand->setEditText(printed(GtinColumn::BrandPrint, GtinColumn::Brand));
    ui->mmDeskription->setPlainText(cell(GtinColumn::Description));
    for (const auto &[column, field] : std::as_const(m_fields))
        field->setText(cell(column));
    const QString rate = cell(GtinColumn::VatRate);
    const int known = ui->cbStavka->findText(rate);
    // A rate missing from the list gives -1, which selects nothing and lets the placeholder show
    // it. It is marked as invalid unless it is empty.
    ui->cbStavka->setCurrentIndex(known);
    ui->cbStavka->setPlaceholderText(rate); // one that no longer exists
    showValid(ui->cbStavka, known >= 0 || rate.isEmpty());
    showValid(ui->edINN_GTIN, true);
    // The INN that the shown producer's name belongs to.
    m_inn = ui->edINN_GTIN->text();
    m_shownRow = row;
    m_shownGtin = typedGtin();
    // Must follow all the changes above: their handlers set the flags that this resets.
    rememberCard();
}

// Makes the present contents of the fields the state that edits are measured against. It reads the
// fields and not the table, so a value that a field displays differently from the file is not
// taken for a change.
void TGtin_Frm::rememberCard()
{
    m_producerName->drop(); // the card before had asked for it
    m_shownCard = typedCard(typedGtin());
    m_hasOtherGtin = false;
    m_wasChanged = false;
    m_isRateChosen = false;
}

bool TGtin_Frm::isChanged() const
{
    // A GTIN alone is only looked for, and a rate without a price serves the next import.
    GridModel::Row typed = typedCard(m_shownGtin);
    // With the price empty or "0,00" the remembered rate is put in, so a rate chosen alone raises
    // no question about saving.
    if (const QString price = typed.at(GtinColumn::Price); price.isEmpty() || price == noPrice)
        typed[GtinColumn::VatRate] = m_shownCard.at(GtinColumn::VatRate);
    // Compares the card's own columns only, which leaves out the GTIN and the published name.
    return typed.sliced(GtinColumn::FirstOfCard) != m_shownCard.sliced(GtinColumn::FirstOfCard);
}

// Tells which goods the edits belong to when the GTIN field has been changed as well. If A is
// shown and its price was edited before B was typed, they belong to A. If an unlisted B was typed
// first and the price came after, they belong to B.
QString TGtin_Frm::gtinOfFields() const
{
    const QString typed = typedGtin();
    const bool isNew = !m_wasChanged && typed.size() == gtinLength && m_goods.rowOf(typed) < 0;
    return m_shownGtin.isEmpty() || isNew ? typed : m_shownGtin;
}

// True when the fields may be overwritten: nothing was changed, the user gave the changes up, or
// they were saved. Cancelling and a failed save both keep the card.
bool TGtin_Frm::cardMayGo()
{
    if (!isChanged())
        return true;
    const QString gtin = gtinOfFields();
    const auto answer = askToSave(this, "Карточка GTIN " + gtin + " изменена. Сохранить?");
    return answer == QMessageBox::Save ? save(gtin) : answer == QMessageBox::Discard;
}

// Esc and the window's close button end up here as well as the form's own button, so none of them
// loses edits unasked.
void TGtin_Frm::reject()
{
    if (cardMayGo())
        QDialog::reject();
}

// Shows the first goods, in the order of the view, whose GTIN contains the typed digits, so a part
// of it is enough. Without a match the fields stay as they are. It doesn't ask about edits;
// search() does that.
void TGtin_Frm::sbSearshClick()
{
    const QString wanted = trimmedText(ui->edGTIN->text());
    for (const int row : m_view.listRows()) {
        if (containsText(m_goods.text(row, GtinColumn::Gtin), wanted)) {
            showGoods(row);
            return;
        }
    }
}

void TGtin_Frm::search()
{
    // Kept because a save in cardMayGo() and showCard() below both put another GTIN into the
    // field.
    const QString wanted = ui->edGTIN->text();
    if (!cardMayGo())
        return;
    // What was typed and given up is nobody's.
    if (m_shownGtin.isEmpty())
        clearCard();
    else
        showCard(m_shownRow);
    ui->edGTIN->setText(wanted);
    sbSearshClick();
}

// Pads with zeros on the left to 14 digits, so "12345" becomes "00000000012345" and a shorter code
// matches the listed form. An empty field stays empty and doesn't turn into fourteen zeros.
QString TGtin_Frm::typedGtin() const
{
    const QString typed = trimmedText(ui->edGTIN->text());
    return typed.isEmpty() ? typed : typed.rightJustified(gtinLength, '0');
}

GridModel::Row TGtin_Frm::typedCard(const QString &gtin) const
{
    GridModel::Row card;
    // Every column gets a cell, so cards can be compared and indexed even where no field fills
    // them.
    card.resize(GtinColumn::Count);
    card[GtinColumn::Gtin] = gtin;
    // Goods that are not listed have no name but the one typed here.
    if (const int row = m_goods.rowOf(gtin); row >= 0) {
        card[GtinColumn::Name] = m_goods.text(row, GtinColumn::Name);
        card[GtinColumn::Brand] = m_goods.text(row, GtinColumn::Brand);
    }
    card[GtinColumn::NamePrint] = ui->mNamePrint->toPlainText();
    card[GtinColumn::BrandPrint] = ui->ACcbBrand->currentText();
    card[GtinColumn::VatRate] = ui->cbStavka->currentText();
    card[GtinColumn::Description] = ui->mmDeskription->toPlainText();
    for (const auto &[column, field] : m_fields)
        card[column] = field->text();
    return card;
}

void TGtin_Frm::refuse(const QString &text, QWidget *field)
{
    MessageDlgPosition(text, QMessageBox::Critical, QMessageBox::Ok | QMessageBox::Cancel, this);
    showValid(field, false);
    field->setFocus();
}

// Saves the fields under the typed GTIN unless they clearly tell of other goods. An unlisted GTIN
// typed over an unchanged card makes a new card with the same contents. If the GTIN is listed
// already, or the card had been edited before it was typed, this becomes a search, which asks
// about the edits first.
void TGtin_Frm::sbSaveGtinClick()
{
    const QString gtin = typedGtin();
    if (gtin.isEmpty()) {
        showValid(ui->edGTIN, false);
        ui->edGTIN->setFocus();
    } else if (gtin != m_shownGtin && (m_goods.rowOf(gtin) >= 0 || m_wasChanged)) {
        search(); // the fields tell of other goods
    } else {
        save(gtin);
    }
}

// Checks the card, writes it and shows it again from the table. False means that nothing was kept
// and the fields still hold what was typed, which cardMayGo() relies on.
bool TGtin_Frm::save(const QString &gtin)
{
    // Comes before the fields are read, so that the lookup of the producer's name is dealt with by
    // the time the card is put together.
    m_producerName->settle();
    const GridModel::Row card = typedCard(gtin);
    if (!IsDigits(gtin)) {
        ui->edGTIN->clear();
        refuse("Ошибка! GTIN должен состоять только из цифр", ui->edGTIN);
        return false;
    }
    if (trimmedText(card.at(GtinColumn::NamePrint)).isEmpty()) {
        refuse("Ошибка! Вы не указали наименование товара", ui->mNamePrint);
        return false;
    }
    if (!IsDigits(trimmedText(card.at(GtinColumn::Ean)))) {
        refuse("Штрих код EAN должен быть числом", ui->edEan);
        return false;
    }
    // An empty INN is allowed; only one that was filled in has to pass the check.
    if (const QString companyInn = card.at(GtinColumn::Inn);
        !companyInn.isEmpty() && !CheckINN(companyInn)) {
        refuse("Ошибка! Неверный ИНН производителя: проверьте цифры", ui->edINN_GTIN);
        return false;
    }
    // The remembered card goes along only when it is of the same goods. For another GTIN it would
    // describe a different card, so an empty row is passed.
    const int row = m_goods.save(card, gtin == m_shownGtin ? m_shownCard : GridModel::Row());
    if (row < 0)
        return false;
    ui->sgGtin->CorrektColumn();
    // The grid and the delete button were hidden while the list was empty; these may be its first
    // goods.
    ui->sgGtin->setShowGrid(true);
    ui->sbDelGtin->show();
    // Fills the fields from the saved row, which also makes it the new state to compare with.
    showGoods(row);
    return true;
}

void TGtin_Frm::sbDelGtinClick()
{
    const QString gtin = trimmedText(ui->edGTIN->text());
    // The order matters: the file is touched only after the user has agreed, and if erasing fails
    // the form is left as it was.
    if (gtin.isEmpty() || !confirmed(this, "Вы уверены, что хотите удалить GTIN " + gtin + "?") ||
        !m_goods.erase(gtin))
        return;
    ui->edGTIN->clear();
    clearCard();
    ui->sgGtin->CorrektColumn();
    ui->sgGtin->setFocus();
    ui->sbDelGtin->setVisible(!m_goods.isEmpty());
    // Shows the first goods that are left; when there are none, the form stays blank.
    showGoods(m_view.listRow(0));
}

void TGtin_Frm::sbPriceClick()
{
    // Read before cardMayGo(), because a save in there shows the card again and resets the choice.
    // A rate that the user hasn't picked is left empty and so isn't imported.
    const QString rate = m_isRateChosen ? ui->cbStavka->currentText() : QString();
    if (!cardMayGo())
        return;
    const Dialogs::ChosenFiles chosen =
        Dialogs::instance().openFile(this, {.title = "Выбор файла с данными для товаров",
                                            .filters = {"Файлы с данными (*.txt *.csv)"}});
    if (chosen.names.isEmpty())
        return;
    const std::optional<QByteArray> bytes = readWholeFile(chosen.names.first());
    if (!bytes) {
        showError(this, "Не удалось открыть файл с ценами");
        return;
    }
    const QStringList lines = decodeCodeText(*bytes).split('\n');
    // The entries of the box must stand in the order of CardImport, which in turn picks the column
    // in GtinCardTable::import().
    const auto kind = CardImport(ui->cbImport->currentIndex());
    GtinCardTable::Imported imported;
    {
        const Busy busy(this);
        imported = m_goods.import(lines, kind, rate);
    }
    // Needed because the import changes the file but not the table. The number of goods in the
    // message below is therefore that of the reloaded list.
    FormShow();
    if (imported.goods == 0)
        showWarning(this, "В файле не найдено данных для товаров из списка");
    else if (imported.isWritten)
        showMessage(this, "Загружено из файла: " + ui->cbImport->currentText() + " для " +
                              counted(imported.goods, u"товара", u"товаров", u"товаров") + " из " +
                              QString::number(m_goods.rows()) + rateTold(kind, rate));
}

void TGtin_Frm::edINN_GTINChange()
{
    const QString inn = ui->edINN_GTIN->text();
    // Clears the name at the first change only. m_inn is empty after that, so a name typed by hand
    // isn't wiped by the next digit of the INN.
    if (!m_inn.isEmpty() && inn != m_inn) {
        showFound(ui->edProduser_GTIN, {}); // the one before was another company's
        m_inn.clear();
    }
    showValid(ui->edINN_GTIN, inn.isEmpty() || CheckINN(inn));
    m_producerName->ask(); // without an answer a name typed before stays
}

void TGtin_Frm::edINN_GTINExit()
{
    // editingFinished also comes when the field is merely left, so an INN that the user hasn't
    // touched is not checked and can't hold the focus.
    if (!ui->edINN_GTIN->isModified())
        return;
    const QString inn = ui->edINN_GTIN->text();
    // A wrong INN takes the focus back. The field stays marked as modified, so the check is
    // repeated the next time.
    if (!inn.isEmpty() && !CheckINN(inn)) {
        ui->edINN_GTIN->setFocus();
        return;
    }
    ui->edINN_GTIN->setModified(false);
    // Asks again only if the producer is still unnamed, so a name that was found or typed is kept.
    if (!inn.isEmpty() && ui->edProduser_GTIN->text().isEmpty())
        m_producerName->ask();
}

void TGtin_Frm::showPicture()
{
    const QString fileName = trimmedText(ui->edPicture->text());
    // A file that is missing or isn't a picture gives a null pixmap and is shown like no picture
    // at all.
    const QPixmap picture = fileName.isEmpty() ? QPixmap() : QPixmap(fileName);
    // The label keeps its place without a picture, or the fields would jump.
    ui->Image1->setPixmap(picture.isNull()
                              ? QPixmap()
                              : picture.scaled(ui->Image1->minimumSize(), Qt::KeepAspectRatio,
                                               Qt::SmoothTransformation));
}

void TGtin_Frm::choosePicture()
{
    const Dialogs::ChosenFiles chosen = Dialogs::instance().openFile(
        this, {.title = "Рисунок товара", .filters = {"Рисунки (*.png *.jpg *.jpeg *.bmp)"}});
    // Setting the text is enough, since the field's textChanged calls showPicture(). Cancelling
    // keeps the old picture.
    if (!chosen.names.isEmpty())
        ui->edPicture->setText(chosen.names.first());
}
