#include "card_editor.h"
#include "ui_card_editor.h"

#include "common_card_parts.h"
#include "customs_codes.h"
#include "dialogs.h"
#include "entry_value.h"
#include "field_input.h"
#include "fields.h"
#include "marking_code.h"

#include <QFormLayout>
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

struct CardEditor::Control {
    const EditorField *field;
    FieldInput input;
    QLabel *label; ///< may be none
    QFormLayout *form;
    QWidget *row;
    QWidget *button = nullptr;
};

CardEditor::CardEditor(const WorkbenchGroup &group, QWidget *parent)
    : QWidget(parent)
    , ui(std::make_unique<Ui::CardEditor>())
    , m_group(group)
{
    ui->setupUi(this);
    ui->mmNK->setFixedHeight(3 * fontMetrics().lineSpacing() + 8);
    for (const CardKind kind : group.kinds)
        ui->cbTovarGtin->addItem(cardKindText(kind));
    ui->cbNotMandat->setVisible(group.optionalSwitch);
    keepDigits(ui->acGtinBox->lineEdit(), LongestGtin);
    for (QWidget *widget :
         {ui->scrollMain->viewport(), ui->mainFields, ui->tsDop->viewport(), ui->optionalFields})
        widget->setAutoFillBackground(false); // the page's own shows

    makeFields();
    m_naming.prefix = group.prefix;
    for (const NamingOption &option : group.naming)
        m_naming.options.insert(option.key, option.preset);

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
    connect(ui->SpeedButton1, &QToolButton::clicked, this, &CardEditor::permitInfoWanted);
    connect(ui->sbAddTovarNabor, &QPushButton::clicked, this, [this] { ui->sgNabor->add({}); });
    connect(ui->sbDelTovarNabor, &QPushButton::clicked, this,
            [this] { ui->sgNabor->removeRow(ui->sgNabor->currentRow()); });
    // A set has at least one component; its line can be typed over.
    const auto componentsChanged = [this] {
        ui->sbDelTovarNabor->setVisible(ui->sgNabor->rowCount() > 1);
        if (!m_showing)
            m_card.components = ui->sgNabor->components();
    };
    connect(ui->sgNabor->model(), &QAbstractItemModel::rowsInserted, this, componentsChanged);
    connect(ui->sgNabor->model(), &QAbstractItemModel::rowsRemoved, this, componentsChanged);
    connect(ui->sgNabor->model(), &QAbstractItemModel::dataChanged, this, componentsChanged);
    connect(ui->PageControl1, &QTabWidget::currentChanged, this, &CardEditor::pageShown);

    ui->mmNK->setReadOnly(!group.nameAlwaysEditable);
    m_card.set(Kind, cardKindText(group.kinds.first()));
    {
        const QScopedValueRollback showing(m_showing, true);
        for (Control &control : m_controls) {
            if (!control.field->preset.isEmpty())
                m_card.set(control.field->field, control.field->preset);
            if (control.field->list) // what no card says anything of yet
                control.input.offer(control.field->list({}));
        }
    }
    changed(Heading);
    cbNotMandatClick();
    showPage(0);
}

CardEditor::~CardEditor() = default;

// The fields

void CardEditor::makeFields()
{
    auto *main = new QFormLayout(ui->pFields);
    main->setContentsMargins(0, 0, 0, 0);
    m_controls.reserve(std::size_t(m_group.fields.size()));
    for (const EditorField &field : m_group.fields)
        makeField(field, field.box.isEmpty() ? *main : boxFor(field.box));

    // Each comes where it stands, not after all that the form has.
    QWidget *last = ui->mmNK;
    QWidget *lastOptional = ui->cbNotMandat;
    for (const Control &control : m_controls) {
        QWidget *&before = control.field->box.isEmpty() ? last : lastOptional;
        setTabOrder(before, control.input.widget());
        before = control.input.widget();
    }
}

QFormLayout &CardEditor::boxFor(const QString &title)
{
    QFormLayout *&form = m_boxes[title];
    if (!form) {
        auto *box = new QGroupBox(title);
        form = new QFormLayout(box);
        auto *page = static_cast<QBoxLayout *>(ui->optionalFields->layout());
        page->insertWidget(page->count() - 1, box); // the rest of the page stays empty
    }
    return *form;
}

