#include "card_editor.h"
#include "ui_card_editor.h"

#include "common_card_parts.h"
#include "customs_codes.h"
#include "described_fields.h"
#include "dialogs.h"
#include "fields.h"
#include "marking_code.h"

#include <QKeyEvent>
#include <QScopedValueRollback>
#include <QToolButton>

using namespace CardFields;

namespace
{
constexpr int LongestGtin = 14;

/// Names and brands go into one line; the catalogue takes no backslash.
QString cleaned(QString text)
{
    text = text.trimmed();
    for (const QChar lineEnd : {u'\n', u'\r'})
        text.replace(lineEnd, u' ');
    return text.replace(u'\\', u'/');
}
} // namespace

CardEditor::CardEditor(const WorkbenchGroup &group, QWidget *parent)
    : QWidget(parent)
    , ui(std::make_unique<Ui::CardEditor>())
    , m_group(group)
{
    ui->setupUi(this);
    ui->mmNK->setFixedHeight(3 * fontMetrics().lineSpacing() + 8);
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
    m_naming.prefix = group.prefix;
    for (const NamingOption &option : group.naming)
        m_naming.options.insert(option.key, option.preset);

    connect(m_fields, &DescribedFields::changed, this, &CardEditor::fieldChanged);
    connect(m_fields, &DescribedFields::buttonPressed, this, [this](const EditorField &field) {
        if (field.field == Country)
            cbContryClick();
        else
            emit lookUpWanted(field);
    });
    connect(ui->cbTovarGtin, &QComboBox::currentIndexChanged, this, &CardEditor::cbTovarGtinSelect);
    connect(ui->acGtinBox, &QComboBox::editTextChanged, this, [this](const QString &gtin) {
        if (!m_showing)
            m_card.set(Gtin, gtin.trimmed());
    });
    connect(ui->mmNK, &QPlainTextEdit::textChanged, this, [this] {
        if (!m_showing)
            m_card.set(Name, ui->mmNK->toPlainText());
    });
    connect(ui->ckbMy, &QCheckBox::toggled, this, [this](bool own) {
        ui->mmNK->setReadOnly(!own && !m_group.nameAlwaysEditable);
        UpdateMemo();
    });
    connect(ui->cbNotMandat, &QCheckBox::toggled, this, &CardEditor::cbNotMandatClick);
    connect(ui->sbGenerateGTIN, &QPushButton::clicked, this, &CardEditor::gtinWanted);
    connect(ui->sbMyGtin, &QPushButton::clicked, this, &CardEditor::freeGtinsWanted);
    connect(ui->SpeedButton4, &QToolButton::clicked, this, [this] {
        if (isWholeGtin(m_card[Gtin])) {
            emit copyWanted(m_card[Gtin]);
            return;
        }
        showMessage(this, "Введите ГТИН или EAN-13 для заполнения реквизитов");
        ui->acGtinBox->setFocus();
    });
    connect(ui->SpeedButton1, &QToolButton::clicked, this, &CardEditor::permitInfoWanted);
    connect(ui->sbPicture, &QToolButton::clicked, this,
            [this] { emit pictureWanted(cleaned(m_card[Name]), m_card[Picture]); });
    connect(ui->sbAddTovarNabor, &QPushButton::clicked, this, [this] { ui->sgNabor->add({}); });
    connect(ui->sbDelTovarNabor, &QPushButton::clicked, this,
            [this] { ui->sgNabor->removeRow(ui->sgNabor->currentRow()); });
    connect(ui->sbClearNabor, &QPushButton::clicked, this,
            [this] { ui->sgNabor->setComponents(QVector<SetComponent>(1)); });
    connect(ui->sbSaveTabNabor, &QPushButton::clicked, this, &CardEditor::setTemplateWanted);
    // A line is always left to type in.
    const auto componentsChanged = [this] {
        const bool hasComponents = !ui->sgNabor->components().isEmpty();
        ui->sbDelTovarNabor->setVisible(ui->sgNabor->rowCount() > 1);
        ui->sbClearNabor->setVisible(hasComponents);
        ui->sbSaveTabNabor->setVisible(hasComponents && m_group.setsInTable);
        if (m_showing)
            return;
        m_card.components = ui->sgNabor->components();
        m_fields->show(m_card); // some describe sets without components
    };
    connect(ui->sgNabor->model(), &QAbstractItemModel::rowsInserted, this, componentsChanged);
    connect(ui->sgNabor->model(), &QAbstractItemModel::rowsRemoved, this, componentsChanged);
    connect(ui->sgNabor->model(), &QAbstractItemModel::dataChanged, this, componentsChanged);
    connect(ui->PageControl1, &QTabWidget::currentChanged, this, &CardEditor::pageShown);

    componentsChanged();

    ui->mmNK->setReadOnly(!group.nameAlwaysEditable);
    m_card.set(Kind, cardKindText(group.kinds.first()));
    m_fields->preset(m_card);
    changed(Heading);
    cbNotMandatClick();
    showPage(0);
}

