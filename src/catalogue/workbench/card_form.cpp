#include "card_form.h"
#include "ui_card_form.h"

#include "described_fields.h"
#include "fields.h"

#include <QKeyEvent>
#include <QScopedValueRollback>
#include <QToolButton>

using namespace CardFields;

namespace
{
constexpr int LongestGtin = 14;
constexpr int LongestTitle = 36; // wide letters
} // namespace

bool hasGtin(const CatalogueCard &card)
{
    return card.kind() != CardKind::Technical || !card[GoodId].isEmpty();
}

CardForm::CardForm(const WorkbenchGroup &group, QWidget *parent)
    : QWidget(parent)
    , ui(std::make_unique<Ui::CardForm>())
    , m_group(group)
{
    ui->setupUi(this);
    ui->mmNK->setFixedHeight(3 * fontMetrics().lineSpacing() + 8);
    ui->mmNK->setReadOnly(!group.nameAlwaysEditable);
    for (const CardKind kind : group.kinds)
        ui->cbTovarGtin->addItem(cardKindText(kind));
    keepDigits(ui->acGtinBox->lineEdit(), LongestGtin);
    ui->acGtinBox->setInsertPolicy(QComboBox::NoInsert); // typed ones aren't ours to give
    for (QWidget *widget :
         {ui->scrollMain->viewport(), ui->mainFields, ui->tsDop->viewport(), ui->optionalFields})
        widget->setAutoFillBackground(false); // the page's own shows

    m_fields = new DescribedFields(group.fields, ui->pFields,
                                   *static_cast<QBoxLayout *>(ui->optionalFields->layout()), this);
    m_fields->orderTabs(ui->mmNK, ui->cbNotMandat);
    connectFields();
    connectPieces();
}

CardForm::~CardForm() = default;

void CardForm::connectFields()
{
    connect(ui->cbTovarGtin, &QComboBox::currentIndexChanged, this, [this](int index) {
        if (!m_showing && index >= 0)
            emit kindPicked(ui->cbTovarGtin->currentText());
    });
    connect(ui->acGtinBox, &QComboBox::editTextChanged, this, [this](const QString &gtin) {
        if (!m_showing)
            emit gtinTyped(gtin.trimmed());
    });
    connect(ui->mmNK, &QPlainTextEdit::textChanged, this, [this] {
        if (!m_showing)
            emit nameTyped(ui->mmNK->toPlainText());
    });
    connect(ui->ckbMy, &QCheckBox::toggled, this, [this](bool own) {
        ui->mmNK->setReadOnly(!own && !m_group.nameAlwaysEditable);
        if (!m_showing)
            emit ownNameSwitched();
    });
    connect(ui->cbNotMandat, &QCheckBox::toggled, this, &CardForm::cbNotMandatClick);
    connect(ui->sbGenerateGTIN, &QPushButton::clicked, this, &CardForm::anotherGtinWanted);
    connect(ui->sbMyGtin, &QPushButton::clicked, this, &CardForm::freeGtinsWanted);
    connect(ui->SpeedButton4, &QToolButton::clicked, this, &CardForm::copyPressed);
    connect(ui->SpeedButton1, &QToolButton::clicked, this, &CardForm::permitInfoWanted);
    connect(ui->sbPicture, &QToolButton::clicked, this, &CardForm::picturePressed);
    connect(ui->PageControl1, &QTabWidget::currentChanged, this, &CardForm::pageShown);
}

void CardForm::connectPieces()
{
    connect(ui->sbAddTovarNabor, &QPushButton::clicked, this, [this] { ui->sgNabor->add({}); });
    connect(ui->sbDelTovarNabor, &QPushButton::clicked, this,
            [this] { ui->sgNabor->removeRow(ui->sgNabor->currentRow()); });
    connect(ui->sbClearNabor, &QPushButton::clicked, this,
            [this] { ui->sgNabor->setComponents(QVector<SetComponent>(1)); });
    connect(ui->sbSaveTabNabor, &QPushButton::clicked, this, &CardForm::setTemplateWanted);
    const auto changed = [this] {
        showPieceButtons();
        if (!m_showing)
            emit piecesChanged(ui->sgNabor->components());
    };
    connect(ui->sgNabor->model(), &QAbstractItemModel::rowsInserted, this, changed);
    connect(ui->sgNabor->model(), &QAbstractItemModel::rowsRemoved, this, changed);
    connect(ui->sgNabor->model(), &QAbstractItemModel::dataChanged, this, changed);
    showPieceButtons();
}

/// A line is always left to type in.
void CardForm::showPieceButtons()
{
    const bool hasPieces = !ui->sgNabor->components().isEmpty();
    ui->sbDelTovarNabor->setVisible(ui->sgNabor->rowCount() > 1);
    ui->sbClearNabor->setVisible(hasPieces);
    ui->sbSaveTabNabor->setVisible(hasPieces && m_group.setsInTable);
}

// A card

