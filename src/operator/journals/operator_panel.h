#pragma once

#include "operator_exchange.h"

#include <QWidget>

class Journal;
class OrderTable;

/// What the parts of the operator form share.
struct OperatorParts {
    OperatorExchange &exchange;
    Journal &journal;
    OrderTable &orders;
};

/// A part of the operator form that carries out commands of its own.
class OperatorPanel : public QWidget
{
    Q_OBJECT

public:
    explicit OperatorPanel(const OperatorParts &parts, QWidget *parent = nullptr)
        : QWidget(parent)
        , m_parts(parts)
    {
    }

    /// The form is shown: read anew what may have changed since.
    virtual void shown() {}

signals:
    /// For the form's error label `lbErr`; an empty text clears it, which every command does first.
    void errorText(const QString &text);
    /// The same label tells that all went well.
    void doneText(const QString &text);
    /// The connection or sign-in has to be set up first: the form shows that place.
    void setupNeeded();
    /// Codes have been saved to this file, and the user wants them in the main window's table.
    void codesWanted(const QStringList &codeFiles);
    /// Codes stand in the main window's table, and the user wants to see them there.
    void codesTransferred();

protected:
    ProgramState &state() { return m_parts.exchange.state(); }
    OperatorExchange &exchange() { return m_parts.exchange; }
    Journal &journal() { return m_parts.journal; }
    OrderTable &orders() { return m_parts.orders; }

private:
    OperatorParts m_parts;
};
