#include "card_editor.h"
#include "ui_card_editor.h"

#include "common_card_parts.h"
#include "customs_codes.h"
#include "described_fields.h"
#include "dialogs.h"
#include "fields.h"
#include "marking_code.h"
#include "row_faults.h"
#include "sent_cards.h"

#include <QKeyEvent>
#include <QScopedValueRollback>
#include <QToolButton>

using namespace CardFields;

namespace
{
constexpr int LongestGtin = 14;
constexpr int LongestTitle = 36; // wide letters

/// Names and brands go into one line; the catalogue takes no backslash.
QString cleaned(QString text)
{
    text = text.trimmed();
    for (const QChar lineEnd : {u'\n', u'\r'})
        text.replace(lineEnd, u' ');
    return text.replace(u'\\', u'/');
}
} // namespace

CardEditor::CardEditor(const WorkbenchGroup &group, const SentCards *sent, QWidget *parent)
    : QWidget(parent)
    , ui(std::make_unique<Ui::CardEditor>())
    , m_group(group)
    , m_sent(sent)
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
        if (m_showing)
            return;
        m_card.set(Gtin, gtin.trimmed());
        // Whoever writes another GTIN than the catalogue has means another card.
        if (isKnown() && gtinOf(gtin) != gtinOf(m_owner.card[Gtin]))
            becomeNew();
    });
    connect(ui->mmNK, &QPlainTextEdit::textChanged, this, [this] {
        if (m_showing)
            return;
        m_card.set(Name, ui->mmNK->toPlainText());
        emit typed();
    });
    connect(ui->ckbMy, &QCheckBox::toggled, this, [this](bool own) {
        ui->mmNK->setReadOnly(!own && !m_group.nameAlwaysEditable);
        UpdateMemo();
    });
    connect(ui->cbNotMandat, &QCheckBox::toggled, this, &CardEditor::cbNotMandatClick);
    connect(ui->sbGenerateGTIN, &QPushButton::clicked, this, &CardEditor::anotherGtinWanted);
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
    startAnew();
}

CardEditor::~CardEditor() = default;

// The card