void CardForm::showCard(const CatalogueCard &card)
{
    const QScopedValueRollback showing(m_showing, true);
    m_fields->show(card);
    if (ui->acGtinBox->currentText() != card[Gtin])
        ui->acGtinBox->setEditText(card[Gtin]);
    // The GTIN of a card in the catalogue can't become another one.
    ui->acGtinBox->setEnabled(card[GoodId].isEmpty());
    ui->acGtinBox->setVisible(hasGtin(card));
    ui->lbGtin->setVisible(hasGtin(card));
    ui->SpeedButton4->setVisible(m_group.fillsByGtin && hasGtin(card));
    if (ui->mmNK->toPlainText() != card[Name])
        ui->mmNK->setPlainText(card[Name]);
    if (ui->sgNabor->components() != card.components)
        ui->sgNabor->setComponents(card.components);
    ui->sbPicture->setVisible(!card[Picture].isEmpty());
    ui->pUpac->setVisible(!card.packages.isEmpty());
    ui->sgUpak->setPackages(card.packages);
}

void CardForm::showKind(const CatalogueCard &card, const QString &title)
{
    m_isSet = card.kind() == CardKind::Set;
    {
        // The catalogue may have kinds that this group's cards can't be made of.
        const QScopedValueRollback showing(m_showing, true);
        QComboBox &box = *ui->cbTovarGtin;
        while (box.count() > m_group.kinds.size())
            box.removeItem(box.count() - 1);
        if (box.findText(card[Kind]) < 0)
            box.addItem(card[Kind]);
        box.setCurrentText(card[Kind]);
    }
    // A long name mustn't make the window wide; "&" would underline a letter.
    ui->gbGtin->setTitle(
        fontMetrics()
            .elidedText(title, Qt::ElideRight, LongestTitle * fontMetrics().horizontalAdvance(u'Ш'))
            .replace(u'&', "&&"));
    ui->pGtinButtons->setVisible(card.kind() != CardKind::Technical);
    ui->pNabor->setVisible(m_isSet);
    ui->cbNotMandat->setVisible(m_group.optionalSwitch && !m_isSet);
    if (m_isSet && ui->sgNabor->rowCount() == 0)
        ui->sgNabor->add({});
    setPageVisible(ui->PageControl1->indexOf(ui->tsDop), wantsOptional() && !m_isSet);
}

void CardForm::comeToField(CardField field, const CatalogueCard &card)
{
    const DescribedFields::Place place = m_fields->placeOf(field, card);
    showPage(place.isInBox ? ui->PageControl1->indexOf(ui->tsDop) : 0);
    if (place.control)
        place.control->setFocus();
    else if (field == Name)
        ui->mmNK->setFocus();
    else if (field == Gtin)
        ui->acGtinBox->setFocus();
}

void CardForm::setKind(CardKind kind)
{
    ui->cbTovarGtin->setCurrentText(cardKindText(kind));
}

void CardForm::addToSet(const SetComponent &component)
{
    ui->sgNabor->addOneOf(component);
}

void CardForm::endTyping() const
{
    ui->sgNabor->endTyping();
}

QStringList CardForm::offeredGtins() const
{
    QStringList gtins;
    for (int i = 0; i < ui->acGtinBox->count(); ++i)
        gtins << ui->acGtinBox->itemText(i);
    return gtins;
}

void CardForm::setOfferedGtins(const QStringList &gtins)
{
    const QScopedValueRollback showing(m_showing, true);
    ui->acGtinBox->clear();
    ui->acGtinBox->addItems(gtins);
}

bool CardForm::hasOwnName() const
{
    return ui->ckbMy->isChecked();
}

void CardForm::setOwnName(bool own)
{
    const QScopedValueRollback showing(m_showing, true);
    ui->ckbMy->setChecked(own);
}

bool CardForm::wantsOptional() const
{
    return !m_group.optionalSwitch || ui->cbNotMandat->isChecked();
}

void CardForm::setWantsOptional(bool wants)
{
    const QScopedValueRollback showing(m_showing, true);
    ui->cbNotMandat->setChecked(wants);
}

void CardForm::cbNotMandatClick()
{
    const int page = ui->PageControl1->indexOf(ui->tsDop);
    setPageVisible(page, wantsOptional() && !m_isSet);
    if (m_group.optionalSwitch && !m_showing)
        showPage(wantsOptional() ? page : 0);
}

// The pages

/// Esc in a field is meant for what was typed there, not for the window with all its cards.
void CardForm::keyPressEvent(QKeyEvent *event)
{
    if (event->key() == Qt::Key_Escape)
        event->accept();
    else
        QWidget::keyPressEvent(event);
}

int CardForm::addPage(QWidget *page, const QString &title)
{
    auto *scrolled = new QScrollArea;
    scrolled->setFocusPolicy(Qt::NoFocus);
    scrolled->setWidgetResizable(true);
    scrolled->setFrameShape(QFrame::NoFrame);
    scrolled->setWidget(page);
    scrolled->viewport()->setAutoFillBackground(false);
    page->setAutoFillBackground(false);
    return ui->PageControl1->addTab(scrolled, title);
}

void CardForm::showPage(int page)
{
    ui->PageControl1->setCurrentIndex(page);
}

void CardForm::setPageVisible(int page, bool visible)
{
    ui->PageControl1->setTabVisible(page, visible);
}