CardEditor::~CardEditor() = default;

// The card

CatalogueCard CardEditor::card() const
{
    CatalogueCard card;
    card.unread = m_card.unread;
    card.packages = m_card.packages;
    for (const CardField field : {GoodId, Kind, Heading})
        card.set(field, m_card[field]);
    // What the fields don't say now is empty, not unknown: it may replace an older value.
    m_fields->copyShown(m_card, card, wantsOptional());
    card.set(Gtin, hasGtin() ? m_card[Gtin] : QString());
    card.set(Name, cleaned(m_card[Name]));
    card.set(Brand, cleaned(m_card[Brand]));
    if (kind() == CardKind::Set)
        card.components = m_card.components;
    return card;
}

void CardEditor::setCard(const CatalogueCard &card)
{
    m_card = card;
    if (card[Kind].isEmpty())
        m_card.set(Kind, cardKindText(m_group.kinds.first()));
    m_headingBefore.clear();
    m_card.set(NoPermits, card[Refusal].isEmpty() ? No : Yes);
    // The catalogue keeps no heading for sets.
    if (card[Heading].isEmpty() && card.kind() == CardKind::Set)
        m_card.set(Heading, m_group.setHeading);
    // Names that would be built just so follow the fields again. Names in the catalogue stay.
    m_nameIsBuilt = card[Name] == m_group.buildName(card, m_naming);
    {
        const QScopedValueRollback showing(m_showing, true);
        ui->ckbMy->setChecked(!card[Name].isEmpty() && !(m_nameIsBuilt && card[GoodId].isEmpty()));
        ui->cbNotMandat->setChecked(m_fields->fillsBoxes(card) || !card.packages.isEmpty());
    }
    m_fields->clear();
    settle({});
    if (card[Name].isEmpty())
        UpdateMemo();
    showKind();
    showPage(0);
    emit kindChosen();
}

void CardEditor::setCopy(CatalogueCard card)
{
    for (const CardField field : {GoodId, Gtin, Status, Picture}) // they stay the other's
        card.set(field, {});
    card.packages.clear();
    const std::optional<CardKind> kind = card.kind();
    if (!kind || !m_group.kinds.contains(*kind))
        card.set(Kind, {}); // none that can be made here
    setCard(card);
    takeNextGtin();
    showCard();
    emit becameNew();
}

void CardEditor::setForeignCopy(CatalogueCard card)
{
    if (m_group.copyKind)
        card.set(Kind, cardKindText(*m_group.copyKind));
    setCopy(card);
    ui->gbGtin->setTitle(m_group.copyTitle);
}

void CardEditor::clear()
{
    CatalogueCard empty;
    empty.set(Kind, m_card[Kind]);
    setCard(empty);
    emit becameNew();
}

void CardEditor::fieldChanged(CardField field, const QString &value)
{
    if (m_card[field] == value)
        return;
    m_card.set(field, value);
    // A code that is being typed says nothing yet of what follows from it.
    const bool isUnfinished = field == TariffCode && value.size() < CustomsCodeLength;
    if (isUnfinished)
        UpdateMemo();
    else
        changed(field);
}

