#include "edo_out_form.h"
#include "ui_edo_out_form.h"

#include "busy.h"
#include "code_status_check.h"
#include "dates.h"
#include "dialogs.h"
#include "document_checks.h"
#include "document_codes_shown.h"
#include "edo_lite.h"
#include "goods_facts.h"
#include "marketplace_buyers.h"
#include "operator_exchange.h"
#include "party_fields.h"
#include "program_state.h"
#include "sign_form.h"
#include "text.h"
#include "upd_reader.h"
#include "upd_supplied.h"
#include "upd_writer.h"
#include "upload_file.h"

#include <QUuid>

// From the finished invoice to the buyer, or to a file.

namespace
{
constexpr QStringView edoLitePrefix = u"2LT-";
const QString UsesOtherOperator = "УОТ использует другого оператора ЭДО";
const QString Unregistered = "Организация не зарегистрирована";

/// An entrepreneur's own name, where nobody has told it in parts: "ИП Иванов Иван Иванович".
PersonName personIn(QString name)
{
    for (const QString &title : {QString("Индивидуальный предприниматель"), QString("ИП")}) {
        if (name.startsWith(title + " ", Qt::CaseInsensitive))
            name.remove(0, title.size());
    }
    return TSignForm::SplitFIO(name);
}

void completePerson(UpdParty &party)
{
    if (party.isPerson() && party.person.surname.isEmpty())
        party.person = personIn(party.name);
}
} // namespace

UpdDocument TEDO_OutForm::document() const
{
    UpdDocument document = m_document;
    document.format = ui->cbFormatSF->currentIndex() == 0 ? UpdFormat::V501 : UpdFormat::V503;
    document.function =
        ui->cbVidDoc->currentIndex() == 0 ? UpdFunction::Invoice : UpdFunction::Deed;
    document.operation = std::max(0, ui->cbOborot->currentIndex());
    document.withdrawalReason = std::max(0, ui->cbReasonVib->currentIndex());
    document.number = trimmedText(ui->edNamberSF->text());
    document.date = ui->dpDateSF->date();
    document.seller = m_seller->party().party;
    document.buyer = m_buyer->party().party;
    completePerson(document.seller);
    completePerson(document.buyer);
    document.basis = {trimmedText(ui->edNamedok->text()), trimmedText(ui->edNamberdok->text()),
                      ui->dtpDateDok->date()};
    document.buyout = m_source == Source::Buyout;
    document.lines = m_lines.lines();
    document.totals = m_lines.totals();
    return document;
}

/// To see whether anything has changed.
QByteArray TEDO_OutForm::content() const
{
    return writeUpd(document(), {}, {}).xml;
}

/// Everything that keeps the invoice from being made, and what the services can add to it.
bool TEDO_OutForm::CheckUPD()
{
    if (m_lines.rowCount() == 0) {
        showError(this, "В документе нет ни одной позиции, отгружать нечего");
        return false;
    }
    if (!isFilled(this, ui->edNamberSF, "Вы не указали номер первичного документа") || !hasEdoIds())
        return false;
    if (!isSupplied() &&
        (!hasAddress(*m_seller, "Адрес продавца заполнен не полностью. Вы уверены, что хотите "
                                "оставить его таким?") ||
         !hasAddress(*m_buyer, "Адрес покупателя заполнен не полностью. Вы уверены, что хотите "
                               "оставить его таким?")))
        return false;
    const UpdParty seller = m_seller->party().party;
    if (seller.isPerson() && seller.ogrn.size() != 15)
        ask(*m_seller, [this] { return m_seller->fill(); });
    if (!hasNamedLines())
        return false;
    writeParty(m_state.settings, m_seller->party(), PartyRole::Seller);
    writeParty(m_state.settings, m_buyer->party(), PartyRole::Buyer);
    return hasOzonIds();
}

bool TEDO_OutForm::hasEdoIds()
{
    const auto refuse = [this](QLineEdit *field, const QString &whose) {
        MessageDlgPosition("Не заполнен идентификатор ЭДО " + whose + ". Создание УПД не возможно!",
                           QMessageBox::Critical, QMessageBox::Ok | QMessageBox::Cancel, this);
        field->clear();
        field->setFocus();
        return false;
    };
    const auto idIn = [](const QLineEdit *field) { return trimmedText(field->text()); };

    if (idIn(ui->edEdo).isEmpty())
        ask(*m_seller, [this] { return m_seller->findEdoId(); });
    if (idIn(ui->edEdo).isEmpty() || idIn(ui->edEdo) == UsesOtherOperator)
        return refuse(ui->edEdo, "продавца");
    const QString buyerId = idIn(ui->edEdoB);
    if (buyerId.isEmpty() || buyerId == UsesOtherOperator || buyerId == Unregistered)
        return refuse(ui->edEdoB, "покупателя");
    return true;
}

