#include "sscc_panel.h"
#include "ui_sscc_panel.h"

#include "activity.h"
#include "check_digits.h"
#include "code_questions.h"
#include "code_status_check.h"
#include "code_statuses.h"
#include "dialogs.h"
#include "fields.h"
#include "operator_exchange.h"
#include "package_division.h"
#include "package_files.h"
#include "program_state.h"
#include "text.h"
#include "typed_number.h"
#include "unsaved_codes.h"

#include <algorithm>

namespace
{
constexpr int mostAtOnce = 99'999;

/// The operator knows nothing of the code, so that it can still go onto a package.
bool isUnused(const CodeFacts &code)
{
    const QString unknown = "КМ/КИ не найден";
    return (code.status == CodeStatus::NotFound && trimmedText(code.productName) == unknown) ||
           (code.status == CodeStatus::Error && trimmedText(code.extendedStatus) == unknown);
}
} // namespace

SsccPanel::SsccPanel(const DocumentParts &parts, QWidget *parent)
    : QWidget(parent)
    , ui(std::make_unique<Ui::SsccPanel>())
    , m_parts(parts)
    , m_state(parts.state)
{
    ui->setupUi(this);
    keepDigits(ui->edGCP, 9);
    keepCount(ui->edNmSSCC, 7);
    keepCount(ui->edKolSSCC, 5);
    keepCount(ui->edDivSScc, 6);
    for (QLineEdit *field : {ui->edGCP, ui->edNmSSCC})
        connect(field, &QLineEdit::textChanged, this,
                [field](const QString &text) { showValid(field, IsDigits(text)); });

    // Each prefix and extension has numbers of its own. What was typed stays.
    const auto followNumbering = [this] {
        if (toCount(ui->edNmSSCC->text()) == m_offered)
            offerNumber(
                nextSsccNumber(m_state.settings, ui->edGCP->text(), ui->cbRSScc->currentIndex()));
    };
    connect(ui->edGCP, &QLineEdit::textEdited, this, followNumbering);
    connect(ui->cbRSScc, &QComboBox::activated, this, followNumbering);

    connect(ui->btnSaveSSCC, &QPushButton::clicked, this, &SsccPanel::btnSaveSSCCClick);
    connect(ui->sbGenerate, &QPushButton::clicked, this, &SsccPanel::sbGenerateClick);
    connect(ui->sbCheckSSCC, &QPushButton::clicked, this, &SsccPanel::sbCheckSSCCClick);
    connect(ui->sbPrintAllSSCC, &QPushButton::clicked, this, &SsccPanel::sbPrintAllSSCCClick);
    connect(ui->bDivSScc, &QPushButton::clicked, this, &SsccPanel::bDivSSccClick);
    connect(ui->sbSaveSsccExcel, &QToolButton::clicked, this, &SsccPanel::sbSaveSsccExcelClick);
    connect(&m_state.participant, &Participant::anotherCompany, this, &SsccPanel::companyChanged);
    showAvailability({});
}

SsccPanel::~SsccPanel() = default;

void SsccPanel::showAvailability(const Availability &available)
{
    const bool hasPackages = available.hasCodes && available.source == TableSource::Agregat;
    ui->sbCheckSSCC->setEnabled(available.hasCodes && available.tokenValid);
    ui->sbPrintAllSSCC->setEnabled(hasPackages ||
                                   (available.hasCodes && available.source == TableSource::CZ));
    ui->bDivSScc->setEnabled(available.hasCodes);
    ui->sbSaveSsccExcel->setEnabled(available.hasCodes);
    if (!hasPackages)
        showPrintCaption(false);
}

void SsccPanel::showPrintCaption(bool asTask)
{
    m_printsTask = asTask;
    ui->sbPrintAllSSCC->setText(asTask ? QString("Подготовить для печати")
                                       : "Распечатать все SSCC");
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
    const QString &inn = m_state.participant.company();
    if (!inn.isEmpty())
        showNumbering(readSsccNumbering(m_state.settings, inn));
}

