#include "described_fields.h"

#include "entry_value.h"
#include "field_input.h"

#include <QComboBox>
#include <QFormLayout>
#include <QGroupBox>
#include <QLabel>
#include <QScopedValueRollback>
#include <QToolButton>

namespace
{
/// How much room a control gets beside others.
int shareOfRow(FieldControl control)
{
    return control == FieldControl::Text ? 2 : control == FieldControl::Memo ? 12 : 3;
}
} // namespace

struct DescribedFields::Control {
    const EditorField *field;
    FieldInput input;
    QLabel *label; ///< may be none
    QFormLayout *form;
    QWidget *row;
    QWidget *button = nullptr;

    bool isFor(const CatalogueCard &card) const
    {
        return (field->forSets || card.kind() != CardKind::Set) &&
               (!field->when || field->when(card));
    }
    void preset(CatalogueCard &card)
    {
        if (!field->preset.isEmpty())
            card.set(field->field, field->preset);
        if (field->list) // what no card says anything of yet
            input.offer(field->list({}));
    }
};

DescribedFields::DescribedFields(const QVector<EditorField> &fields, QWidget *main,
                                 QBoxLayout &boxes, QObject *parent)
    : QObject(parent)
{
    auto *form = new QFormLayout(main);
    form->setContentsMargins(0, 0, 0, 0);
    m_controls.reserve(std::size_t(fields.size()));
    for (const EditorField &field : fields)
        makeField(field, field.box.isEmpty() ? *form : boxFor(field.box, boxes));
}

DescribedFields::~DescribedFields() = default;

void DescribedFields::orderTabs(QWidget *before, QWidget *beforeBoxes)
{
    for (const Control &control : m_controls) {
        QWidget *&last = control.field->box.isEmpty() ? before : beforeBoxes;
        QWidget::setTabOrder(last, control.input.widget());
        last = control.input.widget();
    }
}

QFormLayout &DescribedFields::boxFor(const QString &title, QBoxLayout &boxes)
{
    QFormLayout *&form = m_boxes[title];
    if (!form) {
        auto *box = new QGroupBox(title);
        form = new QFormLayout(box);
        boxes.insertWidget(boxes.count() - 1, box);
    }
    return *form;
}

