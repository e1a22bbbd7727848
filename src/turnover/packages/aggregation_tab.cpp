#include "aggregation_tab.h"
#include "ui_aggregation_tab.h"

#include "activity.h"
#include "busy.h"
#include "code_questions.h"
#include "dialogs.h"
#include "document_checks.h"
#include "document_sending.h"
#include "document_submission.h"
#include "fields.h"
#include "marking_code.h"
#include "mass_packages_panel.h"
#include "own_packages.h"
#include "package_contents.h"
#include "program_state.h"
#include "reported_packages.h"
#include "sending_notes.h"
#include "service_pause.h"
#include "short_list.h"
#include "shown_contents.h"
#include "sscc.h"
#include "sscc_panel.h"
#include "text.h"
#include "unsaved_codes.h"
#include "upload_file.h"

#include <QLineEdit>

namespace
{
enum PackingKind { Packing, Repacking, Unpacking };
constexpr int longestPackageCode = 74;
constexpr int tooManyRequests = 429;
const QString NotNoted = "Документ не отправлен: не удалось записать это в папку программы. "
                         "Освободите место на диске, прежде чем продолжать";

/// The 18 digits of an SSCC with or without "00" in front; nothing for other codes.
QString sscc18(const QString &packageCode)
{
    return packageCode.size() == 18   ? packageCode
           : packageCode.size() == 20 ? packageCode.mid(2)
                                      : QString();
}

QStringList codesOf(const QList<Package> &packages)
{
    QStringList codes;
    for (const Package &package : packages)
        codes << withoutSsccPrefix(package.code);
    return codes;
}

/// An answer that was lost leaves the note open. So does a full disk: the operator is asked then.
void noteOutcome(SendingNotes &notes, const QList<Package> &packages,
                 const DocumentOutcome &outcome)
{
    if (outcome.isCreated())
        notes.noteDocument(outcome.id, codesOf(packages));
    else if (!outcome.mayExist)
        notes.noteRefusal(codesOf(packages));
}
} // namespace

AggregationTab::AggregationTab(const DocumentParts &parts, std::function<bool()> prepareLabels,
                               QWidget *parent)
    : DocumentTab(parts, parent)
    , ui(std::make_unique<Ui::AggregationTab>())
    , m_sscc(new SsccPanel(parts))
    , m_mass(new MassPackagesPanel(m_state))
    , m_contents(new ShownContents(m_parts.exchange, this))
    , m_prepareLabels(std::move(prepareLabels))
{
    ui->setupUi(this);
    ui->lPanels->addWidget(m_sscc);
    ui->lPanels->addWidget(m_mass);
    m_sscc->hide();
    // The panels came last, but Tab reaches them before the buttons at the bottom.
    for (QWidget *button : {ui->sbStartPrint, ui->cbtnAgregatXML, ui->btnAgregat})
        setTabOrder(previousInFocusChain(), button);
    ui->cbATK->lineEdit()->setMaxLength(longestPackageCode);

    connect(ui->cbAgregat, &QComboBox::currentIndexChanged, this, &AggregationTab::cbAgregatChange);
    connect(ui->cbTypeUpak, &QComboBox::currentIndexChanged, this,
            &AggregationTab::cbTypeUpakChange);
    connect(ui->cbKillAll, &QCheckBox::toggled, this, &AggregationTab::showFields);
    connect(ui->cbClearSSCC, &QToolButton::clicked, this, &AggregationTab::cbClearSSCCClick);
    connect(ui->btnSSCCRnd, &QPushButton::clicked, this, &AggregationTab::btnSSCCRndClick);
    connect(ui->sbParamKIGU, &QToolButton::clicked, this, &AggregationTab::sbParamKIGUClick);
    connect(ui->sbStartPrint, &QPushButton::clicked, this, &AggregationTab::sbStartPrintClick);
    connect(ui->btnAgregat, &QPushButton::clicked, this, &AggregationTab::btnAgregatClick);
    connect(ui->cbtnAgregatXML, &QPushButton::clicked, this, &AggregationTab::cbtnAgregatXMLClick);
    connect(ui->btnSSCCGet, &QAbstractButton::clicked, this, &AggregationTab::btnSSCCGetClick);
    connect(ui->cbATK, &AutoCompleteBox::chosen, this, &AggregationTab::cbATKChange);
    connect(ui->cbATK->lineEdit(), &QLineEdit::textEdited, this, &AggregationTab::cbATKChange);
    connect(ui->cbTipOperaz, &QComboBox::activated, this, &AggregationTab::cbATKChange);
    connect(ui->cbATK, &QComboBox::editTextChanged, this,
            [this] { showValid(ui->cbATK->lineEdit(), true); });
    connect(ui->sbManyAgr, &QToolButton::clicked, this, &AggregationTab::sbManyAgrClick);
    connect(ui->sbTsdAgr, &QToolButton::clicked, this, &AggregationTab::sbTsdAgrClick);
    connect(m_sscc, &SsccPanel::generated, ui->edSSCC, &QLineEdit::setText);
    connect(m_sscc, &SsccPanel::divided, this, &AggregationTab::packagesFormed);
    connect(m_sscc, &SsccPanel::labelsWanted, this, &AggregationTab::ssccLabelsWanted);
    connect(m_sscc, &SsccPanel::labelTaskWanted, this, &AggregationTab::sbStartPrintClick);
    connect(ui->sbPrintSSCC, &QToolButton::clicked, this, &AggregationTab::sbPrintSSCCClick);
    connect(m_mass, &MassPackagesPanel::loaded, ui->pParamPrint, &QWidget::hide);
    connect(m_mass, &MassPackagesPanel::divided, this, &AggregationTab::packagesFormed);
    connect(m_mass, &MassPackagesPanel::saved, ui->pParamPrint, &QWidget::show);
    showFields();

    using enum FieldOwner;
    m_fields.take(
        {{ui->cbAgregat, Choice},
         {ui->cbTypeUpak, Choice},
         {ui->cbTipOperaz, Choice},
         {ui->cbKillAll, Choice},
         {.widget = ui->edSSCC, .owner = Box, .isTold = [this] { return !hasPackageTable(); }},
         {.widget = ui->edSSCC, .owner = Table, .isTold = [this] { return hasPackageTable(); }},
         {ui->cbATK, Company},
         {m_sscc, Panel},
         {m_mass, Panel}});
}