void CardEditor::setValue(CardField field, const QString &value)
{
    m_card.set(field, value);
    changed(field);
}

/// The user gave the field its value: the others follow.
void CardEditor::changed(CardField field)
{
    settle(field);
    UpdateMemo();
}

void CardEditor::settle(CardField changed)
{
    const bool byUser = !changed.isEmpty();
    const QString heading = m_card[Heading];
    followHeading(changed);
    if (m_group.react && kind() != CardKind::Set)
        m_group.react(m_card, byUser && m_card[Heading] != heading ? Heading : changed,
                      m_composing);
    m_fields->followLists(m_card, byUser);
    showCard();
}

/// The heading is the beginning of the code, whichever of them the user chose.
void CardEditor::followHeading(CardField changed)
{
    const QString code = m_card[TariffCode];
    if (changed == Heading && !code.startsWith(m_card[Heading]))
        m_card.set(TariffCode, {});
    else if ((changed == TariffCode || m_card[Heading].isEmpty()) && !code.isEmpty())
        m_card.set(Heading, code.left(4));
}

void CardEditor::showCard()
{
    const QScopedValueRollback showing(m_showing, true);
    m_fields->show(m_card);
    if (ui->acGtinBox->currentText() != m_card[Gtin])
        ui->acGtinBox->setEditText(m_card[Gtin]);
    // The GTIN of a card in the catalogue can't become another one.
    ui->acGtinBox->setEnabled(m_card[GoodId].isEmpty());
    ui->acGtinBox->setVisible(hasGtin());
    ui->lbGtin->setVisible(hasGtin());
    ui->SpeedButton4->setVisible(m_group.fillsByGtin && hasGtin());
    if (ui->mmNK->toPlainText() != m_card[Name])
        ui->mmNK->setPlainText(m_card[Name]);
    if (ui->sgNabor->components() != m_card.components)
        ui->sgNabor->setComponents(m_card.components);
    ui->sbPicture->setVisible(!m_card[Picture].isEmpty());
    ui->pUpac->setVisible(!m_card.packages.isEmpty());
    ui->sgUpak->setPackages(m_card.packages);
}

// New cards and old ones

/// Cards of this table have no id yet, though the catalogue has them.
bool CardEditor::isKnown() const
{
    return !m_card[GoodId].isEmpty() || m_sentGtins.contains(gtinOf(m_card[Gtin]));
}

void CardEditor::gtinsSent(const QStringList &gtins)
{
    for (const QString &gtin : gtins) {
        if (!gtin.trimmed().isEmpty())
            m_sentGtins << gtinOf(gtin);
    }
}

void CardEditor::leaveRow()
{
    if (m_card[GoodId].isEmpty() && isKnown())
        becomeNew();
}

void CardEditor::becomeNew()
{
    const bool wasKnown = isKnown();
    // Only the catalogue's card had to keep its name: a new one's tells what its own fields say.
    if (wasKnown && m_nameIsBuilt)
        ui->ckbMy->setChecked(false);
    for (const CardField field : {GoodId, Status, Picture})
        m_card.set(field, {});
    m_card.packages.clear();
    m_card.unread = false;
    if (wasKnown)
        takeNextGtin();
    showCard();
    if (wasKnown)
        emit becameNew();
}

void CardEditor::takeNextGtin()
{
    m_card.set(Gtin, ui->acGtinBox->itemText(0));
}

/// The catalogue gives technical cards theirs, which the user looks them up by.
bool CardEditor::hasGtin() const
{
    return kind() != CardKind::Technical || !m_card[GoodId].isEmpty();
}

void CardEditor::offerGtins(const QStringList &gtins)
{
    {
        const QScopedValueRollback showing(m_showing, true);
        ui->acGtinBox->clear();
        ui->acGtinBox->addItems(gtins);
    }
    becomeNew();
    takeNextGtin();
    showCard();
}