void DescribedFields::makeField(const EditorField &field, QFormLayout &form)
{
    const std::size_t place = m_controls.size();
    const FieldInput input(field, [this, place] {
        if (!m_showing && place < m_controls.size()) // it is being made otherwise
            emit changed(m_controls[place].field->field, m_controls[place].input.value());
    });
    QWidget *control = input.widget();
    control->setObjectName(field.objectName);
    control->setToolTip(field.hint);
    QLabel *label = nullptr;
    if (!field.caption.isEmpty() && field.control != FieldControl::Tick) {
        label = new QLabel(field.caption);
        label->setBuddy(control);
        label->setToolTip(field.hint); // lists show their whole value in place of it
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
        ->addWidget(control, shareOfRow(field.control),
                    field.control == FieldControl::Choice ? Qt::AlignTop : Qt::Alignment());
    if (!field.unit.isEmpty())
        row->layout()->addWidget(new QLabel(field.unit));
    m_controls.push_back({&field, input, label, &form, row});
    addButton(field, *row->layout());
}

void DescribedFields::addButton(const EditorField &field, QLayout &row)
{
    if (field.button.text.isEmpty())
        return;
    auto *button = new QToolButton;
    button->setObjectName(field.button.objectName);
    button->setText(field.button.text);
    button->setToolTip(field.button.hint);
    row.addWidget(button);
    m_controls.back().button = button;
    connect(button, &QToolButton::clicked, this, [this, &field] { emit buttonPressed(field); });
}

void DescribedFields::preset(CatalogueCard &card)
{
    const QScopedValueRollback showing(m_showing, true);
    for (Control &control : m_controls)
        control.preset(card);
}

void DescribedFields::presetNewlyShown(const CatalogueCard &before, CatalogueCard &card)
{
    const QScopedValueRollback showing(m_showing, true);
    for (Control &control : m_controls) {
        if (card[control.field->field].isEmpty() && control.isFor(card) && !control.isFor(before))
            control.preset(card);
    }
}

void DescribedFields::followLists(CatalogueCard &card, bool byUser)
{
    constexpr int mostPasses = 8; // a description that goes in circles must not hang the program
    for (int pass = 0; pass < mostPasses && refillLists(card, byUser); ++pass) {
    }
}

/// Whether a list has changed.
bool DescribedFields::refillLists(CatalogueCard &card, bool byUser)
{
    bool hasChanged = false;
    const QScopedValueRollback showing(m_showing, true);
    for (Control &control : m_controls) {
        const EditorField &field = *control.field;
        if (!field.list || !control.isFor(card))
            continue;
        const QStringList entries = field.list(card);
        const QStringList before = control.input.entries();
        if (entries == before)
            continue;
        hasChanged = true;
        control.input.offer(entries);
        const auto has = [&](const QStringList &list) {
            return std::any_of(list.begin(), list.end(), [&](const QString &entry) {
                return valueOfEntry(field.entryValue, entry) == card[field.field];
            });
        };
        const bool wasChosen = card[field.field].isEmpty() || has(before);
        if (byUser && wasChosen && !has(entries))
            card.set(field.field, valueOfEntry(field.entryValue,
                                               field.usual ? field.usual(card) : entries.value(0)));
    }
    return hasChanged;
}

void DescribedFields::show(const CatalogueCard &card)
{
    const QScopedValueRollback showing(m_showing, true);
    QSet<QWidget *> rows; // several controls may stand in one
    for (Control &control : m_controls) {
        if (!control.isFor(card))
            continue;
        rows << control.row;
        control.input.show(card[control.field->field]);
    }
    for (const Control &control : m_controls)
        control.form->setRowVisible(control.row, rows.contains(control.row)); // with its label
    for (const Control &control : m_controls) {
        control.input.widget()->setVisible(control.isFor(card));
        if (control.label)
            control.label->setVisible(control.isFor(card));
    }
    for (const QFormLayout *form : std::as_const(m_boxes)) {
        const bool isEmpty =
            std::none_of(m_controls.begin(), m_controls.end(), [&](const Control &control) {
                return control.form == form && control.isFor(card);
            });
        form->parentWidget()->setVisible(!isEmpty);
    }
}

void DescribedFields::clear()
{
    const QScopedValueRollback showing(m_showing, true);
    for (Control &control : m_controls)
        control.input.clear();
}

void DescribedFields::copyShown(const CatalogueCard &from, CatalogueCard &to, bool withBoxes) const
{
    for (const Control &control : m_controls)
        to.set(control.field->field, {});
    for (const Control &control : m_controls) {
        if (control.isFor(from) && (control.field->box.isEmpty() || withBoxes))
            to.set(control.field->field, from[control.field->field]);
    }
}

bool DescribedFields::fillsBoxes(const CatalogueCard &card) const
{
    return std::any_of(m_controls.begin(), m_controls.end(), [&](const Control &control) {
        const EditorField &field = *control.field;
        return !field.box.isEmpty() && !field.isAid && !card[field.field].isEmpty();
    });
}

DescribedFields::Place DescribedFields::placeOf(CardField field, const CatalogueCard &card) const
{
    const auto found =
        std::find_if(m_controls.begin(), m_controls.end(), [&](const Control &control) {
            return control.field->field == field && control.isFor(card);
        });
    if (found == m_controls.end())
        return {};
    const auto *box = qobject_cast<const QComboBox *>(found->input.widget());
    return {.control = found->input.widget(),
            .button = found->button,
            .isInBox = !found->field->box.isEmpty(),
            .text = box ? box->currentText().trimmed() : QString()};
}
