#include "offered_ean.h"

#include "fields.h"
#include "label_source.h"
#include "program_state.h"

#include <QLineEdit>

OfferedEan::OfferedEan(ProgramState &state, QLineEdit *field, QObject *parent)
    : QObject(parent)
    , m_state(state)
    , m_field(field)
{
    connect(field, &QLineEdit::textChanged, this, [this] { showValid(m_field, true); });
    connect(&state.participant, &Participant::changed, this, &OfferedEan::participantChanged);
    participantChanged();
}

void OfferedEan::participantChanged()
{
    const QString &inn = m_state.participant.inn();
    if (m_section == labelEanSection(inn))
        return;
    m_section = labelEanSection(inn);
    setEan(readLabelEan(m_state.settings, inn));
}

LabelEan OfferedEan::ean() const
{
    LabelEan ean = m_ean;
    ean.number = m_field->text();
    return ean;
}

void OfferedEan::setEan(const LabelEan &ean)
{
    m_ean = ean;
    m_field->setText(ean.number);
    // Else what is typed here would be on no label.
    const bool isNumbered = LabelEan::isNumbered(ean.source);
    m_field->setEnabled(isNumbered);
    m_field->setToolTip(isNumbered ? QString()
                                   : "Штрих-коды берутся из GTIN или из таблицы. Свой номер можно "
                                     "выбрать кнопкой «Параметры»");
}

void OfferedEan::offer()
{
    if (m_field->text() != m_ean.number)
        return;
    m_ean.number = readLabelEan(m_state.settings, m_state.participant.inn()).number;
    m_field->setText(m_ean.number);
}

void OfferedEan::goOn(const QString &next)
{
    m_ean.number = next;
    m_field->setText(next);
}

ClaimedEans::ClaimedEans(ProgramState &state, OfferedEan &offered, LabelOptions &options,
                         int labels)
    : m_offered(offered)
    , m_next(state.settings)
{
    if (!options.hasBarcode || options.ean.source != LabelEan::NewNumbers)
        return;
    const bool isStored = m_next.claim([&]() -> QList<IniFile::Change> {
        offered.offer();
        options.ean.number = offered.ean().number;
        const QString next = eanAfter(options.ean.number, labels);
        if (next.isEmpty())
            return {}; // it is no number, and will be refused
        return {{labelEanSection(state.participant.inn()), eanNumberKey, next}};
    });
    if (!isStored)
        m_fault = "Этикетки не напечатаны: записать следующий штрих-код в файл Gondavel.ini не "
                  "удалось: " +
                  state.settings.failure() +
                  ". Другие этикетки получили бы те же штрих-коды. Исправьте это, прежде чем "
                  "продолжать";
}

ClaimedEans::~ClaimedEans()
{
    m_next.release();
    m_offered.offer(); // it may have shown meanwhile what comes behind them
}

void ClaimedEans::keep(const std::optional<QString> &next)
{
    if (!next)
        return;
    m_next.keep();
    m_offered.goOn(*next);
}
