#include "card_editor.h"
#include "ui_card_editor.h"

#include "auto_complete_box.h"
#include "countries.h"
#include "dates.h"
#include "dialogs.h"
#include "entry_value.h"
#include "field_input.h"
#include "fields.h"

#include <QFormLayout>
#include <QScopedValueRollback>
#include <QToolButton>

using namespace CardFields;

namespace
{
constexpr int GtinLength = 13;
const QString RussiaCode = "RU";

/// Names and brands go into one line; the catalogue takes no backslash.
QString cleaned(QString text)
{
    text = text.trimmed();
    for (const QChar lineEnd : {u'\n', u'\r'})
        text.replace(lineEnd, u' ');
    return text.replace(u'\\', u'/');
}

void setDate(QDateEdit *field, const QString &text)
{
    field->setDate(toDate(text).value_or(QDate(2020, 1, 1)));
}
} // namespace

struct CardEditor::Control {
    const EditorField *field;
    FieldInput input;
    QLabel *label; ///< may be none
    QFormLayout *form;
    QWidget *row;

    bool isFor(const CatalogueCard &card) const { return !field->when || field->when(card); }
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
    ui->ACcbBrand->setEntries(group.brands);
    ui->ACcbBrand->setEditText(WithoutBrand);
    ui->lbBrand->setText(group.brandCaption);
    ui->cbTnved_G->addItems(group.headings);
    ui->cbTnved_G->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
    ui->cbTnved_G->setVisible(group.headings.size() > 1);
    ui->lbHeading->setVisible(group.headings.size() > 1);
    ui->pCountry->setVisible(group.hasCountry);
    ui->ACcbCountry->setMatch(AutoCompleteBox::Match::Anywhere);
    ui->ACcbCountry->setEntries(countries());
    ui->ACcbCountry->setEditText(group.hasCountry ? countryEntry(RussiaCode) : QString());
    ui->cbNotMandat->setVisible(group.optionalSwitch);
    ui->tDS->setDate(now().date());
    ui->tSS->setDate(now().date());
    keepDigits(ui->acGtinBox->lineEdit(), GtinLength + 1);
    for (QWidget *widget :
         {ui->scrollMain->viewport(), ui->mainFields, ui->tsDop->viewport(), ui->optionalFields})
        widget->setAutoFillBackground(false); // the page's own shows

    makeFields();
    alignLabels();
    orderTabs();
    m_naming.prefix = group.prefix;
    for (const NamingOption &option : group.naming)
        m_naming.options.insert(option.key, option.preset);

    const auto changed = [this](CardField field) { return [this, field] { fieldChanged(field); }; };
    connect(ui->cbTovarGtin, &QComboBox::currentIndexChanged, this, &CardEditor::cbTovarGtinSelect);
    connect(ui->cbTnved_G, &QComboBox::currentIndexChanged, this, changed(Heading));
    connect(ui->cbTnved_G, &QComboBox::currentTextChanged, ui->cbTnved_G, &QWidget::setToolTip);
    connect(ui->ACcbBrand, &QComboBox::editTextChanged, this, changed(Brand));
    connect(ui->ACcbCountry, &QComboBox::editTextChanged, this, changed(Country));
    connect(ui->ckbMy, &QCheckBox::toggled, this, [this](bool own) {
        ui->mmNK->setReadOnly(!own && !m_group.nameAlwaysEditable);
        UpdateMemo();
    });
    connect(ui->cbNoSert, &QCheckBox::toggled, this, &CardEditor::cbNoSertClick);
    connect(ui->cbNotMandat, &QCheckBox::toggled, this, &CardEditor::cbNotMandatClick);
    connect(ui->sbGenerateGTIN, &QPushButton::clicked, this, &CardEditor::gtinWanted);
    connect(ui->sbMyGtin, &QPushButton::clicked, this, &CardEditor::freeGtinsWanted);
    connect(ui->SpeedButton1, &QToolButton::clicked, this, &CardEditor::permitInfoWanted);
    connect(ui->cbContry, &QPushButton::clicked, this, &CardEditor::cbContryClick);
    connect(ui->sbAddTovarNabor, &QPushButton::clicked, this, [this] { ui->sgNabor->add({}); });
    connect(ui->sbDelTovarNabor, &QPushButton::clicked, this,
            [this] { ui->sgNabor->removeRow(ui->sgNabor->currentRow()); });
    // A set has at least one component; its line can be typed over.
    const auto componentsChanged = [this] {
        ui->sbDelTovarNabor->setVisible(ui->sgNabor->rowCount() > 1);
    };
    connect(ui->sgNabor->model(), &QAbstractItemModel::rowsInserted, this, componentsChanged);
    connect(ui->sgNabor->model(), &QAbstractItemModel::rowsRemoved, this, componentsChanged);
    connect(ui->PageControl1, &QTabWidget::currentChanged, this, &CardEditor::pageShown);

