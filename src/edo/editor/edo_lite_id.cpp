#include "edo_lite_id.h"

#include "busy.h"
#include "dialogs.h"
#include "party_fields.h"
#include "settings.h"

#include <QLineEdit>

namespace
{
void leadToId(PartyFields &seller)
{
    seller.widgets().edoId->setFocus();
    seller.setEdoIdValid(false);
}
} // namespace

bool askForEdoLiteId(QWidget *asking, PartyFields &seller)
{
    QString failure;
    {
        const Busy busy(asking);
        failure = seller.findEdoId();
    }
    if (seller.isAtEdoLite()) {
        seller.setEdoIdValid(true);
        return true;
    }
    if (!failure.isEmpty())
        showMessage(asking, failure);
    showMessage(asking,
                "Не удалось получить идентификатор ЭДО лайт\r\nЗаполните его самостоятельно");
    leadToId(seller);
    return false;
}

bool needsEdoLiteId(QWidget *asking, PartyFields &seller)
{
    if (seller.isAtEdoLite())
        return true;
    if (confirmed(asking, "Прямая отгрузка возможна только по ЭДО лайт а Вы указали "
                          "идентификатор другого ЭДО\r\nЗаполнить идентификатор продавца "
                          "данными из ЭДО лайт?"))
        return askForEdoLiteId(asking, seller);
    leadToId(seller);
    return false;
}

bool offerEdoLiteId(QWidget *asking, PartyFields &seller, Settings &settings)
{
    const QString inn = seller.party().party.inn;
    if (seller.isAtEdoLite() || settings.ReadString(inn, "SFWarning", "YES") != "YES")
        return true;
    const auto answer = Dialogs::instance().message(
        asking,
        {.icon = QMessageBox::Question,
         .title = "Не верный идентификатор ЭДО Лайт",
         .text = "ВНИМАНИЕ!\r\nОтгрузка возможна только по ЭДО лайт а Вы указали идентификатор "
                 "другого оператора\r\nЗаполнить идентификатор продавца данными ЭДО лайт?",
         .buttons = QMessageBox::Yes | QMessageBox::No | QMessageBox::Ignore,
         .captions = {{QMessageBox::Yes, "ДА"},
                      {QMessageBox::No, "НЕТ"},
                      {QMessageBox::Ignore, "БОЛЬШЕ НЕ НАПОМИНАТЬ"}}});
    if (answer == QMessageBox::Yes)
        return askForEdoLiteId(asking, seller);
    if (answer == QMessageBox::Cancel) // the box was closed
        return false;
    seller.setEdoIdValid(answer == QMessageBox::Ignore);
    if (answer == QMessageBox::Ignore && !inn.isEmpty())
        settings.WriteString(inn, "SFWarning", "NO");
    return true;
}
