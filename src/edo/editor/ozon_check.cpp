#include "ozon_check.h"

#include "code_status_check.h"
#include "dialogs.h"
#include "operator_exchange.h"
#include "program_state.h"
#include "unfit_codes.h"
#include "upd_reader.h"
#include "upd_supplied.h"

bool wantsOzonCheck(QWidget *asking)
{
    return MessageDlgPosition(
               "ВНИМАНИЕ!\r\nВы подписываете готовый УПД от OZON, в котором могут быть ошибки \r\n"
               "\r\nПроверить документ на наличие выбывших кодов и их дубликатов?",
               QMessageBox::Question, QMessageBox::Ok | QMessageBox::Cancel,
               asking) == QMessageBox::Ok;
}

OzonCheck checkOzonCodes(QWidget *asking, OperatorExchange &exchange, const QByteArray &file)
{
    if (!checkCodeStatus(asking, exchange)) {
        // A code without an answer may be a good one.
        return {confirmed(asking, "Проверка кодов не завершена, из документа ничего не удалено\r\n"
                                  "Продолжить без проверки?")
                    ? OzonCheck::GoesOn
                    : OzonCheck::Ends};
    }
    const ProgramState &state = exchange.state();
    const UnfitCodes unfit = unfitCodes(state.codeTable, state.participant.inn());
    if (unfit.told.isEmpty())
        return {};
    if (MessageDlgPosition("ВНИМАНИЕ!\r\nОбнаружены КИЗ, которые не могут находиться в УПД:\r\n" +
                               unfit.told + "\r\n\r\nУдалить такие коды из документа?",
                           QMessageBox::Question, QMessageBox::Ok | QMessageBox::Cancel,
                           asking) != QMessageBox::Ok)
        return {OzonCheck::ShowsCodes};
    const QByteArray cleaned = withoutCodes(file, unfit.identifiers);
    const std::optional<UpdDocument> document = readUpd(cleaned);
    if (!document) {
        showError(asking, "Не удалось удалить коды из документа");
        return {OzonCheck::Ends};
    }
    return {OzonCheck::GoesOn, cleaned, document};
}
