#include "symbol_panel.h"
#include "ui_symbol_panel.h"

#include "dialogs.h"
#include "hosts.h"
#include "marking_code.h"
#include "program_state.h"
#include "string_grid.h"
#include "whole_file.h"

#include <QBuffer>
#include <QPainter>

SymbolPanel::SymbolPanel(const ProgramState &state, StringGrid &sgKod, QWidget *parent)
    : QWidget(parent)
    , ui(std::make_unique<Ui::SymbolPanel>())
    , m_state(state)
    , m_sgKod(sgKod)
{
    ui->setupUi(this);
    connect(ui->cbTail, &QCheckBox::toggled, this, [this] {
        showSymbol();
        emit checkPartsToggled();
    });
    connect(ui->SpeedButton5, &QPushButton::clicked, this, &SymbolPanel::SpeedButton5Click);
    connect(&state.codeTable, &CodeTable::contentChanged, this, &SymbolPanel::showSymbol);
    connect(sgKod.selectionModel(), &QItemSelectionModel::currentRowChanged, this,
            &SymbolPanel::showSymbol);
    showSymbol();
}

SymbolPanel::~SymbolPanel() = default;

const DataMatrix &SymbolPanel::symbol() const
{
    return ui->imgBarcode->symbol();
}

bool SymbolPanel::ignoresCheckParts() const
{
    return ui->cbTail->isChecked();
}

void SymbolPanel::heedCheckParts()
{
    ui->cbTail->setChecked(false);
}

void SymbolPanel::showSymbol()
{
    const CodeTable &table = m_state.codeTable;
    ui->lbItog->setText(QString::number(table.rows()));
    const int row = std::max(0, m_sgKod.currentRow());
    const QString identifier = table.text(row, CodeTable::Identifier);
    if (identifier.isEmpty()) {
        const QString site = serviceUrl(m_state.settings, Service::Maker, {});
        ui->imgBarcode->ShowDataMatrix(site.isEmpty() ? u"Gondavel"_qs : site);
        return;
    }
    const QString checkPart = ignoresCheckParts() ? QString() : factsOf(table, row).checkPart;
    ui->imgBarcode->ShowDataMatrix(FNC1 + identifier + checkPart);
}

void SymbolPanel::saveSymbol()
{
    const Dialogs::ChosenFiles chosen =
        Dialogs::instance().saveFile(this, {.title = "Сохранить Data Matrix как рисунок",
                                            .filters = {"Картинка в формате bmp (*.bmp)"},
                                            .suffix = "bmp"});
    if (!chosen.names.isEmpty())
        savePicture(chosen.names.first());
}

void SymbolPanel::savePicture(const QString &fileName)
{
    constexpr int Side = 720;
    QImage picture(Side, Side, QImage::Format_RGB32);
    picture.fill(Qt::white);
    QPainter painter(&picture);
    drawDataMatrix(painter, picture.rect(), symbol(), 1);
    painter.end();
    QBuffer bytes;
    if (!picture.save(&bytes, "BMP") || !writeWholeFile(fileName, bytes.data()))
        showError(this, "Не удалось сохранить рисунок в файл " + fileName);
}