void CardEditor::makeField(const EditorField &field, QFormLayout &form)
{
    const std::size_t place = m_controls.size();
    const FieldInput input(field, [this, place] {
        if (place < m_controls.size()) // it is being made otherwise
            fieldChanged(m_controls[place]);
    });
    QWidget *control = input.widget();
    control->setObjectName(field.objectName);
    control->setToolTip(field.hint);
    QLabel *label = nullptr;
    if (!field.caption.isEmpty() && field.control != FieldControl::Tick) {
        label = new QLabel(field.caption);
        label->setBuddy(control);
    }
    QWidget *row;
    if (field.besidePrevious && !m_controls.empty()) {
        row = m_controls.back().row;
        if (label)
            row->layout()->addWidget(label);
    } else {
        row = new QWidget;
        auto *line = new QHBoxLayout(row);
        line->setContentsMargins(0, 0, 0, 0);
        if (field.control == FieldControl::Tick)
            form.addRow(row);
        else
            form.addRow(label, row);
    }
    static_cast<QHBoxLayout *>(row->layout())
        ->addWidget(control, field.control == FieldControl::Text ? 2 : 3);
    if (!field.unit.isEmpty())
        row->layout()->addWidget(new QLabel(field.unit));
    m_controls.push_back({&field, input, label, &form, row});
    addButton(field, *row->layout());
}

void CardEditor::addButton(const EditorField &field, QLayout &row)
{
    if (field.button.text.isEmpty())
        return;
    auto *button = new QToolButton;
    button->setObjectName(field.button.objectName);
    button->setText(field.button.text);
    button->setToolTip(field.button.hint);
    row.addWidget(button);
    m_controls.back().button = button;
    connect(button, &QToolButton::clicked, this, [this, id = field.field] {
        if (id == Country)
            cbContryClick();
        else
            emit lookUpWanted(id);
    });
}

bool CardEditor::wantsOptional() const
{
    return !m_group.optionalSwitch || ui->cbNotMandat->isChecked();
}

bool CardEditor::isShown(const Control &control) const
{
    const EditorField &field = *control.field;
    return (field.forSets || kind() != CardKind::Set) && (!field.when || field.when(m_card));
}

CardEditor::Control *CardEditor::shownControl(CardField field)
{
    const auto found =
        std::find_if(m_controls.begin(), m_controls.end(), [&](const Control &control) {
            return control.field->field == field && isShown(control);
        });
    return found == m_controls.end() ? nullptr : &*found;
}

// The card

CatalogueCard CardEditor::card() const
{
    CatalogueCard card;
    card.unread = m_card.unread;
    for (const CardField field : {GoodId, Kind, Heading})
        card.set(field, m_card[field]);
    // What the fields don't say now is empty, not unknown: it may replace an older value.
    for (const Control &control : m_controls)
        card.set(control.field->field, {});
    for (const Control &control : m_controls) {
        const EditorField &field = *control.field;
        if (isShown(control) && (field.box.isEmpty() || wantsOptional()))
            card.set(field.field, m_card[field.field]);
    }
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
    const bool hasOptional =
        std::any_of(m_controls.begin(), m_controls.end(), [&](const Control &control) {
            const EditorField &field = *control.field;
            return !field.box.isEmpty() && !field.isAid && !card[field.field].isEmpty();
        });
    {
        const QScopedValueRollback showing(m_showing, true);
        ui->ckbMy->setChecked(!card[Name].isEmpty() && !(m_nameIsBuilt && card[GoodId].isEmpty()));
        ui->cbNotMandat->setChecked(hasOptional);
        for (Control &control : m_controls)
            control.input.clear();
    }
    settle({});
    if (card[Name].isEmpty())
        UpdateMemo();
    showKind();
    showPage(0);
    emit kindChosen();
}

void CardEditor::setCopy(CatalogueCard card)
{
    // It is a new card of this participant: the other's ids must not come along.
    card.set(GoodId, {});
    card.set(Gtin, {});
    card.set(Kind, cardKindText(CardKind::Technical));
    setCard(card);
    ui->gbGtin->setTitle(m_group.copyTitle);
}

void CardEditor::clear()
{
    CatalogueCard empty;
    empty.set(Kind, m_card[Kind]);
    setCard(empty);
    emit becameNew();
}