    ui->mmNK->setReadOnly(!group.nameAlwaysEditable);
    {
        const QScopedValueRollback loading(m_loading, true);
        ui->cbTnved_G->setCurrentIndex(group.firstHeading);
        showFields();
        for (Control &control : m_controls)
            control.input.setValue(control.field->preset);
    }
    cbNoSertClick();
    cbTovarGtinSelect();
    fieldChanged(Heading);
    showPage(0);
}

CardEditor::~CardEditor() = default;

void CardEditor::makeFields()
{
    auto *main = new QFormLayout(ui->pFields);
    main->setContentsMargins(0, 0, 0, 0);
    auto *optional = new QFormLayout(ui->gbPotreb);
    m_controls.reserve(std::size_t(m_group.fields.size()));
    for (const EditorField &field : m_group.fields)
        makeField(field, field.optional ? *optional : *main);
    ui->gbPotreb->setVisible(optional->rowCount() > 0);
}

/// Brand and country stand in rows of their own, and yet begin where the described fields do.
void CardEditor::alignLabels()
{
    QList<QWidget *> labels = {ui->lbBrand, ui->lbHeading, ui->lbCountry};
    for (const Control &control : m_controls) {
        if (control.label && !control.field->optional)
            labels << control.label;
    }
    int width = 0;
    for (const QWidget *label : labels)
        width = qMax(width, label->sizeHint().width());
    for (QWidget *label : labels)
        label->setMinimumWidth(width);
}

/// The described fields come where they stand, not after all others.
void CardEditor::orderTabs()
{
    QWidget *main = ui->cbTnved_G;
    QWidget *optional = ui->tSS;
    for (const Control &control : m_controls) {
        QWidget *&last = control.field->optional ? optional : main;
        setTabOrder(last, control.input.widget());
        last = control.input.widget();
    }
}

void CardEditor::makeField(const EditorField &field, QFormLayout &form)
{
    const FieldInput input(field, [this, id = field.field] { fieldChanged(id); });
    QWidget *control = input.widget();
    control->setObjectName(field.objectName);
    control->setToolTip(field.hint);
    QLabel *label = nullptr;
    if (!field.caption.isEmpty()) {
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
        form.addRow(label, row);
    }
    static_cast<QHBoxLayout *>(row->layout())
        ->addWidget(control, field.control == FieldControl::Text ? 2 : 3);
    if (!field.unit.isEmpty())
        row->layout()->addWidget(new QLabel(field.unit));
    if (field.field == TariffCode) {
        auto *tree = new QToolButton;
        tree->setText("?");
        tree->setToolTip("Описание кодов товарной номенклатуры");
        row->layout()->addWidget(tree);
        connect(tree, &QToolButton::clicked, this, &CardEditor::customsCodeWanted);
    }
    m_controls.push_back({&field, input, label, &form, row});
}

bool CardEditor::wantsOptional() const
{
    return !m_group.optionalSwitch || ui->cbNotMandat->isChecked();
}

