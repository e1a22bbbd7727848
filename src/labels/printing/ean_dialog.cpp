/*
 * Lets the user choose where label barcodes get their numbers and stores that choice for the
 * participant. The constructor fills the fields from the given LabelEan and connects the signals
 * afterwards, so loading triggers no handler. Prefix and running number flow through compose()
 * into edEAN, whose change redraws the preview, and storeChoice() takes the number from edEAN.
 * m_saved changes after the settings have been written, so ean() gives the former choice when the
 * dialog is cancelled.
 */
#include "ean_dialog.h"
#include "ui_ean_dialog.h"

#include "column_key.h"
#include "dialogs.h"
#include "ean_bars.h"
#include "fields.h"
#include "program_state.h"

#include <QPainter>

TEANForm::TEANForm(ProgramState &state, const LabelEan &ean, QWidget *parent)
    : QDialog(parent)
    , ui(std::make_unique<Ui::TEANForm>())
    , m_state(state)
    , m_saved(ean)
    , m_offered(readLabelEan(state.settings, state.participant.inn()).number)
{
    ui->setupUi(this);
    keepDigits(ui->cbPref->lineEdit(), 2);
    keepDigits(ui->edNmEAN, 10);
    const CodeTable &table = state.codeTable;
    for (int column = 0; column < table.columns(); ++column) {
        const QString title = table.title(column);
        ui->cbEanCol->addItem(title.isEmpty() ? QString::number(column + 1) : title);
    }
    ui->cbEanCol->setCurrentIndex(columnWithKey(table.layout(), ean.column));
    ui->cbNotEan->setChecked(ean.isAnyText);

    QRadioButton *const sources[] = {ui->rb0, ui->rb1, ui->rb2, ui->rb3};
    // The radio buttons stand in the order of the enum. Sscc has no button: its value 4 is cut to
    // 3 and shows as TableColumn.
    sources[qMin<int>(ean.source, LabelEan::TableColumn)]->setChecked(true);
    // For 2900000000018 the prefix is 29 and the ten digits after it become 1; compose() pads them
    // with zeros again. Any other text has no such parts and goes to edEAN alone.
    if (isEan13(ean.number)) {
        ui->cbPref->setCurrentText(ean.number.first(2));
        ui->edNmEAN->setText(QString::number(ean.number.sliced(2, 10).toLongLong()));
    }
    ui->edEAN->setText(ean.number);

    for (const QRadioButton *source : sources)
        connect(source, &QRadioButton::toggled, this, &TEANForm::sourceChosen);
    connect(ui->cbNotEan, &QCheckBox::toggled, this, &TEANForm::sourceChosen);
    connect(ui->cbPref, &QComboBox::currentTextChanged, this, &TEANForm::compose);
    connect(ui->edNmEAN, &QLineEdit::textChanged, this, &TEANForm::compose);
    connect(ui->edEAN, &QLineEdit::textChanged, this, &TEANForm::edEANChange);
    connect(ui->cbEanCol, &QComboBox::activated, this, &TEANForm::cbEanColChange);
    connect(ui->SpeedButton1, &QPushButton::clicked, this, &TEANForm::SpeedButton1Click);
    connect(ui->SpeedButton2, &QPushButton::clicked, this, &QDialog::reject);
    sourceChosen();
    edEANChange();
}

TEANForm::~TEANForm() = default;

LabelEan::Source TEANForm::chosenSource() const
{
    return ui->rb0->isChecked()   ? LabelEan::Gtin
           : ui->rb1->isChecked() ? LabelEan::SameNumber
           : ui->rb2->isChecked() ? LabelEan::NewNumbers
                                  : LabelEan::TableColumn;
}

void TEANForm::sourceChosen()
{
    const LabelEan::Source source = chosenSource();
    ui->cbEanCol->setVisible(source == LabelEan::TableColumn);
    ui->cbNotEan->setVisible(source == LabelEan::TableColumn || source == LabelEan::SameNumber);
    ui->pNumber->setEnabled(LabelEan::isNumbered(source));
    // A template may have a barcode of another kind, for any text.
    ui->edEAN->setReadOnly(source != LabelEan::SameNumber || !ui->cbNotEan->isChecked());
    ui->edEAN->setFrame(!ui->edEAN->isReadOnly());
}

void TEANForm::compose()
{
    const QString number = labelEanOf(ui->cbPref->currentText(), ui->edNmEAN->text());
    // While the parts don't make 12 digits, for instance with a one-digit prefix, the last
    // complete number stays.
    if (!number.isEmpty())
        ui->edEAN->setText(number);
}

void TEANForm::edEANChange()
{
    const QSize size = ui->imgEan->minimumSize();
    // The bars are drawn in device pixels and the ratio is set after painting: at ratio 2 the
    // pixmap has twice the width and height but takes the same place in the window.
    QPixmap picture(size * devicePixelRatio());
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    drawEan13(painter, picture.rect(), ui->edEAN->text());
    painter.end();
    picture.setDevicePixelRatio(devicePixelRatio());
    ui->imgEan->setPixmap(picture);
}

void TEANForm::cbEanColChange()
{
    if (ui->cbNotEan->isChecked())
        return;
    const CodeTable &table = m_state.codeTable;
    QStringList texts;
    for (int row = 0; row < table.rows(); ++row)
        texts << table.text(row, ui->cbEanCol->currentIndex());
    const QString fault = eanColumnFault(texts);
    if (fault.isEmpty())
        return;
    showMessage(this, fault);
    ui->cbEanCol->setPlaceholderText("Выберите колонку, из которой нужно получить EAN-13");
    // This doesn't call the slot again, as activated() comes from the user's choice alone. Without
    // a current item the combo box shows the placeholder.
    ui->cbEanCol->setCurrentIndex(-1);
}

void TEANForm::storeChoice()
{
    // Starting from m_saved keeps the remembered column when another source is chosen.
    LabelEan chosen = m_saved;
    chosen.source = chosenSource();
    chosen.number = ui->edEAN->text();
    chosen.isAnyText = ui->cbNotEan->isChecked();
    const int column = ui->cbEanCol->currentIndex();
    if (chosen.source == LabelEan::TableColumn) {
        chosen.column = columnKey(m_state.codeTable.layout(), column);
        if (column < 0) {
            showError(this, "Выберите колонку, из которой нужно получить EAN-13");
            ui->cbEanCol->setFocus();
            return;
        }
    }
    const QString section = labelEanSection(m_state.participant.inn());
    Settings &settings = m_state.settings;
    // A colleague may have printed since what was only offered.
    const bool isOffered = chosen.number == m_offered;
    // An untouched offer is read afresh and not written back, so the stored series can't be set
    // back to the number from when the dialog was opened.
    if (isOffered)
        chosen.number = readLabelEan(settings, m_state.participant.inn()).number;
    // The chain stops at the first write that fails. The dialog then stays open and m_saved is
    // unchanged, though the keys before it are already written.
    const bool stored = (isOffered || settings.WriteString(section, eanNumberKey, chosen.number)) &&
                        settings.WriteBool(section, "NotEan", chosen.isAnyText) &&
                        settings.WriteInteger(section, "PriznakEAN", chosen.source) &&
                        (chosen.source != LabelEan::TableColumn ||
                         (settings.WriteInteger(section, "EAN_Col", column) && // for older versions
                          settings.WriteString(section, "EAN_Column", chosen.column)));
    if (!stored)
        return;
    m_saved = chosen;
    accept();
}