bool TEDO_OutForm::hasAddress(PartyFields &party, const QString &question)
{
    if (party.hasWholeAddress())
        return true;
    {
        const Busy busy(this);
        party.findAddress();
    }
    if (party.hasWholeAddress() || confirmed(this, question))
        return true;
    party.widgets().address->setFocus();
    return false;
}

bool TEDO_OutForm::hasNamedLines()
{
    for (int row = 0; row < m_lines.rowCount(); ++row) {
        if (!trimmedText(m_lines.lines().at(row).name).isEmpty())
            continue;
        ui->sgEDO->setCurrentIndex(m_lines.index(row, UpdLineModel::Name));
        showMessage(this, "Не во всех строках документа указано наименование (первая  " +
                              QString::number(row + 1) + ")");
        return false;
    }
    return true;
}

bool TEDO_OutForm::hasOzonIds()
{
    if (!isOzon(trimmedText(ui->edClientINN->text())) || m_source == Source::Ozon)
        return true;
    for (int row = 0; row < m_lines.rowCount(); ++row) {
        if (!trimmedText(m_lines.lines().at(row).ozonId).isEmpty())
            continue;
        ui->sgEDO->setColumnHidden(UpdLineModel::OzonId, false);
        ui->sgEDO->setCurrentIndex(m_lines.index(row, UpdLineModel::OzonId));
        showError(this, "ОШИБКА!\r\n"
                        "Вы отгружаете УПД на OZON и для каждого товара необходимо указать ID\r\n"
                        "Заполнить эти данные можно выгрузив xml из личного кабинета OZON");
        return false;
    }
    return true;
}

bool TEDO_OutForm::isFromEdoLite() const
{
    return ui->edEdo->text().startsWith(edoLitePrefix);
}

/// Fills in the seller's id; false when he has none there.
bool TEDO_OutForm::askForEdoLiteId()
{
    QString failure;
    {
        const Busy busy(this);
        failure = m_seller->findEdoId();
    }
    if (isFromEdoLite()) {
        m_seller->setEdoIdValid(true);
        return true;
    }
    if (!failure.isEmpty())
        showMessage(this, failure);
    showMessage(this, "Не удалось получить идентификатор ЭДО лайт\r\nЗаполните его самостоятельно");
    ui->edEdo->setFocus();
    m_seller->setEdoIdValid(false);
    return false;
}

/// Before a document is saved for another operator; false when it is not to be saved.
bool TEDO_OutForm::offerEdoLiteId()
{
    const QString seller = trimmedText(ui->edSellerINN->text());
    if (isFromEdoLite() || m_state.settings.ReadString(seller, "SFWarning", "YES") != "YES")
        return true;
    const auto answer = Dialogs::instance().message(
        this,
        {.icon = QMessageBox::Question,
         .title = "Не верный идентификатор ЭДО Лайт",
         .text = "ВНИМАНИЕ!\r\nОтгрузка возможна только по ЭДО лайт а Вы указали идентификатор "
                 "другого оператора\r\nЗаполнить идентификатор продавца данными ЭДО лайт?",
         .buttons = QMessageBox::Yes | QMessageBox::No | QMessageBox::Ignore,
         .captions = {{QMessageBox::Yes, "ДА"},
                      {QMessageBox::No, "НЕТ"},
                      {QMessageBox::Ignore, "БОЛЬШЕ НЕ НАПОМИНАТЬ"}}});
    if (answer == QMessageBox::Yes)
        return askForEdoLiteId();
    if (answer == QMessageBox::Cancel) // the box was closed
        return false;
    m_seller->setEdoIdValid(answer == QMessageBox::Ignore);
    if (answer == QMessageBox::Ignore && !seller.isEmpty())
        m_state.settings.WriteString(seller, "SFWarning", "NO");
    return true;
}

