#pragma once

#include "symbol_view.h"

#include <QWidget>

#include <memory>

class StringGrid;
struct ProgramState;

namespace Ui
{
class SymbolPanel;
}

/// The Data Matrix of the chosen code, and how many codes the table holds.
class SymbolPanel : public QWidget
{
    Q_OBJECT

public:
    /// The grid shows the code table.
    SymbolPanel(const ProgramState &state, StringGrid &sgKod, QWidget *parent = nullptr);
    ~SymbolPanel() override;

    const DataMatrix &symbol() const;

    /// "Игнорировать криптохвост"
    bool ignoresCheckParts() const;
    void heedCheckParts();

signals:
    void checkPartsToggled();

private:
    void showSymbol();
    void SpeedButton5Click() { saveSymbol(); }
    void saveSymbol();
    void savePicture(const QString &fileName);

    std::unique_ptr<Ui::SymbolPanel> ui;
    const ProgramState &m_state;
    StringGrid &m_sgKod;
};
