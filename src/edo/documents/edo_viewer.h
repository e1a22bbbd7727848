#pragma once

#include "edo_list.h"
#include "upd_document.h"

#include <QDialog>

#include <memory>

class OperatorExchange;

namespace Ui
{
class Tfrm_EDO;
}

/// "Просмотр документа": an invoice that has come in, with its lines and what the participant can
/// do about it.
class Tfrm_EDO : public QDialog
{
    Q_OBJECT

public:
    /// `listed` tells where EDO Lite has the document. One out of a file has no id, and can only be
    /// looked at and its codes moved.
    Tfrm_EDO(OperatorExchange &exchange, const UpdDocument &document,
             const ListedEdoDocument &listed, QWidget *parent);
    ~Tfrm_EDO() override;

signals:
    void documentSigned();
    void codesMoved(); ///< into the code table, where the user wants to see them

private:
    void showParties();
    void showLines();
    void sbSaveDocClick();
    void SpeedButton3Click() { acceptDocument(); }
    void acceptDocument();
    void sbSkanEDOClick();

    std::unique_ptr<Ui::Tfrm_EDO> ui;
    OperatorExchange &m_exchange;
    const UpdDocument m_document;
    const ListedEdoDocument m_listed;
};