TEDO_OutForm::Checked TEDO_OutForm::offerOzonCheck()
{
    if (m_source != Source::Ozon || m_lines.codeCount() == 0)
        return Checked::GoesOn;
    const auto answer = MessageDlgPosition(
        "ВНИМАНИЕ!\r\nВы подписываете готовый УПД от OZON, в котором могут быть ошибки \r\n\r\n"
        "Проверить документ на наличие выбывших кодов и их дубликатов?",
        QMessageBox::Question, QMessageBox::Ok | QMessageBox::Cancel, this);
    return answer == QMessageBox::Ok ? checkOzonCodes() : Checked::GoesOn;
}

TEDO_OutForm::Checked TEDO_OutForm::checkOzonCodes()
{
    if (!moveCodesToTable(this, m_state, m_lines.lines()))
        return Checked::Ends;
    // Without its number: the company's next own document would go on counting from it.
    emit shipmentWanted({.buyerInn = ui->edClientINN->text(),
                         .buyerName = ui->edClient->text(),
                         .date = ui->dpDateSF->date()});
    if (!checkCodeStatus(this, m_parts.exchange)) {
        // A code without an answer may be a good one.
        return confirmed(this, "Проверка кодов не завершена, из документа ничего не удалено\r\n"
                               "Продолжить без проверки?")
                   ? Checked::GoesOn
                   : Checked::Ends;
    }

    int withdrawn = 0;
    int wrongStatus = 0;
    int foreign = 0;
    QSet<QString> unfit;
    for (int row = 0; row < m_state.codeTable.rows(); ++row) {
        const CodeFacts code = factsOf(m_state.codeTable, row);
        const bool isForeign = code.ownerInn != m_state.participant.inn();
        withdrawn += code.status == "ВЫБЫЛ";
        wrongStatus += code.status != "ВЫБЫЛ" && code.status != "В ОБОРОТЕ";
        foreign += isForeign;
        if (isForeign || code.status != "В ОБОРОТЕ")
            unfit << code.identifier;
    }
    QString found;
    for (const auto &[text, count] :
         {std::pair(QString("Коды выбыли из оборота"), withdrawn),
          std::pair(QString("Коды в недопустимом статусе"), wrongStatus),
          std::pair(QString("Вы не являетесь владельцем кодов"), foreign)}) {
        if (count > 0)
            found += text + " (" + QString::number(count) + " шт.)\r\n";
    }
    if (found.isEmpty())
        return Checked::GoesOn;
    if (MessageDlgPosition("ВНИМАНИЕ!\r\nОбнаружены КИЗ, которые не могут находиться в УПД:\r\n" +
                               found + "\r\n\r\nУдалить такие коды из документа?",
                           QMessageBox::Question, QMessageBox::Ok | QMessageBox::Cancel,
                           this) != QMessageBox::Ok) {
        QDialog::reject(); // the user finds the codes in the table
        return Checked::Ends;
    }
    const QByteArray cleaned = withoutCodes(m_file, unfit);
    const std::optional<UpdDocument> document = readUpd(cleaned);
    if (!document) {
        showError(this, "Не удалось удалить коды из документа");
        return Checked::Ends;
    }
    m_file = cleaned;
    m_lines.setLines(document->lines);
    return Checked::GoesOn;
}

std::optional<bool> TEDO_OutForm::askSigner(UpdSigner &signer, const QString &title,
                                            const QString &draft, const QString &draftHint)
{
    const UpdDocument unsignedDocument = document();
    TSignForm form(m_state,
                   {.title = title,
                    .field = signerFieldOf(unsignedDocument),
                    .ogrn = unsignedDocument.seller.ogrn,
                    .draft = draft,
                    .draftHint = draftHint},
                   this);
    const int result = form.exec();
    if (result != TSignForm::Sign && result != TSignForm::Draft)
        return {};
    signer = form.signer();
    KnownParty seller = m_seller->party();
    if (seller.party.ogrn != form.ogrn()) {
        seller.party.ogrn = form.ogrn();
        m_seller->show(seller);
        writeParty(m_state.settings, seller, PartyRole::Seller); // not to be asked again
    }
    return result == TSignForm::Sign;
}

/// The user knows when there is none.
std::optional<UpdFile> TEDO_OutForm::makeFile(const UpdSigner &signer)
{
    UpdDocument document = this->document();
    document.signer = signer;
    const QString guid = QUuid::createUuid().toString(QUuid::WithoutBraces);
    SuppliedUpd made;
    {
        const Busy busy(this);
        if (m_source == Source::Wildberries)
            made = wildberriesUpd(m_file, document, guid);
        else if (m_source == Source::Ozon)
            made = ozonUpd(m_file, document, guid);
        else
            made.file = writeUpd(document, guid, now());
    }
    if (!made.file.xml.isEmpty())
        return made.file;
    showError(this, made.fault);
    return {};
}