CatalogueCard CardEditor::card() const
{
    ui->sgNabor->endTyping();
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

void CardEditor::setCard(const CatalogueCard &card, int key)
{
    load(card);
    const FieldsOwner::Kind kind = key > 0                  ? FieldsOwner::TableCard
                                   : card[GoodId].isEmpty() ? FieldsOwner::NewCard
                                                            : FieldsOwner::SentCard;
    setOwner({kind, key, this->card()});
    emit kindChosen();
}

void CardEditor::load(const CatalogueCard &card)
{
    m_card = card;
    if (card[Kind].isEmpty())
        m_card.set(Kind, cardKindText(m_group.kinds.first()));
    m_headingBefore.clear();
    m_card.set(NoPermits, card[Refusal].isEmpty() ? No : Yes);
    // The catalogue keeps no heading for sets.
    if (card[Heading].isEmpty() && card.kind() == CardKind::Set)
        m_card.set(Heading, m_group.setHeading);
    {
        const QScopedValueRollback showing(m_showing, true);
        ui->cbNotMandat->setChecked(m_fields->fillsBoxes(card) || !card.packages.isEmpty());
    }
    m_fields->clear();
    settle({}, m_card);
    {
        // Names that would be built just so follow the fields again. Names in the catalogue stay.
        const QScopedValueRollback showing(m_showing, true);
        const bool isBuilt = m_card[Name] == m_group.buildName(this->card(), m_naming);
        ui->ckbMy->setChecked(!card[Name].isEmpty() && !(isBuilt && card[GoodId].isEmpty()));
    }
    if (card[Name].isEmpty())
        UpdateMemo();
    showKind();
    showPage(0);
}

void CardEditor::setCopy(CatalogueCard card)
{
    for (const CardField field : {GoodId, Gtin, Status, Picture}) // they stay the other's
        card.set(field, {});
    card.packages.clear();
    const std::optional<CardKind> kind = card.kind();
    if (!kind || !m_group.kinds.contains(*kind))
        card.set(Kind, {}); // none that can be made here
    load(card);
    takeNextGtin();
    setOwner({.card = this->card()});
    emit kindChosen();
}

void CardEditor::setForeignCopy(CatalogueCard card)
{
    if (m_group.copyKind)
        card.set(Kind, cardKindText(*m_group.copyKind));
    setCopy(card);
}

void CardEditor::startAnew()
{
    m_card = {};
    m_card.set(Kind, cardKindText(m_group.kinds.first()));
    m_headingBefore.clear();
    {
        const QScopedValueRollback showing(m_showing, true);
        ui->ckbMy->setChecked(false);
        ui->cbNotMandat->setChecked(false);
    }
    m_fields->preset(m_card);
    changed(Heading, m_card);
    takeNextGtin();
    showPage(0);
    setOwner({.card = card(), .isBlank = true});
}

void CardEditor::clear()
{
    const CardKind before = kind();
    startAnew();
    if (m_group.kinds.contains(before))
        setKind(before);
    emit kindChosen();
}

void CardEditor::fieldChanged(CardField field, const QString &value)
{
    if (m_card[field] == value)
        return;
    const CatalogueCard before = m_card;
    m_card.set(field, value);
    // A code that is being typed says nothing yet of what follows from it.
    const bool isUnfinished = field == TariffCode && value.size() < CustomsCodeLength;
    if (isUnfinished)
        UpdateMemo();
    else
        changed(field, before);
    emit typed();
}

void CardEditor::setValue(CardField field, const QString &value)
{
    const CatalogueCard before = m_card;
    m_card.set(field, value);
    changed(field, before);
}

/// The user gave the field its value: the others follow.
void CardEditor::changed(CardField field, const CatalogueCard &before)
{
    settle(field, before);
    UpdateMemo();
}

void CardEditor::settle(CardField changed, const CatalogueCard &before)
{
    const bool byUser = !changed.isEmpty();
    const QString heading = m_card[Heading];
    followHeading(changed);
    if (byUser && m_owner.kind == FieldsOwner::NewCard)
        m_fields->presetNewlyShown(before, m_card);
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

void CardEditor::setOwner(const FieldsOwner &owner)
{
    m_owner = owner;
    showKind();
    emit ownerChanged();
}

/// Whether the catalogue has the card that the fields are.
bool CardEditor::isKnown() const
{
    return m_owner.kind == FieldsOwner::SentCard ||
           (m_owner.kind == FieldsOwner::TableCard &&
            (!m_owner.card[GoodId].isEmpty() || (m_sent && m_sent->has(m_owner.card))));
}

bool CardEditor::hasTyped() const
{
    CatalogueCard typed = card();
    // The program's own name of a new card says nothing that the fields don't say.
    if (m_owner.kind == FieldsOwner::NewCard && !ui->ckbMy->isChecked())
        typed.set(Name, m_owner.card[Name]);
    return m_owner.isChangedBy(typed);
}

void CardEditor::stay(int key)
{
    QStringList left = offeredGtins();
    left.removeIf([&](const QString &gtin) { return gtinOf(gtin) == gtinOf(m_card[Gtin]); });
    offerGtins(left);
    setOwner({key > 0 ? FieldsOwner::TableCard : FieldsOwner::SentCard, key, card()});
}

void CardEditor::leaveRow()
{
    if (isKnown()) {
        setOwner({FieldsOwner::SentCard, 0, m_owner.card});
        return;
    }
    becomeNew();
    if (m_sent && m_sent->isTaken(m_card[Gtin])) // by the workbook that the row came from
        takeNextGtin();
}

void CardEditor::moveToRow(int key)
{
    setOwner({FieldsOwner::TableCard, key, m_owner.card});
}

void CardEditor::becomeNew()
{
    const bool isTyped = hasTyped();
    // Only the card before had to keep its name: a new one's tells what its own fields say. One
    // that was corrected in the catalogue has a name that no longer fits its own.
    const QString name = m_owner.card[Name];
    const bool isKept =
        !m_owner.card[GoodId].isEmpty() || name == m_group.buildName(m_owner.card, m_naming);
    if (m_owner.kind != FieldsOwner::NewCard && kind() != CardKind::Set &&
        name == cleaned(m_card[Name]) && isKept)
        ui->ckbMy->setChecked(false);
    for (const CardField field : {GoodId, Status, Picture})
        m_card.set(field, {});
    m_card.packages.clear();
    m_card.unread = false;
    showCard();
    setOwner({.card = isTyped ? m_owner.card : card()});
}

void CardEditor::takeNextGtin()
{
    m_card.set(Gtin, ui->acGtinBox->itemText(0));
    showCard();
}

/// False when there is no GTIN for another card: then these fields are still the old one's.
bool CardEditor::becomeAnother()
{
    if (kind() == CardKind::Technical || ui->acGtinBox->count() > 0) {
        becomeNew();
        takeNextGtin();
        return true;
    }
    const QString before = m_card[Gtin];
    emit anotherGtinWanted();
    return m_card[Gtin] != before;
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
    if (m_card[GoodId].isEmpty() && !isWholeGtin(m_card[Gtin]) && !gtins.isEmpty())
        takeNextGtin();
    showCard();
}

QStringList CardEditor::offeredGtins() const
{
    QStringList gtins;
    for (int i = 0; i < ui->acGtinBox->count(); ++i)
        gtins << ui->acGtinBox->itemText(i);
    return gtins;
}

void CardEditor::changeSeries(const QStringList &gtins)
{
    offerGtins(gtins);
    if (m_owner.kind == FieldsOwner::NewCard)
        takeNextGtin();
}

void CardEditor::beginAnother(const QStringList &gtins)
{
    becomeNew();
    offerGtins(gtins);
    takeNextGtin();
}

void CardEditor::setGivenGtin(const QString &gtin)
{
    m_card.set(Gtin, gtin);
    showCard();
    FieldsOwner owner = m_owner;
    owner.card.set(Gtin, gtin);
    setOwner(owner);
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
    const bool isTyped = hasTyped();
    const CatalogueCard before = m_card;
    const QString chosen = ui->cbTovarGtin->currentText();
    if (isKnown()) { // the catalogue's card can't become another kind
        becomeNew();
        takeNextGtin();
    }
    m_card.set(Kind, chosen);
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
    changed(Kind, before);
    if (m_owner.kind == FieldsOwner::NewCard && !isTyped)
        m_owner.card = card(); // a kind alone is no work that could be lost
    showKind();
    emit kindChosen();
}

void CardEditor::showKind()
{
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
    // A long name mustn't make the window wide; "&" would underline a letter.
    ui->gbGtin->setTitle(fontMetrics()
                             .elidedText(m_owner.title(kind()), Qt::ElideRight,
                                         LongestTitle * fontMetrics().horizontalAdvance(u'Ш'))
                             .replace(u'&', "&&"));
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

std::optional<CardFault> CardEditor::findFault() const
{
    const CatalogueCard checked = card();
    std::optional<CardFault> fault = piecesFault(checked);
    if (!fault)
        fault = permitFault(checked);
    if (!fault)
        fault = m_group.checkRow(checked);
    return fault ? fault : newCardFault(checked, m_group);
}

bool CardEditor::CheckKartNK(Use use)
{
    const auto isSound = [this](bool hasGtin) {
        const std::optional<CardFault> fault = findFault();
        if (!fault || (fault->afterGtin && !hasGtin))
            return true;
        showFault(*fault);
        return false;
    };
    if (!isSound(false))
        return false;
    if (use == Use::Send ? !agreesWhose() : !isNewToTable())
        return false;
    if (kind() != CardKind::Technical && m_card[GoodId].isEmpty() && !isWholeGtin(m_card[Gtin]) &&
        !getGtin())
        return false;
    // A new card has to say more than one that the catalogue has.
    if (!isSound(true))
        return false;
    tellOfLostCountry();
    return true;
}

/// Asks which card is to go when the fields say something else than the one that they were.
bool CardEditor::agreesWhose()
{
    const CatalogueCard now = card();
    const bool isTechnical = kind() == CardKind::Technical && now[GoodId].isEmpty();
    OwnerQuestion question{.gtin = now[Gtin]};
    if (m_sent && isTechnical)
        question.repeats = m_sent->has(now);
    else if (m_sent)
        question.name = m_sent->replacedName(now);
    if (question.name.isEmpty() && m_owner.kind != FieldsOwner::NewCard && hasTyped())
        question.name = m_owner.card[Name];
    question.isCorrected =
        !question.name.isEmpty() && (!isTechnical || m_owner.kind == FieldsOwner::TableCard);
    if (!question.isNeeded())
        return true;
    switch (askWhose(this, question)) {
    case OwnerAnswer::Same:
        return true;
    case OwnerAnswer::Another:
        return becomeAnother();
    case OwnerAnswer::Cancel:
        break;
    }
    return false;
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

/// What is added is always another card than the one before, in a row of its own.
bool CardEditor::isNewToTable()
{
    if (m_owner.kind == FieldsOwner::NewCard)
        return true;
    const bool hasNext = kind() == CardKind::Technical || ui->acGtinBox->count() > 0;
    return (hasNext || agreesToNewGtin()) && becomeAnother();
}

bool CardEditor::agreesToNewGtin()
{
    const QHash<CardKind, QString> words = {
        {CardKind::Unit, "товара"}, {CardKind::Kit, "комплекта"}, {CardKind::Set, "набора"}};
    const QString question = QString(m_group.gtinWanted).replace("%1", words.value(kind())) +
                             "\r\n" + QString(29, u' ') + "Сгенерировать новый ГТИН?";
    if (confirmed(this, question))
        return true;
    ui->acGtinBox->setFocus();
    return false;
}

/// For the card in the fields, which has none.
bool CardEditor::getGtin()
{
    if (!agreesToNewGtin())
        return false;
    emit gtinWanted();
    // Without an answer the box still holds what was wrong with it.
    if (kind() != CardKind::Technical && offeredGtins().contains(m_card[Gtin]))
        return true;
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