CatalogueCard CardEditor::card() const
{
    CatalogueCard card;
    card.unread = m_unread;
    // What the fields don't say now is empty, not unknown: it may replace an older value.
    for (const CardField field : {Registration, Declaration, DeclarationDate, ConformityCertificate,
                                  CertificateDate, Refusal, Producer, Importer, SupplierCode})
        card.set(field, {});
    for (const Control &control : m_controls)
        card.set(control.field->field, {});
    card.set(GoodId, m_goodId);
    card.set(Kind, ui->cbTovarGtin->currentText());
    card.set(Gtin, hasGtin() ? ui->acGtinBox->currentText().trimmed() : QString());
    card.set(Name, cleaned(ui->mmNK->toPlainText()));
    card.set(Brand, cleaned(ui->ACcbBrand->currentText()));
    card.set(Heading, ui->cbTnved_G->currentText().left(4));
    if (m_group.hasCountry)
        card.set(Country, valueOfEntry(EntryValue::CountryCode, ui->ACcbCountry->currentText()));
    for (const Control &control : m_controls) {
        const EditorField &field = *control.field;
        if (control.isFor(card) && (!field.optional || wantsOptional()))
            card.set(field.field, control.input.value());
    }
    if (wantsOptional()) {
        if (ui->cbNoSert->isChecked()) {
            card.set(Refusal, ui->edOtkP->text().trimmed());
        } else {
            card.set(Registration, ui->edSGR->text().trimmed());
            card.set(Declaration, ui->edDS->text().trimmed());
            card.set(ConformityCertificate, ui->edSS->text().trimmed());
            if (!card[Declaration].isEmpty())
                card.set(DeclarationDate, dateText(ui->tDS->date()));
            if (!card[ConformityCertificate].isEmpty())
                card.set(CertificateDate, dateText(ui->tSS->date()));
        }
        card.set(Producer, ui->edProduser->text().trimmed());
        card.set(Importer, ui->edImporter->text().trimmed());
        card.set(SupplierCode, ui->edKodProd->text().trimmed());
    }
    if (kind() == CardKind::Set)
        card.components = ui->sgNabor->components();
    return card;
}

int CardEditor::headingOf(const CatalogueCard &card) const
{
    if (!card[Heading].isEmpty())
        return ui->cbTnved_G->findText(card[Heading], Qt::MatchStartsWith);
    // The catalogue keeps no heading for sets.
    return card.kind() == CardKind::Set ? m_group.setHeading : -1;
}