/// The next invoice of this seller begins with them.
void TEDO_OutForm::keepKinds()
{
    const QString seller = trimmedText(ui->edSellerINN->text());
    if (seller.isEmpty())
        return;
    m_state.settings.WriteInteger(seller, "SFVid", ui->cbVidDoc->currentIndex());
    m_state.settings.WriteInteger(seller, "SFOborot", ui->cbOborot->currentIndex());
}

void TEDO_OutForm::sbSignOUTClick()
{
    ui->sbSignOUT->setFocus(); // a cell that is being typed in is done
    if (isStored()) {
        if (content() == m_unchanged ||
            confirmed(this, "Черновик уже хранится в ЭДО лайт и уйдет покупателю таким, каким был "
                            "сохранен. Ваши последние изменения в него не попадут\r\n"
                            "Отправить черновик без изменений?"))
            signStored();
        return;
    }
    if (!CheckUPD())
        return;
    if (!isFromEdoLite()) {
        if (!confirmed(this, "Прямая отгрузка возможна только по ЭДО лайт а Вы указали "
                             "идентификатор другого ЭДО\r\nЗаполнить идентификатор продавца "
                             "данными из ЭДО лайт?")) {
            ui->edEdo->setFocus();
            m_seller->setEdoIdValid(false);
            return;
        }
        if (!askForEdoLiteId())
            return;
    }
    if (m_isSorted)
        m_lines.renumber();
    if (offerOzonCheck() == Checked::Ends)
        return;
    UpdSigner signer;
    const std::optional<bool> sendsAtOnce =
        askSigner(signer, "Подписание исходящего документа", "Сохранить черновик",
                  "Сохранить черновик в ЭДО Лайт без подписания");
    if (!sendsAtOnce)
        return;
    const std::optional<UpdFile> file = makeFile(signer);
    if (!file)
        return;
    UploadedUpd uploaded;
    {
        const Busy busy(this);
        uploaded = UploadUPD(m_parts.exchange, file->xml, file->name);
    }
    if (uploaded.id.isEmpty()) {
        showError(this, uploaded.message);
        return;
    }
    m_id = uploaded.id;
    m_unchanged = content();
    emit numberUsed(isSupplied() ? QString() : trimmedText(ui->edNamberSF->text()));
    keepKinds();
    showAccess();
    if (*sendsAtOnce)
        signStored();
    else
        showMessage(this, "Черновик УПД успешно сохранен в ЭДО лайт");
}

/// Signs what the service holds, and so sends it.
void TEDO_OutForm::signStored()
{
    QString failure = "Не удалось получить документ для подписания";
    {
        const Busy busy(this);
        const QByteArray stored = GetContentUPD(m_parts.exchange, m_id, EdoDirection::Outgoing);
        if (!stored.isEmpty())
            failure = SendSignUPD(m_parts.exchange, m_id, stored);
    }
    if (!failure.isEmpty()) {
        showError(this, failure);
        return;
    }
    m_status = "Подписан";
    showAccess();
    rememberPrices(m_lines.lines(), m_parts.exchange, trimmedText(ui->edClientINN->text()));
    showMessage(this, "Документ отгрузки успешно подписан и отправлен по ЭДО");
}

void TEDO_OutForm::sbSaveDocClick()
{
    ui->sbSaveDoc->setFocus(); // a cell that is being typed in is done
    if (isStored() || !CheckUPD())
        return;
    if (m_isSorted)
        m_lines.renumber();
    if (!offerEdoLiteId() || offerOzonCheck() == Checked::Ends)
        return;
    UpdSigner signer;
    if (!askSigner(signer, "Сохранение УПД в xml", "Сохранить УПД в xml для загрузки в ЭДО",
                   "Сохранить УПД в формате xml для загрузки в кабинете оператора ЭДО"))
        return;
    const std::optional<UpdFile> file = makeFile(signer);
    if (!file)
        return;
    if (!isSupplied())
        keepKinds();
    if (!saveUploadFile(this,
                        {.title = "Сохранение УПД в xml",
                         .filter = "XML-данные (*.xml)",
                         .fileName = file->name.chopped(4),
                         .success = "Черновик УПД успешно записан в файл "},
                        file->xml + "\r\n"))
        return;
    m_unchanged = content();
    if (m_source == Source::Codes)
        emit numberUsed(trimmedText(ui->edNamberSF->text()));
}