AggregationTab::~AggregationTab() = default;

void AggregationTab::showAvailability(const Availability &available)
{
    m_available = available;
    m_sscc->showAvailability(available);
    m_mass->showAvailability(available);
    m_fields.takeTurns();
    showFields();
}

bool AggregationTab::hasPackageTable() const
{
    return !m_state.codeTable.isEmpty() && m_state.codeTable.SourceKind() == TableSource::Agregat;
}

void AggregationTab::showFields()
{
    const int kind = ui->cbAgregat->currentIndex();
    const bool aggregation = kind == Packing;
    const bool sscc = ui->cbTypeUpak->currentIndex() == SsccPackage;
    const bool table = hasPackageTable();

    QFormLayout *rows = ui->lPackage;
    rows->setRowVisible(ui->pTipUpak, aggregation);
    rows->setRowVisible(ui->pSSCC, aggregation && (sscc || !table));
    rows->setRowVisible(ui->pKITU, !aggregation);
    rows->setRowVisible(ui->pTipAgregat, kind == Repacking);
    rows->setRowVisible(ui->pKillAll, kind == Unpacking || (aggregation && table));

    ui->lbSsCc->setText(sscc ? QString("SSCC-&код: ") : "&Код упаковки: ");
    ui->btnSSCCRnd->setVisible(sscc && !table);
    ui->cbClearSSCC->setVisible(sscc);
    ui->sbPrintSSCC->setVisible(sscc);
    ui->sbTsdAgr->setVisible(sscc);
    ui->sbStartPrint->setVisible(aggregation);
    ui->cbKillAll->setText(aggregation ? QString("Единый документ на все агрегации")
                                       : "Расформировать все упаковки из таблицы");
    static const QStringList fileCaptions{"Со&здать файл для агрегации",
                                          "Со&здать файл для трансформации",
                                          "Со&здать файл расформирования"};
    ui->cbtnAgregatXML->setText(fileCaptions.value(kind));
    ui->btnAgregat->setVisible(m_available.hasCodes && m_available.tokenValid);

    const bool onePackage = kind != Unpacking || !ui->cbKillAll->isChecked();
    ui->cbATK->setEnabled(onePackage);
    ui->btnSSCCGet->setEnabled(onePackage && m_available.tokenValid);
    ui->sbManyAgr->setEnabled(aggregation);
    ui->sbTsdAgr->setEnabled(aggregation);
    ui->cbtnAgregatXML->setEnabled(m_available.hasCodes);
}

