// The tab's commands: what is checked and asked before goods are introduced.

#include "introduction_tab.h"
#include "ui_introduction_tab.h"

#include "busy.h"
#include "check_digits.h"
#include "code_questions.h"
#include "code_status_check.h"
#include "customs_declaration.h"
#include "dates.h"
#include "dialogs.h"
#include "document_checks.h"
#include "document_sending.h"
#include "fields.h"
#include "introduction_document.h"
#include "introduction_kind.h"
#include "program_state.h"
#include "text.h"
#include "typed_number.h"
#include "upload_file.h"

namespace
{
const QString producerWanted =
    "Для формирования файла ввода в оборот необходимо ввести корректный ИНН производителя";
const QString ownerWanted =
    "Для формирования файла ввода в оборот необходимо ввести корректный ИНН собственника";

bool hasInnLength(const QString &inn)
{
    return inn.size() == 10 || inn.size() == 12;
}
} // namespace

void IntroductionTab::btnGisSendVvodClick()
{
    const Activity::Mark mark; // the table must not change between its check and the document
    if (!CheckVvodFields())
        return;
    SortKode(this, m_state.codeTable, true);
    Introduction document = introduction();
    if (!agreesToSign(this, m_parts.exchange, summary(document)))
        return;
    const QList<IntroducedGoods> goods = std::exchange(document.goods, {});
    const bool isSplit = kind().split && ui->cbSplitFile->isChecked();
    const qsizetype part = isSplit ? toCount(ui->edSplitFile->text()).value_or(0) : goods.size();
    QStringList missing; // as the table numbers the codes
    bool isGone = false;
    for (qsizetype first = 0; first < goods.size(); first += part) {
        document.goods = goods.mid(first, part);
        const DocumentOutcome outcome =
            CreateDocTrueApi(this, m_parts.exchange, summary(document), turnoverDocument(document));
        isGone = isGone || outcome.isCreated() || outcome.mayExist;
        if (outcome.isCreated())
            continue;
        const auto number = [this](qsizetype row) {
            return m_state.codeTable.text(int(row), CodeTable::Number);
        };
        missing << number(first) + "-" + number(first + document.goods.size() - 1);
    }
    documentTried(isGone);
    // Whoever sends the whole table again sends the others twice.
    if (!missing.isEmpty() && part < goods.size())
        showWarning(this, "Не созданы документы для кодов с номерами " + missing.join(", ") +
                              "\r\nОстальные коды отправлены. Прежде чем повторять, удалите их из "
                              "таблицы");
}

void IntroductionTab::btnVvodOborotXMLClick()
{
    const Activity::Mark mark;
    if (!CheckVvodFields())
        return;
    saveFile({.title = "Сохранение файла для ввода в оборот",
              .filter = "Файл ввода в оборот (*.xml)",
              .fileName = "Ввод в оборот. " + kind().name,
              .success = "Документ Ввод в оборот успешно записан в файл "},
             uploadFile(introduction()));
}

bool IntroductionTab::CheckVvodFields()
{
    const IntroductionKind &checked = kind();
    if (!checkDates() || !checkParties() || (checked.exporter && !checkExporter()) ||
        (checked.declaration && !checkDeclaration(ui->edFTS)) ||
        (checked.split && !checkRemains()) || (checked.customsCode && !checkCustomsCode()))
        return false;
    return !takesCardFacts() || readProductCards();
}

bool IntroductionTab::checkDates()
{
    const IntroductionKind &checked = kind();
    const bool hasDeclaration = checked.permits == IntroductionKind::PermitsOnDemand &&
                                ui->cbAddRD->isChecked() && !ui->edCustom->text().isEmpty();
    const bool hasPermit = takesPermits() && !ui->sbSertGS->isChecked() &&
                           !trimmedText(ui->edSertSootv->text()).isEmpty();
    return hasDates(this, {{ui->DateVvod, !checked.dateCaption.isEmpty()},
                           {ui->dtFTS, checked.declaration},
                           {ui->PDDate, checked.exporter},
                           {ui->dtCustom, hasDeclaration},
                           {ui->DateSertSootv, hasPermit}});
}

bool IntroductionTab::checkParties()
{
    Participant &participant = m_state.participant;
    const bool isProducer = ui->cbHu->currentIndex() == 0;
    if (!participant.isValid()) {
        const QString &wanted = kind().contract && isProducer ? producerWanted : ownerWanted;
        showMessage(this, hasInnLength(participant.inn())
                              ? "Введен некорректный ИНН УОТ (участника оборота торговли)"
                              : wanted);
        participant.askForInn();
        return false;
    }
    if (!kind().contract || hasInnLength(ui->edHu->text()))
        return true;
    refuse(this, ui->edHu, isProducer ? ownerWanted : producerWanted);
    return false;
}

bool IntroductionTab::checkExporter()
{
    return isFilled(this, ui->edPDNamber, "Необходимо заполнить номер первичного документа") &&
           isFilled(this, ui->eExportInn,
                    "Необходимо заполнить номер налогоплательщика отправителя") &&
           isFilled(this, ui->eNameInn, "Необходимо заполнить наименование экспортера");
}

bool IntroductionTab::checkDeclaration(QLineEdit *number)
{
    if (!isFilled(this, number, "Необходимо заполнить номер таможенной декларации"))
        return false;
    const DeclarationFault fault = declarationFault(number->text());
    if (fault.message.isEmpty())
        return true;
    if (fault.isForm)
        number->clear();
    refuse(this, number, fault.message);
    return false;
}