void SsccPanel::showNumbering(const SsccNumbering &numbering)
{
    ui->edGCP->setText(numbering.GCP);
    ui->cbRSScc->setCurrentIndex(numbering.extension);
    offerNumber(numbering.next);
}

void SsccPanel::offerNumber(int next)
{
    m_offered = next;
    ui->edNmSSCC->setText(QString::number(next));
}

/// Another company must not go on with the numbers of the one before, which finds what it has typed
/// when it comes back. What was typed before there was any company is meant for the first one.
void SsccPanel::companyChanged(const QString &before)
{
    const QString &inn = m_state.participant.company();
    if (before.isEmpty() && readSsccNumbering(m_state.settings, inn).GCP.isEmpty())
        return;
    const SsccNumbering typed = typedNumbering();
    const SsccNumbering stored = readSsccNumbering(m_state.settings, before);
    const bool isStored =
        typed.GCP == stored.GCP && typed.extension == stored.extension && typed.next == m_offered;
    if (!isStored && !typed.GCP.isEmpty())
        m_aside.insert(before, typed);
    loadNumbering();
    if (!m_aside.contains(inn))
        return;
    const SsccNumbering own = m_aside.take(inn);
    showNumbering(own);
    m_offered = nextSsccNumber(m_state.settings, own.GCP, own.extension);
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

SsccNumbering SsccPanel::typedNumbering() const
{
    return {ui->edGCP->text(), ui->cbRSScc->currentIndex(),
            toCount(ui->edNmSSCC->text()).value_or(0)};
}

/// Called before codes are shown: numbers may get lost, but none may be given out twice unasked.
std::optional<int> SsccPanel::takeNumbers(const SsccNumbering &wanted, int count)
{
    const int free = nextSsccNumber(m_state.settings, wanted.GCP, wanted.extension);
    // What was only offered may have been used by another copy of the program since.
    const bool isTyped = wanted.next != m_offered;
    UsedNumbers used = UsedNumbers::Skip;
    if (isTyped && wanted.next < free) {
        if (!confirmed(this, QString("Номера SSCC до %1 с этим префиксом и расширением уже выданы"
                                     "\r\nПовторный код упаковки ГИС МТ не примет"
                                     "\r\nВсё равно начать с номера %2?")
                                 .arg(free - 1)
                                 .arg(wanted.next)))
            return {};
        used = UsedNumbers::TakeAgain;
    }
    const std::optional<int> first =
        takeSsccNumbers(m_state.settings, m_state.participant.inn(), wanted, count, used);
    if (!first)
        return {};
    if (*first > lastSsccNumber - count + 1) {
        showMessage(this, "Номер SSCC не может быть больше " + QString::number(lastSsccNumber) +
                              "\r\nВыберите другое расширение и начните нумерацию с 1");
        ui->edNmSSCC->setFocus();
        return {};
    }
    offerNumber(nextSsccNumber(m_state.settings, wanted.GCP, wanted.extension));
    return first;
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
    const std::optional<int> number = takeNumbers(numbering, 1);
    return number ? std::optional(ssccCode(numbering.GCP, numbering.extension, *number))
                  : std::nullopt;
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
    const SsccNumbering typed = typedNumbering();
    const int free = nextSsccNumber(m_state.settings, typed.GCP, typed.extension);
    if (typed.next != m_offered && typed.next < free &&
        !confirmed(this, QString("Номера SSCC до %1 с этим префиксом и расширением уже выданы"
                                 "\r\nНумерация продолжится с номера %2")
                             .arg(free - 1)
                             .arg(free)))
        return;
    if (writeSsccNumbering(m_state.settings, inn, typed))
        ui->pSSccCreate->hide();
}

/// Whether codes for packages can be made from what was typed; the user is told otherwise.
bool SsccPanel::checkNumbering()
{
    if (typedNumbering().next > 0)
        return checkGCP();
    showMessage(this, "Введите номер, с которого пойдет нумерация SSCC");
    ui->edNmSSCC->setText("1");
    ui->edNmSSCC->setFocus();
    return false;
}

void SsccPanel::sbGenerateClick()
{
    if (!checkNumbering())
        return;
    const int count = toCount(ui->edKolSSCC->text()).value_or(0);
    if (count <= 0 || count > mostAtOnce) {
        showMessage(this, "Введите количество кодов, которые нужно сгенерировать");
        ui->edKolSSCC->setText("1");
        return;
    }
    if (!mayLoseCodes(this, m_state))
        return;
    const SsccNumbering numbering = typedNumbering();
    const std::optional<int> first = takeNumbers(numbering, count);
    if (!first)
        return;

    std::vector<GridModel::Row> rows;
    rows.reserve(count);
    for (int number = *first; number < *first + count; ++number)
        rows.push_back({"", ssccCode(numbering.GCP, numbering.extension, number)});
    const QString lastCode = rows.back().at(CodeTable::Identifier);
    m_state.codeTable.load(std::move(rows), codeLayout(TableContent::PackageCodes),
                           TableSource::CZ);
    emit generated(lastCode);
    showPrintCaption(false);
    saveCodes();
}

void SsccPanel::saveCodes()
{
    const QStringList codes = wholeCodesFrom(m_state.codeTable, 0);
    const QString fileName = newCodeFile(this, m_state.folder, "SSCC", codes.size());
    if (fileName.isEmpty())
        return;
    if (writeCodes(fileName, codes))
        showMessage(this, "Сгенерированные SSCC-коды успешно сохранены в файл:\r\n" + fileName);
    else
        showMessage(this, "Сгенерированные SSCC-коды не удалось сохранить\r\n"
                          "Сохраните их самостоятельно");
}

void SsccPanel::sbCheckSSCCClick()
{
    const Activity::Mark mark;
    const bool isComplete = checkCodeStatus(this, m_parts.exchange);
    const CodeTable &table = m_state.codeTable;
    const CodeLayout layout = table.layout();
    int used = 0;
    for (int row = 0; row < table.rows(); ++row)
        used += !isUnused(factsOf(layout, table.row(row)));
    // The operator may refuse a question about codes that he doesn't know, and name them.
    if (!isComplete && used > 0)
        return;
    showMessage(this, used == 0 ? QString("Все коды доступны для создания упаковок")
                                : "В таблице присутствую коды, которые уже использованы\r\nВсего " +
                                      QString::number(used) +
                                      " шт. Удалите эти коды из таблицы и добавьте новые");
}

void SsccPanel::sbPrintAllSSCCClick()
{
    if (m_printsTask) {
        emit labelTaskWanted();
        showPrintCaption(false);
        hide();
        return;
    }
    const QStringList codes = ssccLabels(m_state.codeTable);
    if (codes.isEmpty())
        showMessage(this, "В таблице нет ни одного кода SSCC транспортной упаковки\r\n"
                          "Распечатывать нечего!");
    else
        emit labelsWanted(codes);
}

void SsccPanel::bDivSSccClick()
{
    if (!checkNumbering())
        return;
    const int perPackage = toCount(ui->edDivSScc->text()).value_or(0);
    if (perPackage <= 0) {
        showMessage(this, "Введите количество, которое будет в каждой упаковке");
        ui->edDivSScc->setFocus();
        return;
    }
    if (!hasNoRepeats(this, m_state.codeTable) || !mayLosePackages(this, m_state))
        return;
    const int count = (m_state.codeTable.rows() + perPackage - 1) / perPackage;
    const SsccNumbering numbering = typedNumbering();
    const std::optional<int> first = takeNumbers(numbering, count);
    if (!first)
        return;
    std::vector<MarkingCode> packages;
    for (int number = *first; number < *first + count; ++number)
        packages.push_back({ssccCode(numbering.GCP, numbering.extension, number), QString()});
    putIntoPackages(m_state.codeTable, packages, perPackage, "Упаковки SSCC");
    showPrintCaption(false);
    emit divided();
}

void SsccPanel::sbSaveSsccExcelClick()
{
    if (savePackages(this, m_state))
        showPrintCaption(m_state.codeTable.SourceKind() == TableSource::Agregat);
}
