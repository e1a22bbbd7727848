#include "settings_page.h"
#include "ui_settings_page.h"

#include "colours.h"
#include "dates.h"
#include "dialogs.h"
#include "document_checks.h"

#include <QCheckBox>
#include <QGridLayout>

SettingsPage::SettingsPage(const WorkbenchGroup &group, QWidget *parent)
    : QWidget(parent)
    , ui(std::make_unique<Ui::SettingsPage>())
    , m_group(group)
{
    ui->setupUi(this);
    auto *grid = new QGridLayout(ui->pNaming);
    grid->setContentsMargins(0, 0, 0, 0);
    for (const NamingOption &option : group.naming) {
        auto *box = new QCheckBox(option.caption);
        box->setObjectName(option.objectName);
        const int place = int(m_naming.size());
        grid->addWidget(box, place / 3, place % 3);
        m_naming.insert(option.key, box);
    }
    ui->gbNaming->setVisible(!group.naming.isEmpty() || !group.prefix.isEmpty() || group.hasEnding);
    ui->lbPrefiks->setVisible(!group.prefix.isEmpty());
    ui->edPrefiks->setVisible(!group.prefix.isEmpty());
    ui->lbFinish->setVisible(group.hasEnding);
    ui->edFinish->setVisible(group.hasEnding);
    ui->lbKolGs->setVisible(group.choosesBatch);
    ui->udKolGs->setVisible(group.choosesBatch);
    ui->gbNote->setStyleSheet("QGroupBox::title { color: " + readable(Qt::red, palette()).name() +
                              "; }");
    ui->lbNote->setText(ui->lbNote->text().arg(dateText(group.markedSince)));
    setValues(presetSettings(group));

    connect(ui->cboxApiKey, &QCheckBox::toggled, ui->edApiKey, &QWidget::setVisible);
    connect(ui->sbSaveGS, &QPushButton::clicked, this, &SettingsPage::saveWanted);
    connect(ui->sbDefaultGS, &QPushButton::clicked, this, &SettingsPage::sbDefaultGSClick);
    connect(ui->sbStatusFeed, &QPushButton::clicked, this, &SettingsPage::feedStatusWanted);
}

SettingsPage::~SettingsPage() = default;

WorkbenchSettings SettingsPage::values() const
{
    WorkbenchSettings values;
    const auto dateOf = [](const DateField *field, QDate last) {
        return field->date().isValid() ? field->date() : last;
    };
    values.from = dateOf(ui->dtpStartGS, m_shown.from);
    values.to = dateOf(ui->dtpStopGS, m_shown.to);
    // Users switch the box off and on again: the key stays until it is emptied.
    values.apiKey = ui->edApiKey->text();
    values.batch = ui->udKolGs->value();
    for (auto box = m_naming.begin(); box != m_naming.end(); ++box)
        values.naming.options.insert(box.key(), (*box)->isChecked());
    values.naming.prefix = ui->edPrefiks->text();
    values.naming.ending = ui->edFinish->text();
    return values;
}

bool SettingsPage::checkDates()
{
    return hasDates(this, {{ui->dtpStartGS}, {ui->dtpStopGS}});
}

void SettingsPage::setValues(const WorkbenchSettings &values)
{
    m_shown = values;
    ui->dtpStartGS->setDate(values.from);
    ui->dtpStopGS->setDate(values.to);
    ui->edApiKey->setText(values.apiKey);
    ui->cboxApiKey->setChecked(!values.apiKey.trimmed().isEmpty());
    ui->edApiKey->setVisible(ui->cboxApiKey->isChecked());
    ui->udKolGs->setValue(values.batch);
    for (auto box = m_naming.begin(); box != m_naming.end(); ++box)
        (*box)->setChecked(values.naming.options.value(box.key()));
    ui->edPrefiks->setText(values.naming.prefix);
    ui->edFinish->setText(values.naming.ending);
}

QString SettingsPage::feedId() const
{
    return ui->edFeed->text().trimmed();
}

void SettingsPage::setFeedId(const QString &id)
{
    ui->edFeed->setText(id);
}

void SettingsPage::sbDefaultGSClick()
{
    setValues(standardSettings(m_group));
    const QMessageBox::StandardButton answer = Dialogs::instance().message(
        this, {.icon = QMessageBox::Question,
               .title = "Сохранение настроек",
               .text = "Вы уверены, что хотите установить стандартные настройки?",
               .buttons = QMessageBox::Yes | QMessageBox::No});
    if (answer == QMessageBox::Yes)
        emit saveWanted();
}