void AggregationTab::cbAgregatChange()
{
    m_sscc->hide();
    m_mass->hide();
    proposeOneDocument();
    showFields();
}

void AggregationTab::proposeOneDocument()
{
    // "One document for all" must not turn into "dissolve all".
    ui->cbKillAll->setChecked(ui->cbAgregat->currentIndex() == Packing &&
                              ui->cbTypeUpak->currentIndex() == SetPackage);
}

/// The code table holds new packages with their contents.
void AggregationTab::packagesFormed()
{
    proposeOneDocument();
    showFields();
}

void AggregationTab::cbTypeUpakChange()
{
    m_sscc->hide();
    ClearKituGrid();
    m_fields.takeTurns();
    ui->edSSCC->clear();
    if (hasPackageTable()) {
        const int packageKind = ui->cbTypeUpak->currentIndex();
        if (packageKind == SsccPackage)
            ui->edSSCC->setText(sscc18(factsOf(m_state.codeTable, 0).package));
        m_state.codeTable.setTitle(m_state.codeTable.column(&CodeFacts::package),
                                   packageRule(packageKind).title);
    }
    showFields();
}

void AggregationTab::ClearKituGrid()
{
    ui->pParamPrint->hide();
    m_mass->ClearKituGrid();
}

void AggregationTab::sbStartPrintClick()
{
    if (mayLosePackages(this, m_state) && m_prepareLabels())
        ClearKituGrid();
}

void AggregationTab::cbClearSSCCClick()
{
    m_mass->hide();
    if (m_sscc->showsParameters())
        m_sscc->hide();
    else
        m_sscc->open();
}

void AggregationTab::btnSSCCRndClick()
{
    if (const std::optional<QString> code = m_sscc->nextCode())
        ui->edSSCC->setText(*code);
    else
        m_mass->hide();
}

void AggregationTab::sbPrintSSCCClick()
{
    const QString sscc = withoutSsccPrefix(trimmedText(ui->edSSCC->text()));
    ui->edSSCC->setText(sscc);
    if (sscc.size() == 18) {
        emit ssccLabelWanted(sscc);
        return;
    }
    showMessage(this, "Ошибка! SSCC-код должен состоять из 18 или 20 цифр");
    ui->edSSCC->setFocus();
}

void AggregationTab::sbParamKIGUClick()
{
    m_sscc->hide();
    m_mass->setVisible(m_mass->isHidden());
}

void AggregationTab::rowChosen(int row)
{
    const CodeTable &table = m_state.codeTable;
    const QString code = table.text(row, CodeTable::Identifier);
    // For a transformation it is a box that goes into the chosen one, or comes out of it.
    if (isPackageCode(code) && ui->cbAgregat->currentIndex() == Unpacking)
        ui->cbATK->setEditText(code);
    m_fields.takeTurns();
    if (hasPackageTable())
        ui->edSSCC->setText(sscc18(factsOf(table, row).package));
}

void AggregationTab::btnAgregatClick()
{
    const Activity::Mark mark; // the table must not change between its check and the document
    if (!CheckAgregat())
        return;
    switch (ui->cbAgregat->currentIndex()) {
    case Repacking:
        send(reaggregation(), "Вы уверены, что хотите отправить документ трансформации в ГИС МТ?");
        break;
    case Unpacking:
        send(disaggregation(), ui->cbKillAll->isChecked()
                                   ? u"ВНИМАНИЕ!\r\nБудут расформированы ВСЕ!!! агрегаты в таблице"
                                     "\r\nВы уверены, что именно этого хотите?"_qs
                                   : SendQuestion);
        break;
    default:
        sendAggregation();
    }
}

void AggregationTab::sendAggregation()
{
    const QString fileName = m_state.folder.file("Sent_packages.txt");
    SendingNotes notes(fileName, "package", 0, m_state.participant.inn());
    if (!notes.isReadable()) {
        showError(this,
                  "Не удалось прочитать файл " + fileName +
                      ", в котором записано, какие упаковки отправлены. Ничего не отправлено");
        return;
    }
    Aggregation document = aggregation();
    document.packages = unreported(document.packages, notes);
    if (document.packages.isEmpty())
        return;
    const bool isTable = hasPackageTable();
    if (isTable && !document.isOfSets && !ui->cbKillAll->isChecked()) {
        if (agreesToSign(this, m_parts.exchange, summary(document),
                         "Вы уверены, что хотите создать " +
                             QString::number(document.packages.size()) +
                             "шт. документов агрегация в ГИС МТ?"))
            SendAggregationDocEach(document.packages, notes);
        return;
    }
    if (agreesToSign(
            this, m_parts.exchange, summary(document),
            isTable ? u"Вы уверены, что хотите создать один общий документ агрегации в ГИС МТ?"_qs
                    : u"Вы уверены, что хотите отправить документ агрегации в ГИС МТ?"_qs))
        sendAsOne(document, notes);
}

