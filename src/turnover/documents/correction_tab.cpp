#include "correction_tab.h"
#include "ui_correction_tab.h"

#include "dates.h"
#include "dialogs.h"
#include "fields.h"
#include "program_state.h"
#include "text.h"

namespace
{
enum Column { Number, Kind, DocumentNumber, Date };

/// What stands around the part does not move when it is hidden.
void keepRoom(QWidget *part)
{
    QSizePolicy policy = part->sizePolicy();
    policy.setRetainSizeWhenHidden(true);
    part->setSizePolicy(policy);
}

void showWhileTicked(QCheckBox *box, const QList<QWidget *> &fields)
{
    for (QWidget *field : fields) {
        keepRoom(field);
        field->setVisible(box->isChecked());
        QObject::connect(box, &QCheckBox::toggled, field, &QWidget::setVisible);
    }
}

void showPart(QWidget *part, ProductGroup::Shown shown)
{
    if (shown)
        part->setVisible(*shown);
}
} // namespace

CorrectionTab::CorrectionTab(const DocumentParts &parts, QWidget *parent)
    : DocumentTab(parts, parent)
    , ui(std::make_unique<Ui::CorrectionTab>())
{
    ui->setupUi(this);
    for (QDateEdit *date : {ui->dtpDatePrKor, ui->dtpSrokGodnKor, ui->dtpDateSertKorr})
        date->setDate(now().date());
    keepDigits(ui->edTnVedKorr, 10);
    showWhileTicked(ui->cbTnvedKor, {ui->edTnVedKorr, ui->sbSpravTNVed});
    showWhileTicked(ui->ckbTipEmicKor, {ui->cbTipEmisKor});
    showWhileTicked(ui->cbDatePrKor, {ui->dtpDatePrKor});
    showWhileTicked(ui->cbSrokGodnKor, {ui->dtpSrokGodnKor});

    keepRoom(ui->pDeclaration);
    GridModel &permits = ui->sgSert->grid();
    permits.replaceRows({}, 4);
    permits.setTitles({"№", "Вид документа", "№ документа", "Дата документа"});
    const auto showTable = [this, &permits] { ui->pTabSert->setVisible(!permits.isEmpty()); };
    connect(&permits, &GridModel::contentChanged, this, showTable);
    showTable();
    connect(ui->sbAddSert, &QToolButton::clicked, this, &CorrectionTab::sbAddSertClick);
    connect(ui->sbDelSgr, &QToolButton::clicked, this, &CorrectionTab::sbDelSgrClick);
    connect(ui->cbClearSgr, &QToolButton::clicked, this,
            [&permits] { permits.replaceRows({}, 4); });

    showGroup(m_state.group.group());
    restorePermit();
}

CorrectionTab::~CorrectionTab() = default;

void CorrectionTab::showAvailability(const Availability &available)
{
    ui->cbCisChange->setEnabled(available.hasCodes && available.tokenValid);
    disableUnbuilt();
}

/// What can't be used yet because the work behind it is not written.
void CorrectionTab::disableUnbuilt()
{
    ui->cbCisChange->setEnabled(false);
    ui->sbSpravTNVed->setEnabled(false);
}

void CorrectionTab::showGroup(const ProductGroup &group)
{
    if (m_group == &group)
        return; // keeps the kind that was restored or chosen
    m_group = &group;
    ui->cbVidDocKorr->clear();
    ui->cbVidDocKorr->addItems(group.permitKinds);
    ui->cbVidDocKorr->setCurrentIndex(1); // the declaration
    showPart(ui->pSrokGodnKor, group.correctionExpiry);
    showPart(ui->pVsdKor, group.correctionVsd);
    showPart(ui->pDeclaration, group.declaration);
}

void CorrectionTab::restorePermit()
{
    const QString &inn = m_state.participant.inn();
    if (inn.isEmpty())
        return;
    ui->edNameDokKorr->setText(m_state.settings.ReadString(inn, "SertK_N"));
    const int kind = m_state.settings.ReadInteger(inn, "SertK_T", 1);
    ui->cbVidDocKorr->setCurrentIndex(kind >= 0 && kind < ui->cbVidDocKorr->count() ? kind : 1);
    ui->dtpDateSertKorr->setDate(m_state.settings.ReadDate(inn, "SertK_D", now().date()));
}

void CorrectionTab::SaveSertKorr(const QString &number)
{
    const QString &inn = m_state.participant.inn();
    if (inn.isEmpty() || number.isEmpty())
        return;
    m_state.settings.WriteString(inn, "SertK_N", number);
    m_state.settings.WriteDate(inn, "SertK_D", ui->dtpDateSertKorr->date());
    m_state.settings.WriteInteger(inn, "SertK_T", ui->cbVidDocKorr->currentIndex());
}

void CorrectionTab::sbAddSertClick()
{
    const auto refuse = [this](const QString &why) {
        showMessage(this, why);
        ui->edNameDokKorr->setFocus();
    };
    const QString number = trimmedText(ui->edNameDokKorr->text());
    if (number.isEmpty())
        return refuse("Вы не указали номер разрешительного документа");
    GridModel &permits = ui->sgSert->grid();
    for (int row = 0; row < permits.rows(); ++row) {
        if (permits.cell(DocumentNumber, row) == number)
            return refuse("Документ с таким номером уже присутствует в таблице. "
                          "Укажите другой номер");
    }

    permits.addRow({QString(), ui->cbVidDocKorr->currentText(), number,
                    dateText(ui->dtpDateSertKorr->date())});
    permits.numberRows();
    ui->sgSert->CorrektColumn();
    SaveSertKorr(number);
    ui->edNameDokKorr->clear();
}

void CorrectionTab::sbDelSgrClick()
{
    GridModel &permits = ui->sgSert->grid();
    permits.deleteRow(ui->sgSert->currentRow());
    if (!permits.isEmpty())
        permits.numberRows();
}