void CardEditor::setCard(const CatalogueCard &card)
{
    {
        const QScopedValueRollback loading(m_loading, true);
        const qsizetype kind = m_group.kinds.indexOf(card.kind().value_or(CardKind::Unit));
        ui->cbTovarGtin->setCurrentIndex(int(kind));
        cbTovarGtinSelect();
        m_goodId = card[GoodId];
        m_unread = card.unread;
        m_headingBefore = -1;
        ui->acGtinBox->setEditText(card[Gtin]);
        // The GTIN of a card in the catalogue can't become another one.
        ui->acGtinBox->setEnabled(m_goodId.isEmpty());
        showGtin();
        ui->ACcbBrand->setEditText(card[Brand]);
        if (m_group.headings.size() > 1)
            ui->cbTnved_G->setCurrentIndex(headingOf(card));
        showFromStart(ui->ACcbCountry, countryEntry(card[Country]));
        // Twice, as what one field offers may depend on another.
        for (int pass = 0; pass < 2; ++pass) {
            showFields();
            for (Control &control : m_controls) {
                const EditorField &field = *control.field;
                if (!control.isFor(card))
                    continue;
                const bool isStored = !card[field.field].isEmpty() || !field.derived;
                control.input.setValue(isStored ? card[field.field] : field.derived(card));
            }
        }
        ui->edSGR->setText(card[Registration]);
        ui->edDS->setText(card[Declaration]);
        ui->edSS->setText(card[ConformityCertificate]);
        setDate(ui->tDS, card[DeclarationDate]);
        setDate(ui->tSS, card[CertificateDate]);
        ui->edOtkP->setText(card[Refusal]);
        ui->cbNoSert->setChecked(!card[Refusal].isEmpty());
        ui->edProduser->setText(card[Producer]);
        ui->edImporter->setText(card[Importer]);
        ui->edKodProd->setText(card[SupplierCode]);
        bool hasOptional = false;
        for (const CardField field :
             {Registration, Declaration, ConformityCertificate, Refusal, Producer, Importer, SupplierCode})
            hasOptional = hasOptional || !card[field].isEmpty();
        ui->cbNotMandat->setChecked(hasOptional);
        ui->sgNabor->setComponents(card.components);
        // A name that would be built just so follows the fields again. Names in the catalogue stay.
        m_nameIsBuilt = card[Name] == m_group.buildName(card, m_naming);
        const bool mayFollow = m_group.nameAlwaysEditable && m_goodId.isEmpty();
        ui->ckbMy->setChecked(!card[Name].isEmpty() && !(mayFollow && m_nameIsBuilt));
        ui->mmNK->setPlainText(card[Name]);
    }
    UpdateMemo();
    showPage(0);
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

void CardEditor::becomeNew()
{
    // Only the catalogue's card had to keep its name: a new one's tells what its own fields say.
    if (!m_loading && !m_goodId.isEmpty() && m_nameIsBuilt)
        ui->ckbMy->setChecked(false);
    m_goodId.clear();
    m_unread = false;
    ui->acGtinBox->setEnabled(true);
    showGtin();
}

/// The catalogue gives technical cards theirs, which the user looks them up by.
bool CardEditor::hasGtin() const
{
    return kind() != CardKind::Technical || !m_goodId.isEmpty();
}

void CardEditor::showGtin()
{
    ui->acGtinBox->setVisible(hasGtin());
    ui->lbGtin->setVisible(hasGtin());
}

void CardEditor::setNaming(const Naming &naming)
{
    m_naming = naming;
    UpdateMemo();
}

void CardEditor::setFillsTable(bool fills)
{
    ui->cbContry->setVisible(fills);
}

CardKind CardEditor::kind() const
{
    return m_group.kinds.value(ui->cbTovarGtin->currentIndex(), CardKind::Unit);
}

void CardEditor::setKind(CardKind kind)
{
    ui->cbTovarGtin->setCurrentIndex(int(m_group.kinds.indexOf(kind)));
}

void CardEditor::offerGtins(const QStringList &gtins)
{
    becomeNew();
    ui->acGtinBox->clear();
    ui->acGtinBox->addItems(gtins);
}

const QStringList CardEditor::offeredGtins() const
{
    QStringList gtins;
    for (int i = 0; i < ui->acGtinBox->count(); ++i)
        gtins << ui->acGtinBox->itemText(i);
    return gtins;
}

void CardEditor::fieldChanged(CardField field)
{
    if (m_loading)
        return;
    const bool changesOthers =
        field == Heading || field == Kind ||
        std::any_of(m_controls.begin(), m_controls.end(), [&](const Control &control) {
            return control.field->field == field && control.field->changesOthers;
        });
    if (m_group.react && changesOthers) {
        const CatalogueCard before = card();
        CatalogueCard after = before;
        m_group.react(after, field, m_composing);
        const QScopedValueRollback loading(m_loading, true);
        showFields();
        for (Control &control : m_controls) {
            const CardField id = control.field->field;
            if (control.isFor(after) && after[id] != before[id])
                control.input.setValue(after[id]);
        }
    }
    {
        const QScopedValueRollback loading(m_loading, true);
        showFields();
    }
    UpdateMemo();
}

void CardEditor::showFields()
{
    const CatalogueCard shown = card();
    const auto isShown = [&](const Control &control) {
        return kind() != CardKind::Set && control.isFor(shown);
    };
    QSet<QWidget *> rows; // several controls may stand in one
    for (Control &control : m_controls) {
        control.input.offer(shown);
        if (isShown(control))
            rows << control.row;
    }
    for (const Control &control : m_controls) {
        control.form->setRowVisible(control.row, rows.contains(control.row));
        control.input.widget()->setVisible(isShown(control));
        if (control.label)
            control.label->setVisible(isShown(control));
    }
}

void CardEditor::UpdateMemo()
{
    if (m_loading || ui->ckbMy->isChecked())
        return;
    const QString name = m_group.buildName(card(), m_naming);
    if (name != ui->mmNK->toPlainText())
        ui->mmNK->setPlainText(name);
}

void CardEditor::cbTovarGtinSelect()
{
    const QHash<CardKind, QString> titles = {{CardKind::Unit, "Карточка товара"},
                                             {CardKind::Kit, "Карточка комплекта"},
                                             {CardKind::Set, "Карточка набора"},
                                             {CardKind::Technical, "Техническая карточка"}};
    const bool isSet = kind() == CardKind::Set;
    // Another kind makes it another card, with another GTIN.
    becomeNew();
    ui->gbGtin->setTitle(titles.value(kind()));
    if (ui->acGtinBox->findText(ui->acGtinBox->currentText()) < 0)
        ui->acGtinBox->setEditText(ui->acGtinBox->itemText(0));
    ui->pGtinButtons->setVisible(kind() != CardKind::Technical);
    ui->pNabor->setVisible(isSet);
    ui->pCountry->setVisible(m_group.hasCountry && !isSet);
    if (!m_loading) {
        const QScopedValueRollback loading(m_loading, true);
        if (isSet) {
            ui->ckbMy->setChecked(true);
            ui->mmNK->clear();
            m_headingBefore = ui->cbTnved_G->currentIndex();
            ui->cbTnved_G->setCurrentIndex(m_group.setHeading);
            if (ui->sgNabor->rowCount() == 0)
                ui->sgNabor->add({});
        } else if (m_headingBefore >= 0) {
            ui->ckbMy->setChecked(false);
            ui->cbTnved_G->setCurrentIndex(std::exchange(m_headingBefore, -1));
        }
    }
    cbNotMandatClick();
    fieldChanged(Kind);
    emit kindChosen();
}

void CardEditor::cbNoSertClick()
{
    const bool none = ui->cbNoSert->isChecked();
    ui->lbSGR->setText(none ? QString("Основание для отсутствия: ")
                            : QString("Свидетельство о ГР: "));
    ui->edOtkP->setVisible(none);
    const QList<QWidget *> permits = {ui->edSGR, ui->lbDS, ui->edDS, ui->tDS,
                                      ui->lbSS,  ui->edSS, ui->tSS};
    for (QWidget *widget : permits)
        widget->setVisible(!none);
}

void CardEditor::cbNotMandatClick()
{
    const int page = ui->PageControl1->indexOf(ui->tsDop);
    ui->PageControl1->setTabVisible(page, wantsOptional() && kind() != CardKind::Set);
    if (m_group.optionalSwitch && !m_loading)
        ui->PageControl1->setCurrentIndex(wantsOptional() ? page : 0);
}

void CardEditor::cbContryClick()
{
    const QString typed = ui->ACcbCountry->currentText().trimmed();
    const QString country = valueOfEntry(EntryValue::CountryCode, typed);
    if (!typed.isEmpty() && country.isEmpty()) {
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
    if (confirmed(this, typed.isEmpty() ? clearing : filling))
        emit countryForAll(country);
}

bool CardEditor::CheckKartNK()
{
    const std::optional<CardFault> fault = m_group.check(card());
    if (fault && !fault->afterGtin) {
        showFault(*fault);
        return false;
    }
    if (kind() != CardKind::Technical && m_goodId.isEmpty() && !askForGtin())
        return false;
    if (!m_goodId.isEmpty() && !confirmExisting())
        return false;
    if (fault) {
        showFault(*fault);
        return false;
    }
    tellOfLostCountry();
    return true;
}

void CardEditor::tellOfLostCountry()
{
    if (m_group.hasCountry && card()[Country].isEmpty() &&
        !ui->ACcbCountry->currentText().trimmed().isEmpty())
        showMessage(this, "ВНИМАНИЕ! Страна в карточке не будет указана, так как ее нужно выбирать "
                          "из списка.");
}

void CardEditor::showFault(const CardFault &fault)
{
    showMessage(this, fault.message);
    showPage(0);
    for (const Control &control : m_controls) {
        if (control.field->field == fault.field && !control.input.widget()->isHidden())
            control.input.widget()->setFocus();
    }
    if (fault.field == Name)
        ui->mmNK->setFocus();
    if (fault.field == Brand)
        ui->ACcbBrand->setFocus();
}

bool CardEditor::askForGtin()
{
    if (ui->acGtinBox->currentText().trimmed().size() == GtinLength)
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
        if (offeredGtins().contains(ui->acGtinBox->currentText()))
            return true;
    }
    ui->acGtinBox->setFocus();
    return false;
}

bool CardEditor::confirmExisting()
{
    if (confirmed(this, "Вы действительно хотите внести изменения в существующую карточку?"))
        return true;
    // From now on the fields are a new card's: the old one must stay as it is.
    becomeNew();
    ui->acGtinBox->clearEditText();
    ui->acGtinBox->setFocus();
    return false;
}

void CardEditor::comeToArticle()
{
    for (const Control &control : m_controls) {
        if (control.field->field == Article)
            control.input.widget()->setFocus();
    }
}

void CardEditor::setCustomsCode(const QString &code)
{
    for (int i = 0; i < ui->cbTnved_G->count(); ++i) {
        if (ui->cbTnved_G->itemText(i).startsWith(code.left(4)))
            ui->cbTnved_G->setCurrentIndex(i);
    }
    CatalogueCard coded = card();
    coded.set(TariffCode, code);
    for (Control &control : m_controls) {
        // The codes that are offered may depend on it.
        if (control.field->derived && control.isFor(coded))
            control.input.setValue(control.field->derived(coded));
    }
    for (Control &control : m_controls) {
        if (control.field->field == TariffCode)
            control.input.setValue(code);
    }
}

void CardEditor::putIntoSet(const SetComponent &component)
{
    ui->sgNabor->replaceCurrent(component);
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