const QStringList CardEditor::offeredGtins() const
{
    QStringList gtins;
    for (int i = 0; i < ui->acGtinBox->count(); ++i)
        gtins << ui->acGtinBox->itemText(i);
    return gtins;
}

void CardEditor::gtinUsed(const QString &gtin)
{
    QStringList left = offeredGtins();
    left.removeIf([&](const QString &offered) { return gtinOf(offered) == gtinOf(gtin); });
    offerGtins(left);
    emit becameNew();
}

void CardEditor::setNaming(const Naming &naming)
{
    m_naming = naming;
    UpdateMemo();
}

bool CardEditor::wantsOptional() const
{
    return !m_group.optionalSwitch || ui->cbNotMandat->isChecked();
}

void CardEditor::UpdateMemo()
{
    if (m_showing || ui->ckbMy->isChecked())
        return;
    m_card.set(Name, m_group.buildName(card(), m_naming));
    showCard();
}

// The kind

void CardEditor::setKind(CardKind kind)
{
    ui->cbTovarGtin->setCurrentText(cardKindText(kind));
}

void CardEditor::cbTovarGtinSelect()
{
    if (m_showing || ui->cbTovarGtin->currentIndex() < 0)
        return;
    const bool wasSet = kind() == CardKind::Set;
    m_card.set(Kind, ui->cbTovarGtin->currentText());
    becomeNew(); // the catalogue's card can't become another kind
    if (kind() == CardKind::Set) {
        ui->ckbMy->setChecked(true);
        m_card.set(Name, {});
        m_headingBefore = m_card[Heading];
        if (!m_group.setHeading.isEmpty())
            m_card.set(Heading, m_group.setHeading);
    } else if (wasSet) {
        ui->ckbMy->setChecked(false);
        if (!m_headingBefore.isEmpty())
            m_card.set(Heading, std::exchange(m_headingBefore, {}));
    }
    changed(Kind);
    showKind();
    emit kindChosen();
}

void CardEditor::showKind()
{
    const QHash<CardKind, QString> titles = {{CardKind::Unit, "Карточка товара"},
                                             {CardKind::Kit, "Карточка комплекта"},
                                             {CardKind::Set, "Карточка набора"},
                                             {CardKind::Technical, "Техническая карточка"}};
    const bool isSet = kind() == CardKind::Set;
    {
        // The catalogue may have kinds that this group's cards can't be made of.
        const QScopedValueRollback showing(m_showing, true);
        QComboBox &box = *ui->cbTovarGtin;
        while (box.count() > m_group.kinds.size())
            box.removeItem(box.count() - 1);
        if (box.findText(m_card[Kind]) < 0)
            box.addItem(m_card[Kind]);
        box.setCurrentText(m_card[Kind]);
    }
    ui->gbGtin->setTitle(titles.value(kind()));
    ui->pGtinButtons->setVisible(kind() != CardKind::Technical);
    ui->pNabor->setVisible(isSet);
    ui->cbNotMandat->setVisible(m_group.optionalSwitch && !isSet);
    if (isSet && ui->sgNabor->rowCount() == 0)
        ui->sgNabor->add({});
    const int page = ui->PageControl1->indexOf(ui->tsDop);
    ui->PageControl1->setTabVisible(page, wantsOptional() && !isSet);
}

void CardEditor::cbNotMandatClick()
{
    showKind();
    if (m_group.optionalSwitch && !m_showing)
        ui->PageControl1->setCurrentIndex(wantsOptional() ? ui->PageControl1->indexOf(ui->tsDop)
                                                          : 0);
}

void CardEditor::addToSet(const SetComponent &component)
{
    ui->sgNabor->addOneOf(component);
}

// The country

void CardEditor::setFillsTable(bool fills)
{
    if (QWidget *button = m_fields->placeOf(Country, m_card).button)
        button->setVisible(fills);
}

