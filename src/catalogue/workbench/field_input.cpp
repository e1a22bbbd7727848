#include "field_input.h"

#include "auto_complete_box.h"
#include "customs_codes.h"
#include "entry_value.h"

#include <QLineEdit>

namespace
{
/// Long entries mustn't make the window wide.
void keepNarrow(QComboBox *box)
{
    box->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
    box->setMinimumContentsLength(6);
}

/// Users paste codes with blanks and descriptions.
void keepCustomsCode(QComboBox *box)
{
    QObject::connect(box->lineEdit(), &QLineEdit::textEdited, box, [box](const QString &typed) {
        QString code;
        for (const QChar character : typed.left(typed.indexOf(u':'))) {
            if (character >= u'0' && character <= u'9' && code.size() < CustomsCodeLength)
                code += character;
        }
        if (code != typed)
            box->setEditText(code);
    });
}

QWidget *makeSuggestion(const EditorField &field, const std::function<void()> &changed)
{
    auto *box = new AutoCompleteBox;
    keepNarrow(box);
    box->setCandidates(field.proposed);
    if (field.capitals) {
        QFont capitals; // the rest stays the window's
        capitals.setCapitalization(QFont::AllUppercase);
        box->lineEdit()->setFont(capitals);
    }
    QObject::connect(box, &QComboBox::editTextChanged, box, changed);
    QObject::connect(box, &QComboBox::editTextChanged, box, &QWidget::setToolTip);
    QObject::connect(box, &AutoCompleteBox::chosen, box, [box] { box->lineEdit()->home(false); });
    if (field.entryValue == EntryValue::TenDigits)
        keepCustomsCode(box);
    return box;
}

QWidget *makeWidget(const EditorField &field, const std::function<void()> &changed)
{
    if (field.control == FieldControl::Suggestion)
        return makeSuggestion(field, changed);
    if (field.control == FieldControl::Choice) {
        auto *box = new QComboBox;
        keepNarrow(box);
        QObject::connect(box, &QComboBox::currentTextChanged, box, changed);
        return box;
    }
    auto *edit = new QLineEdit;
    if (field.maxLength > 0)
        edit->setMaxLength(field.maxLength);
    QObject::connect(edit, &QLineEdit::textChanged, edit, changed);
    return edit;
}
} // namespace

FieldInput::FieldInput(const EditorField &field, const std::function<void()> &changed)
    : m_field(&field)
    , m_widget(makeWidget(field, changed))
{
}

QString FieldInput::value() const
{
    const auto *box = qobject_cast<const QComboBox *>(m_widget);
    const QString text =
        valueOfEntry(m_field->entryValue,
                     box ? box->currentText() : static_cast<const QLineEdit *>(m_widget)->text());
    return m_field->capitals ? text.toUpper() : text;
}

void FieldInput::setValue(const QString &value)
{
    auto *box = qobject_cast<QComboBox *>(m_widget);
    if (!box) {
        static_cast<QLineEdit *>(m_widget)->setText(value);
        return;
    }
    const QString entry = entryOfValue(m_field->entryValue, value, m_entries);
    if (box->isEditable())
        showFromStart(box, entry);
    else // some lists have an empty entry, for cards without the value
        box->setCurrentIndex(int(m_entries.indexOf(entry)));
}

void FieldInput::offer(const CatalogueCard &card)
{
    if (!m_field->list)
        return;
    const QStringList entries = m_field->list(card);
    if (entries == m_entries)
        return;
    m_entries = entries;
    auto *box = static_cast<QComboBox *>(m_widget);
    if (auto *suggesting = qobject_cast<AutoCompleteBox *>(box)) {
        suggesting->setEntries(entries);
        return;
    }
    const QString text = box->currentText();
    box->clear();
    box->addItems(entries);
    box->setCurrentIndex(box->findText(text));
}

void showFromStart(QComboBox *box, const QString &text)
{
    box->setEditText(text);
    box->lineEdit()->home(false);
}