void AggregationTab::sendAsOne(const Aggregation &document, SendingNotes &notes)
{
    if (!notes.noteSending(codesOf(document.packages))) {
        showError(this, NotNoted);
        return;
    }
    const DocumentOutcome outcome =
        CreateDocTrueApi(this, m_parts.exchange, summary(document), turnoverDocument(document));
    noteOutcome(notes, document.packages, outcome);
    if (outcome.isCreated())
        packagesKept(document.packages);
    documentTried(outcome.isCreated() || outcome.mayExist);
}

/// The operator has them now, or a file.
void AggregationTab::packagesKept(const QList<Package> &packages)
{
    QStringList codes;
    for (const Package &package : packages)
        codes << package.contents;
    m_state.codeTable.packagesSent(codes);
}

/// The packages that the operator doesn't have yet. The program may have been started anew since
/// they were sent, and an answer may have got lost: only he knows. The user is told of the others.
QList<Package> AggregationTab::unreported(const QList<Package> &packages, const SendingNotes &notes)
{
    ReportedPackages reported;
    UndecidedPackages undecided;
    {
        Busy busy(this);
        busy.progress("Проверка упаковок в ГИС МТ", 0, 0);
        reported = findReported(m_parts.exchange, packages);
        QStringList missing;
        for (const Package &package : packages) {
            if (!reported.formed.contains(package.code))
                missing << package.code;
        }
        undecided = findUndecided(m_parts.exchange, notes, missing);
    }
    if (!reported.failure.isEmpty() &&
        !confirmed(this, "Не удалось узнать, какие упаковки уже есть в ГИС МТ\r\n" +
                             reported.failure + "\r\nОтправить без этой проверки?"))
        return {};

    const QStringList known =
        reported.formed + reported.others + undecided.underway + undecided.inDoubt;
    const QSet<QString> held(known.begin(), known.end());
    QList<Package> left;
    for (const Package &package : packages) {
        if (!held.contains(package.code))
            left << package;
    }
    QStringList told;
    for (const auto &[codes, text] :
         {std::pair{reported.formed, u"Уже есть в ГИС МТ: "_qs},
          std::pair{undecided.underway, u"Уже отправлены и обрабатываются: "_qs},
          std::pair{undecided.inDoubt, u"Ответ на отправку не был получен, документ ещё может "
                                       "появиться. Повторите через 5 минут: "_qs},
          std::pair{reported.others,
                    u"Уже есть в ГИС МТ с другим составом, нужен другой код упаковки: "_qs}}) {
        if (!codes.isEmpty())
            told << text + shortList(codes, ", ", 5);
    }
    if (!told.isEmpty())
        showWarning(this, told.join("\r\n") + (left.isEmpty()
                                                   ? u"\r\nОтправлять нечего"_qs
                                                   : u"\r\nОтправлены будут только остальные"_qs));
    return left;
}

void AggregationTab::afterSending()
{
    if (ui->cbAgregat->currentIndex() == Packing)
        ui->pParamPrint->setVisible(hasPackageTable());
}

