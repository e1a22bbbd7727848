#include "report_questions.h"

#include "code_questions.h"
#include "dialogs.h"
#include "program_state.h"
#include "report_codes.h"

namespace
{
void warn(QWidget *asking, const QString &title, const QString &text)
{
    Dialogs::instance().message(asking,
                                {.icon = QMessageBox::Warning, .title = title, .text = text});
}
} // namespace

bool isReporterKnown(QWidget *asking, Participant &participant)
{
    if (participant.isValid())
        return true;
    const qsizetype length = participant.inn().size();
    showMessage(asking,
                length == 10 || length == 12
                    ? QString("Введен некорректный ИНН собственника")
                    : "Для формирования отчета о нанесении необходимо ввести корректный ИНН "
                      "собственника.");
    participant.askForInn();
    return false;
}

bool canReportCodes(QWidget *asking, CodeTable &table, const ProductGroup &group)
{
    const int rows = table.rows();
    const int repeats = SortKode(asking, table, true);
    if (table.rows() != rows - repeats)
        return false; // the user keeps a repeat, with which the report would be refused
    if (table.rows() > mostReportCodes) {
        showMessage(asking, "Количество кодов в отчете не должно превышать 30000\r\n"
                            "Разделите коды на части и попробуйте снова");
        return false;
    }
    const int faulty = markUnreportable(table, group.utilisationWholeCodes);
    if (faulty == 0)
        return true;
    showMessage(asking, "Не все коды в таблице (" + QString::number(faulty) +
                            ") корректны или не содержат криптографическую часть\r\n"
                            "Удалите ошибочные и попробуйте снова");
    return false;
}

bool keepReportableCodes(QWidget *asking, CodeTable &table, const std::function<void()> &introduce)
{
    switch (reportable(table)) {
    case Reportable::All:
        return true;
    case Reportable::AllApplied:
        warn(asking, "Подтверждение ввода в оборот",
             "ВНИМАНИЕ!\r\nВсе коды уже нанесены. Создавать отчет не требуется\r\n\r\n"
             "Осталось ввести их в оборот ");
        introduce();
        return false;
    case Reportable::AllIntroduced:
        warn(asking, "Подтверждение готовности к отгрузке",
             "ВНИМАНИЕ!\r\nВсе коды уже введены в оборот. Создавать отчет не требуется\r\n\r\n"
             "Все необходимые действия проведены. Товар можно отгружать");
        return false;
    case Reportable::None:
        showWarning(asking, "В таблице нет кодов в статусе \"ЭМИТИРОВАН\". Отчет не отправлен");
        return false;
    case Reportable::Some:
        break;
    }

    Dialogs::Message question;
    question.icon = QMessageBox::Question;
    question.title = "Подтверждение удаления части кодов";
    question.text = "ВНИМАНИЕ!\r\nЧасть кодов в таблице (" +
                    QString::number(unreportableRows(table)) +
                    ") не могут находиться в отчете\r\n\r\nУдалить коды в недопустимом статусе?";
    question.buttons = QMessageBox::Yes | QMessageBox::No;
    question.defaultButton = QMessageBox::No;
    if (Dialogs::instance().message(asking, question) != QMessageBox::Yes)
        return false;
    removeUnreportable(table);
    return true;
}
