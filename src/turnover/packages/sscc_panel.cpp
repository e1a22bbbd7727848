#include "sscc_panel.h"
#include "ui_sscc_panel.h"

#include "check_digits.h"
#include "code_export.h"
#include "dates.h"
#include "dialogs.h"
#include "fields.h"
#include "folders.h"
#include "program_state.h"
#include "sscc.h"
#include "text.h"
#include "unsaved_codes.h"

#include <QFileInfo>

SsccPanel::SsccPanel(ProgramState &state, QWidget *parent)
    : QWidget(parent)
    , ui(std::make_unique<Ui::SsccPanel>())
    , m_state(state)
{
    ui->setupUi(this);
    keepDigits(ui->edGCP, 9);
    keepDigits(ui->edNmSSCC, 7);
    keepDigits(ui->edKolSSCC, 5);
    keepDigits(ui->edDivSScc, 6);
    for (QLineEdit *field : {ui->edGCP, ui->edNmSSCC})
        connect(field, &QLineEdit::textChanged, this,
                [field](const QString &text) { showValid(field, IsDigits(text)); });

    connect(ui->btnSaveSSCC, &QPushButton::clicked, this, &SsccPanel::btnSaveSSCCClick);
    connect(ui->sbGenerate, &QPushButton::clicked, this, &SsccPanel::sbGenerateClick);
    connect(&state.participant, &Participant::changed, this, &SsccPanel::participantChanged);
    showAvailability({});
}

SsccPanel::~SsccPanel() = default;

void SsccPanel::showAvailability(const Availability &available)
{
    ui->sbCheckSSCC->setEnabled(available.hasCodes && available.tokenValid);
    for (QWidget *button : QWidgetList{ui->sbPrintAllSSCC, ui->bDivSScc, ui->sbSaveSsccExcel})
        button->setEnabled(available.hasCodes);
    disableUnbuilt();
}

void SsccPanel::disableUnbuilt()
{
    for (QWidget *button :
         QWidgetList{ui->sbCheckSSCC, ui->sbPrintAllSSCC, ui->bDivSScc, ui->sbSaveSsccExcel})
        button->setEnabled(false);
}

void SsccPanel::open()
{
    loadNumbering();
    ui->pSSccCreate->show();
    show();
}

bool SsccPanel::showsParameters() const
{
    return !isHidden() && !ui->pSSccCreate->isHidden();
}

void SsccPanel::loadNumbering()
{
    m_inn = m_state.participant.inn();
    if (m_inn.isEmpty())
        return;
    const SsccNumbering numbering = readSsccNumbering(m_state.settings, m_inn);
    ui->edGCP->setText(numbering.GCP);
    ui->cbRSScc->setCurrentIndex(numbering.extension);
    ui->edNmSSCC->setText(QString::number(numbering.next));
}

/// Another company must not go on with the numbers of the one before. What was typed before there
/// was any INN stays: it is meant for the one that comes.
void SsccPanel::participantChanged()
{
    const bool typedForNobody = m_inn.isEmpty();
    const bool isKnown =
        !readSsccNumbering(m_state.settings, m_state.participant.inn()).GCP.isEmpty();
    if (m_state.participant.isValid() && (isKnown || !typedForNobody))
        loadNumbering();
}

bool SsccPanel::checkGCP()
{
    const QString GCP = ui->edGCP->text();
    if (isGCP(GCP))
        return true;
    showMessage(this, GCP.size() < 9 ? QString("Номер GCP должен состоять из 9 цифр")
                                     : "Номер GCP должен состоять только из цифр");
    showValid(ui->edGCP, false);
    ui->edGCP->setFocus();
    return false;
}

/// Called before codes are shown: numbers may get lost, but none may be given out twice.
bool SsccPanel::reserveNumbers(int first, int count)
{
    if (first > lastSsccNumber - count + 1) {
        showMessage(this, "Номер SSCC не может быть больше " + QString::number(lastSsccNumber) +
                              "\r\nВыберите другое расширение и начните нумерацию с 1");
        ui->edNmSSCC->setFocus();
        return false;
    }
    const QString &inn = m_state.participant.inn();
    if (!inn.isEmpty() && !writeNextSscc(m_state.settings, inn, first + count))
        return false;
    ui->edNmSSCC->setText(QString::number(first + count));
    return true;
}

std::optional<QString> SsccPanel::nextCode()
{
    const QString &inn = m_state.participant.inn();
    const SsccNumbering numbering =
        inn.isEmpty() ? SsccNumbering() : readSsccNumbering(m_state.settings, inn);
    if (!isGCP(numbering.GCP)) {
        open();
        ui->edGCP->setFocus();
        return {};
    }
    loadNumbering();
    if (!reserveNumbers(numbering.next, 1))
        return {};
    return ssccCode(numbering.GCP, numbering.extension, numbering.next);
}

void SsccPanel::btnSaveSSCCClick()
{
    const QString &inn = m_state.participant.inn();
    if (inn.isEmpty()) {
        showMessage(this, "Для сохранения GCP предприятия необходимо указать ИНН организации");
        m_state.participant.askForInn();
        return;
    }
    if (!checkGCP())
        return;
    const int next = std::max(toInteger(ui->edNmSSCC->text()).value_or(1), 1);
    if (writeSsccNumbering(m_state.settings, inn,
                           {ui->edGCP->text(), ui->cbRSScc->currentIndex(), next})) {
        m_inn = inn;
        ui->pSSccCreate->hide();
    }
}

void SsccPanel::sbGenerateClick()
{
    const int first = toInteger(ui->edNmSSCC->text()).value_or(0);
    if (first <= 0) {
        showMessage(this, "Введите номер, с которого пойдет нумерация SSCC");
        ui->edNmSSCC->setText("1");
        return;
    }
    if (!checkGCP())
        return;
    const int count = toInteger(ui->edKolSSCC->text()).value_or(0);
    if (count <= 0) {
        showMessage(this, "Введите количество кодов, которые нужно сгенерировать");
        ui->edKolSSCC->setText("1");
        return;
    }
    if (!mayLoseCodes(this, m_state) || !reserveNumbers(first, count))
        return;

    std::vector<GridModel::Row> rows;
    rows.reserve(count);
    for (int number = first; number < first + count; ++number)
        rows.push_back({"", ssccCode(ui->edGCP->text(), ui->cbRSScc->currentIndex(), number)});
    const QString lastCode = rows.back().at(1);
    m_state.codeTable.load(std::move(rows), codeLayout(TableContent::PackageCodes), TableSource::CZ);
    emit generated(lastCode);
    saveCodes(count);
}

void SsccPanel::saveCodes(int count)
{
    const QString folder = Folders::subfolder("SSCC");
    if (!QFileInfo(folder).isDir()) {
        showMessage(this, "У Вас не достаточно прав для сохранения кодов в папке с программой\r\n"
                          "Сохраните их самостоятельно в другом месте");
        return;
    }
    const QString fileName =
        folder + "/SSCC_" + QString::number(count) + "шт_" + timestampName(now()) + ".txt";
    if (exportCodes(m_state.codeTable, fileName, CodeExportFormat::Txt, false).ok)
        showMessage(this, "Сгенерированные SSCC-коды успешно сохранены в файл:\r\n" + fileName);
    else
        showMessage(this, "Сгенерированные SSCC-коды не удалось сохранить\r\n"
                          "Сохраните их самостоятельно");
}
