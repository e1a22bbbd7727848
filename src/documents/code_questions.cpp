#include "code_questions.h"

#include "code_checks.h"
#include "code_table.h"
#include "dialogs.h"
#include "participant.h"

#include <QSet>

namespace
{
QMessageBox::StandardButton askAboutRepeat(QWidget *asking, const CodeTable &table,
                                           const RepeatedRow &repeat)
{
    Dialogs::Message question;
    question.icon = QMessageBox::Question;
    question.title = "Обнаружены дубли кодов маркировки";
    question.text = "ВНИМАНИЕ!!!\r\n\r\nВ строках " + table.text(repeat.first, CodeTable::Number) +
                    " и " + table.text(repeat.row, CodeTable::Number) +
                    " обнаружен идентичный\r\nкод     " +
                    table.text(repeat.row, CodeTable::Identifier) +
                    "\r\nОдну из строк необходимо удалить, иначе\r\nдокумент будет отменен в ГИС "
                    "МТ\r\n\r\nУдалить повторяющуюся строку?";
    question.buttons =
        QMessageBox::Yes | QMessageBox::YesToAll | QMessageBox::No | QMessageBox::Cancel;
    question.captions = {{QMessageBox::Yes, "ДА"},
                         {QMessageBox::YesToAll, "ДА для всех"},
                         {QMessageBox::No, "НЕТ"},
                         {QMessageBox::Cancel, "ОТМЕНА"}};
    return Dialogs::instance().message(asking, question);
}
} // namespace

int SortKode(QWidget *asking, CodeTable &table, bool ask, QStringList *deleted)
{
    int count = 0;
    QSet<int> toDelete;
    for (const RepeatedRow &repeat : repeatedRows(table, CodeTable::Identifier)) {
        ++count;
        if (ask) {
            const QMessageBox::StandardButton answer = askAboutRepeat(asking, table, repeat);
            if (answer == QMessageBox::No)
                continue;
            if (answer == QMessageBox::YesToAll)
                ask = false;
            else if (answer != QMessageBox::Yes)
                break;
        }
        toDelete << repeat.row;
        if (deleted)
            *deleted << table.text(repeat.row, CodeTable::Identifier);
    }
    if (!toDelete.isEmpty())
        table.deleteRows(toDelete);
    return count;
}

bool hasNoRepeats(QWidget *asking, CodeTable &table)
{
    if (isMarketplace(table.SourceKind()))
        return true;
    const int rows = table.rows();
    const int repeats = SortKode(asking, table, true);
    return table.rows() == rows - repeats;
}

bool CheckParticipantINN(QWidget *asking, Participant &participant)
{
    if (participant.isValid())
        return true;
    if (const qsizetype length = participant.inn().size(); length == 10 || length == 12)
        showMessage(asking, "Введен некорректный ИНН УОТ (участника оборота торговли)");
    else
        showMessage(asking, "Необходимо указать ИНН УОТ (участника оборота торговли)");
    participant.askForInn();
    return false;
}

bool canTakeProducts(QWidget *asking, const CodeTable &table)
{
    // Each product group of a report goes in documents of its own, and only the check tells it.
    const bool canTake =
        !isMarketplace(table.SourceKind()) || table.column(&CodeFacts::productGroup) < 0;
    if (!canTake)
        showWarning(asking, "В таблице проверенный отчет маркетплейса. Данные о товарах заменили "
                            "бы результаты проверки, по которым товары выводятся из оборота");
    return canTake;
}