void CardEditor::fieldChanged(const Control &control)
{
    if (m_showing || !isShown(control))
        return;
    const CardField field = control.field->field;
    const QString value = control.input.value();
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

/// One field may offer what another one says, and be asked by a third: so until nothing changes.
void CardEditor::settle(CardField changed)
{
    const bool byUser = !changed.isEmpty();
    const QString heading = m_card[Heading];
    followHeading(changed);
    if (m_group.react && kind() != CardKind::Set)
        m_group.react(m_card, byUser && m_card[Heading] != heading ? Heading : changed,
                      m_composing);
    constexpr int mostPasses = 8; // a description that goes in circles must not hang the program
    for (int pass = 0; pass < mostPasses && refillLists(byUser); ++pass) {
    }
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

/// Whether a list has changed. A value that was chosen of a list and isn't offered any more gives
/// way to one that is; what a card came with, or the user wrote himself, stays.
bool CardEditor::refillLists(bool byUser)
{
    bool hasChanged = false;
    const QScopedValueRollback showing(m_showing, true);
    for (Control &control : m_controls) {
        const EditorField &field = *control.field;
        if (!field.list || !isShown(control))
            continue;
        const QStringList entries = field.list(m_card);
        const QStringList before = control.input.entries();
        if (entries == before)
            continue;
        hasChanged = true;
        control.input.offer(entries);
        const auto has = [&](const QStringList &list) {
            return std::any_of(list.begin(), list.end(), [&](const QString &entry) {
                return valueOfEntry(field.entryValue, entry) == m_card[field.field];
            });
        };
        const bool wasChosen = m_card[field.field].isEmpty() || has(before);
        if (byUser && wasChosen && !has(entries))
            m_card.set(field.field, valueOfEntry(field.entryValue, field.usual ? field.usual(m_card)
                                                                               : entries.value(0)));
    }
    return hasChanged;
}

void CardEditor::showCard()
{
    const QScopedValueRollback showing(m_showing, true);
    QSet<QWidget *> rows; // several controls may stand in one
    for (Control &control : m_controls) {
        if (!isShown(control))
            continue;
        rows << control.row;
        control.input.show(m_card[control.field->field]);
    }
    for (const Control &control : m_controls) {
        control.form->setRowVisible(control.row, rows.contains(control.row));
        for (QWidget *part : {control.input.widget(), static_cast<QWidget *>(control.label)}) {
            if (part)
                part->setVisible(isShown(control));
        }
    }
    if (ui->acGtinBox->currentText() != m_card[Gtin])
        ui->acGtinBox->setEditText(m_card[Gtin]);
    // The GTIN of a card in the catalogue can't become another one.
    ui->acGtinBox->setEnabled(m_card[GoodId].isEmpty());
    ui->acGtinBox->setVisible(hasGtin());
    ui->lbGtin->setVisible(hasGtin());
    if (ui->mmNK->toPlainText() != m_card[Name])
        ui->mmNK->setPlainText(m_card[Name]);
    if (ui->sgNabor->components() != m_card.components)
        ui->sgNabor->setComponents(m_card.components);
}

// New cards and old ones

void CardEditor::becomeNew()
{
    const bool wasKnown = !m_card[GoodId].isEmpty();
    // Only the catalogue's card had to keep its name: a new one's tells what its own fields say.
    if (wasKnown && m_nameIsBuilt)
        ui->ckbMy->setChecked(false);
    for (const CardField field : {GoodId, Status})
        m_card.set(field, {});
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
    if (const Control *country = shownControl(Country); country && country->button)
        country->button->setVisible(fills);
}

/// What the field shows, which may be no value of the card.
QString CardEditor::shownText(CardField field)
{
    const Control *control = shownControl(field);
    const auto *box = control ? qobject_cast<const QComboBox *>(control->input.widget()) : nullptr;
    return box ? box->currentText().trimmed() : QString();
}

void CardEditor::cbContryClick()
{
    const bool isTyped = !shownText(Country).isEmpty();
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
    if (m_card[Country].isEmpty() && !shownText(Country).isEmpty())
        showMessage(this, "ВНИМАНИЕ! Страна в карточке не будет указана, так как ее нужно выбирать "
                          "из списка.");
}

// The check

bool CardEditor::CheckKartNK()
{
    const CatalogueCard checked = card();
    std::optional<CardFault> fault = permitFault(checked);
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
    const Control *control = shownControl(fault.field);
    const bool isOptional = control && !control->field->box.isEmpty();
    showPage(isOptional ? ui->PageControl1->indexOf(ui->tsDop) : 0);
    if (control)
        control->input.widget()->setFocus();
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

void CardEditor::comeToArticle()
{
    if (const Control *article = shownControl(Article))
        article->input.widget()->setFocus();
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