void CardEditor::cbContryClick()
{
    const bool isTyped = !m_fields->placeOf(Country, m_card).text.isEmpty();
    if (isTyped && m_card[Country].isEmpty()) {
        showMessage(this, "ВНИМАНИЕ! Страна в карточке не будет указана, так как ее нужно выбирать "
                          "из списка");
        return;
    }
    const QString clearing = "Вы не выбрали страну производства и она будет удалена во всей "
                             "таблице\r\n\r\n  Вы уверены, что "
                             "хотите очистить данные о стране производства ?";
    const QString filling = "ВНИМАНИЕ! Страна производства будет изменена во всех строках "
                            "таблицы\r\n\r\n    Вы уверены, "
                            "что хотите заполнить таблицу выбранной страной?";
    if (confirmed(this, isTyped ? filling : clearing))
        emit countryForAll(m_card[Country]);
}

void CardEditor::tellOfLostCountry()
{
    if (m_card[Country].isEmpty() && !m_fields->placeOf(Country, m_card).text.isEmpty())
        showMessage(this, "ВНИМАНИЕ! Страна в карточке не будет указана, так как ее нужно выбирать "
                          "из списка.");
}

// The check

bool CardEditor::CheckKartNK()
{
    const CatalogueCard checked = card();
    std::optional<CardFault> fault = piecesFault(checked);
    if (!fault)
        fault = permitFault(checked);
    if (!fault)
        fault = m_group.checkRow(checked);
    if (fault && !fault->afterGtin) {
        showFault(*fault);
        return false;
    }
    if (kind() != CardKind::Technical && m_card[GoodId].isEmpty() && !askForGtin())
        return false;
    if (!m_card[GoodId].isEmpty() && !confirmExisting())
        return false;
    if (fault) {
        showFault(*fault);
        return false;
    }
    tellOfLostCountry();
    return true;
}

void CardEditor::showFault(const CardFault &fault)
{
    showMessage(this, fault.message);
    const DescribedFields::Place place = m_fields->placeOf(fault.field, m_card);
    showPage(place.isInBox ? ui->PageControl1->indexOf(ui->tsDop) : 0);
    if (place.control)
        place.control->setFocus();
    if (fault.field == Name)
        ui->mmNK->setFocus();
}

bool CardEditor::askForGtin()
{
    if (isWholeGtin(m_card[Gtin]))
        return true;
    const QHash<CardKind, QString> words = {
        {CardKind::Unit, "товара"}, {CardKind::Kit, "комплекта"}, {CardKind::Set, "набора"}};
    const QString question = QString(m_group.gtinWanted).replace("%1", words.value(kind())) +
                             "\r\n" + QString(29, u' ') + "Сгенерировать новый ГТИН?";
    if (confirmed(this, question)) {
        emit gtinWanted();
        // Without an answer the box still holds what was wrong with it.
        if (kind() == CardKind::Technical)
            return false;
        if (offeredGtins().contains(m_card[Gtin]))
            return true;
    }
    ui->acGtinBox->setFocus();
    return false;
}

bool CardEditor::confirmExisting()
{
    if (confirmed(this, QString("Вы действительно хотите внести изменения в существующую карточку?"
                                "\r\n\r\nГТИН %1\r\n%2")
                            .arg(m_card[Gtin], cleaned(m_card[Name]))))
        return true;
    // From now on the fields are a new card's: the old one must stay as it is.
    becomeNew();
    ui->acGtinBox->setFocus();
    return false;
}

void CardEditor::comeTo(CardField field)
{
    if (QWidget *control = m_fields->placeOf(field, m_card).control)
        control->setFocus();
}

// The pages

/// Esc in a field is meant for what was typed there, not for the window with all its cards.
void CardEditor::keyPressEvent(QKeyEvent *event)
{
    if (event->key() == Qt::Key_Escape)
        event->accept();
    else
        QWidget::keyPressEvent(event);
}

int CardEditor::addPage(QWidget *page, const QString &title)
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

void CardEditor::showPage(int page)
{
    ui->PageControl1->setCurrentIndex(page);
}

void CardEditor::setPageVisible(int page, bool visible)
{
    ui->PageControl1->setTabVisible(page, visible);
}