/// A document for each package. The user can stop between two.
void AggregationTab::SendAggregationDocEach(const QList<Package> &packages, SendingNotes &notes)
{
    const int total = int(packages.size());
    int created = 0;
    QStringList doubtful;
    std::optional<Busy> busy;
    const auto begin = [&] {
        busy.emplace(this);
        busy->allowStop("ПРЕРВАТЬ");
    };
    begin();
    for (int i = 0; i < total && !busy->stopRequested(); ++i) {
        const Package &package = packages.at(i);
        const Aggregation document = {.participantInn = m_state.participant.inn(),
                                      .packages = {package}};
        if (!notes.noteSending(codesOf({package}))) {
            busy.reset();
            showError(this, NotNoted);
            break;
        }
        DocumentOutcome outcome;
        do {
            busy->progress("Отправка документов агрегации", i, total);
            outcome = NewDocTrueApi(m_parts.exchange, turnoverDocument(document));
        } while (outcome.code == tooManyRequests && outcome.retryAfter > 0 &&
                 waitForService(*busy, outcome.retryAfter, i, total));
        rememberSent(m_parts.exchange, summary(document), outcome);
        noteOutcome(notes, {package}, outcome);
        if (outcome.isCreated()) {
            ++created;
            packagesKept({package});
            continue;
        }
        if (busy->stopRequested())
            break;
        if (outcome.mayExist)
            doubtful << package.code;
        busy.reset(); // its hourglass and bar would stand over the question
        if (!confirmed(this, "Ошибка создания документа агрегации: \r\nУпаковка " + package.code +
                                 "\r\n" + outcome.message + "\r\nПродолжить дальнейшее создание?"))
            break;
        begin();
    }
    busy.reset();
    documentTried(created > 0 || !doubtful.isEmpty());
    if (created == total) {
        showMessage(this, "Все документы агрегации yспешно отправлены");
        return;
    }
    QString result = "Отправлено документов агрегации: " + QString::number(created) + " из " +
                     QString::number(total) +
                     "\r\nСледующая отправка создаст документы только для остальных упаковок";
    if (!doubtful.isEmpty())
        result +=
            "\r\nНеизвестно, созданы ли документы для упаковок: " + shortList(doubtful, ", ", 5);
    showWarning(this, result);
}

void AggregationTab::cbtnAgregatXMLClick()
{
    const Activity::Mark mark;
    if (!CheckAgregat())
        return;
    const QString package = trimmedText(ui->cbATK->currentText());
    switch (ui->cbAgregat->currentIndex()) {
    case Repacking:
        saveFile({.title = "Сохранение файла трансформации",
                  .filter = "Файл трансформации (*.xml)",
                  .fileName = "Трансформация " + package,
                  .success = "Документ трансформации успешно записан в файл  "},
                 uploadFile(reaggregation()));
        break;
    case Unpacking:
        saveFile({.title = "Сохранение файла для расформирования упаковки",
                  .filter = "Файл расформирования (*.xml)",
                  .fileName = ui->cbKillAll->isChecked() ? QString("Расформирование упаковок")
                                                         : "Расформирование упаковки " + package,
                  .success = "Документ расформирования успешно записан в файл  "},
                 uploadFile(disaggregation()));
        break;
    default:
        const bool isOfSets = ui->cbTypeUpak->currentIndex() == SetPackage;
        const QString code = trimmedText(ui->edSSCC->text());
        const bool isSaved =
            saveFile({.title = "Сохранение файла агрегации",
                      .filter = "Файл агрегации (*.xml)",
                      .fileName = hasPackageTable() ? "Агрегация " + m_state.participant.inn()
                                  : isOfSets ? "Формирование набора " + code
                                             : "Агрегация " + code,
                      .success = "Документ агрегации успешно записан в файл  "},
                     uploadFile(aggregation()));
        if (isSaved)
            packagesKept(aggregation().packages);
    }
}

bool AggregationTab::CheckAgregat()
{
    if (!CheckParticipantINN(this, m_state.participant))
        return false;
    const int kind = ui->cbAgregat->currentIndex();
    const bool isOfTable = kind != Unpacking || ui->cbKillAll->isChecked();
    if (isOfTable && !hasNoRepeats(this, m_state.codeTable))
        return false;
    if (kind == Packing) {
        const PackageRule &rule = packageRule(ui->cbTypeUpak->currentIndex());
        return hasPackageTable() ? checkPackageTable(rule) : checkPackage(rule);
    }
    if (kind == Unpacking && ui->cbKillAll->isChecked()) {
        if (!packageCodes(m_state.codeTable).isEmpty())
            return true;
        showMessage(this, "В таблице нет ни одной упаковки, расформировывать нечего");
        return false;
    }
    const qsizetype length = trimmedView(ui->cbATK->currentText()).size();
    if (length >= 18 && length <= longestPackageCode)
        return true;
    showMessage(this, length == 0 ? QString("Вы не выбрали упаковку для трансформирования")
                                  : "Длина кода упаковки должна быть от 18 или 74 символов");
    showValid(ui->cbATK->lineEdit(), false);
    ui->cbATK->setFocus();
    return false;
}

bool AggregationTab::checkPackage(const PackageRule &rule)
{
    const qsizetype length = trimmedView(ui->edSSCC->text()).size();
    if (rule.accepts(length))
        return true;
    showMessage(this,
                length == 0 ? QString("Вы не указали код упаковки для агрегации") : rule.wrongCode);
    ui->edSSCC->setFocus();
    return false;
}