bool IntroductionTab::checkRemains()
{
    if (ui->cbSplitFile->isChecked() && toCount(ui->edSplitFile->text()).value_or(0) < 1) {
        refuse(this, ui->edSplitFile, "Количество кодов в документе должно быть целым числом");
        return false;
    }
    if (!ui->cbAddRD->isChecked())
        return true;
    const QString country = trimmedText(ui->ACcbCountry->currentText());
    if (!country.isEmpty() && (country.size() < 3 || !IsDigits(country.left(3)))) {
        showError(this, "Выберите страну производства из предложенного списка или очистите поле");
        ui->ACcbCountry->setFocus();
        return false;
    }
    return ui->edCustom->text().isEmpty() || checkDeclaration(ui->edCustom);
}

bool IntroductionTab::checkCustomsCode()
{
    return ui->cbTnvedGS->isChecked() ||
           isCustomsCode(this, ui->edTnVED, *m_group,
                         {.wrongLength = "Код ТН ВЭД должен быть десятизначным",
                          .question = "ВНИМАНИЕ!!!\r\nКод ТН ВЭД, который Вы указали, не найден в "
                                      "справочнике.\r\nВы уверены, что хотите оставить код %1 ?"});
}

bool IntroductionTab::takesPermits() const
{
    const IntroductionKind &shown = kind();
    return m_group->permitAtIntroduction &&
           (shown.customsCode ||
            (shown.permits == IntroductionKind::PermitsOnDemand && ui->cbAddRD->isChecked()));
}

bool IntroductionTab::takesCardFacts() const
{
    return (kind().customsCode && ui->cbTnvedGS->isChecked()) ||
           (takesPermits() && ui->sbSertGS->isChecked());
}

bool IntroductionTab::readProductCards()
{
    if (!confirmed(this,
                   "При заполнении ТН ВЭД или разрешительных документов из карточек будет "
                   "произведен запрос к базе ЧЗ и проверка всех кодов\r\n"
                   "Это может занять значительное время и, если Вы уверены, что все коды имеют "
                   "одинаковый ТН ВЭД и разрешительный документ\r\n"
                   "Нажмите кнопку \"Отмена\", снимите галку \"Заполнять из карточек\" и введите "
                   "ТН ВЭД и/или разрешительный документ в ручную\r\n\r\n"
                   "================  Вы уверены, что хотите заполнить ТН ВЭД и разрешительную "
                   "документацию из карточек?  ================"))
        return false;
    if (checkCodeStatus(this, m_parts.exchange))
        return !kind().customsCode || !ui->cbTnvedGS->isChecked() || haveCustomsCodes();
    showMessage(this, "Не удалось проверить статус кодов в таблице\r\n"
                      "Настройте обмен с ГИС МТ и попробуйте снова");
    return false;
}

/// Some cards have none.
bool IntroductionTab::haveCustomsCodes()
{
    CodeTable &table = m_state.codeTable;
    const int column = table.column(&CodeFacts::customsCode);
    for (int row = 0; row < table.rows(); ++row) {
        if (trimmedView(table.text(row, column)).size() == 10)
            continue;
        table.showRow(row);
        showError(this, "Не во всех карточках заполнен ТН ВЭД (первая ошибка в строке " +
                            table.text(row, CodeTable::Number) +
                            ")\r\nУдалите такие коды из таблицы или введите ТН ВЭД вручную");
        return false;
    }
    return true;
}

Introduction IntroductionTab::introduction() const
{
    const IntroductionKind &shown = kind();
    const bool isRemains = shown.permits == IntroductionKind::PermitsOnDemand;
    const bool hasPapers = !isRemains || ui->cbAddRD->isChecked();
    const bool hasPermits = hasPapers && m_group->permitAtIntroduction;
    const QString permitNumber = documentNumber(ui->edSertSootv->text());

    CommonGoodsFacts common;
    if (!ui->cbTnvedGS->isChecked())
        common.customsCode = trimmedText(ui->edTnVED->text());
    common.hasOwnPermits = hasPermits && ui->sbSertGS->isChecked();
    if (hasPermits && !permitNumber.isEmpty())
        common.permit = {ui->cbSertSootv->currentText(), permitNumber, ui->DateSertSootv->date()};

    Introduction document{
        .documentType = shown.documentType,
        .participantInn = m_state.participant.inn(),
        .date = QDateTime(ui->DateVvod->date(), now().time()),
        .partnerInn = ui->edHu->text(),
        .isOwner = ui->cbHu->currentIndex() == 1,
        .goodsName = trimmedText(ui->edNameTovar->text()),
        .exporterInn = trimmedText(ui->eExportInn->text()),
        .exporterName = trimmedText(ui->eNameInn->text()),
        .exporterCountry = CountryCodeEAEU(ui->cbTrans->currentIndex()),
        .primaryNumber = documentNumber(ui->edPDNamber->text()),
        .primaryDate = ui->PDDate->date(),
        .declarationNumber = ui->edFTS->text(),
        .declarationDate = ui->dtFTS->date(),
        .customsOffice = ui->edKodTo->text(),
        .customsDecision = ui->cbReshTamog->currentText().left(2),
        .hasPermits = hasPermits,
        .goods = introducedGoods(m_state.codeTable, common),
    };
    if (isRemains) {
        document.declarationNumber = hasPapers ? ui->edCustom->text() : QString();
        document.declarationDate = ui->dtCustom->date();
        if (hasPapers)
            document.productionCountry = trimmedText(ui->ACcbCountry->currentText()).left(3);
    }
    return document;
}