bool AggregationTab::checkPackageTable(const PackageRule &rule)
{
    CodeTable &table = m_state.codeTable;
    const int column = table.column(&CodeFacts::package);
    for (int row = 0; row < table.rows(); ++row) {
        if (rule.accepts(trimmedView(table.text(row, column)).size()))
            continue;
        table.showRow(row);
        showError(this, rule.wrongRow + table.text(row, CodeTable::Number) +
                            "\r\nИсправьте ошибки в шаблоне и откройте его заново");
        return false;
    }
    return true;
}

Aggregation AggregationTab::aggregation() const
{
    return {.participantInn = m_state.participant.inn(),
            .isOfSets = ui->cbTypeUpak->currentIndex() == SetPackage,
            .packages = hasPackageTable() ? packagesOf(m_state.codeTable)
                                          : QList<Package>{{trimmedText(ui->edSSCC->text()),
                                                            identifiers(m_state.codeTable)}}};
}

Reaggregation AggregationTab::reaggregation() const
{
    using Operation = Reaggregation::Operation;
    return {.participantInn = m_state.participant.inn(),
            .operation =
                ui->cbTipOperaz->currentIndex() == 0 ? Operation::Adding : Operation::Removing,
            .package = trimmedText(ui->cbATK->currentText()),
            .codes = identifiers(m_state.codeTable)};
}

Disaggregation AggregationTab::disaggregation() const
{
    return {.participantInn = m_state.participant.inn(),
            .packages = ui->cbKillAll->isChecked()
                            ? packageCodes(m_state.codeTable)
                            : QStringList{trimmedText(ui->cbATK->currentText())}};
}

void AggregationTab::btnSSCCGetClick()
{
    OwnPackages packages;
    {
        const Busy busy(this);
        packages =
            GetOnlyAgregat(m_parts.exchange, "BOX", "Не найдено ни одной транспортной упаковки");
    }
    if (!packages.message.isEmpty())
        showMessage(this, packages.message);
    if (packages.codes.isEmpty())
        return;
    ui->cbATK->setEntries(packages.codes);
    ui->cbATK->setCurrentIndex(0);
    cbATKChange();
}

/// Shows what is in the package, once its code is whole. What is to be added comes from elsewhere.
void AggregationTab::cbATKChange()
{
    const QString package = trimmedText(ui->cbATK->currentText());
    // "00" and 16 digits are an SSCC that is still being typed.
    if (package.size() != 20 && (package.size() != 18 || package.startsWith("00")))
        return;
    if (ui->cbAgregat->currentIndex() != Repacking)
        openPackage(this, m_parts.exchange, package);
    else if (reaggregation().operation == Reaggregation::Operation::Removing)
        m_contents->show(package);
}

void AggregationTab::sbManyAgrClick()
{
    loadPackages("PathAgr",
                 {.title = "Файл c данными для агрегации",
                  .filters = {"Файлы с данными для агрегации (*.xlsx)"}},
                 packagesOfWorkbook,
                 "Вы открыли таблицу не соответствующую формату для массовой агрегации");
}

void AggregationTab::sbTsdAgrClick()
{
    loadPackages("PathTSD",
                 {.title = "Файл выгрузки из ТСД", .filters = {"Файлы выгрузки из ТСД (*.txt)"}},
                 packagesOfTerminal, "Не удалось открыть файл выгрузки из ТСД");
}

void AggregationTab::loadPackages(const QString &folderKey, const Dialogs::FileQuestion &question,
                                  PackageReader read, const QString &failure)
{
    const Dialogs::ChosenFiles chosen = askForFile(this, m_state.settings, folderKey, question);
    if (chosen.names.isEmpty() || !mayLoseCodes(this, m_state))
        return;
    const QString &fileName = chosen.names.first();
    PackageImport import;
    {
        const Busy busy(this);
        import = read(fileName);
    }
    if (!import.fault.isEmpty()) {
        showError(this, import.fault);
        return;
    }
    if (import.rows.empty()) {
        showMessage(this, failure);
        return;
    }
    if (!import.doubt.isEmpty() && !confirmed(this, import.doubt + "\r\nВсё равно открыть файл?"))
        return;
    m_state.codeTable.load(std::move(import.rows), codeLayout(TableContent::Packages),
                           TableSource::Agregat, "Загружен файл: ", fileName);
    m_state.codeTable.tableSaved();
    cbTypeUpakChange();
    packagesFormed();
    ui->pParamPrint->show();
}
