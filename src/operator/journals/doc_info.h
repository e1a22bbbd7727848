#pragma once

#include "document_view.h"

#include <QDialog>

#include <memory>

class OperatorExchange;

namespace Ui
{
class TfrmDoc_info;
}

/// "Информация о документе": a turnover document or cash receipt with its codes, and what the
/// participant can answer.
class TfrmDoc_info : public QDialog
{
    Q_OBJECT

public:
    /// Takes the service's answer for one document, read with body and content.
    TfrmDoc_info(OperatorExchange &exchange, const Json &document, QWidget *parent = nullptr);
    ~TfrmDoc_info() override;

signals:
    /// The codes stand in the main window's table, and the user wants to see them there.
    void codesTransferred();
    /// The goods of this withdrawal by GTIN are to return into circulation.
    void gtinReturnWanted(const QString &documentId);

private:
    void FormActivate();
    void showGoods();
    void showText(bool shown);

    void sbSaveClick();
    void SpeedButton2Click() { toggleText(); }
    void toggleText();
    void SpeedButton3Click() { acceptDelivery(); }
    void acceptDelivery();
    void sbReturnClick();
    void FileSaveAs1Accept();

    std::unique_ptr<Ui::TfrmDoc_info> ui;
    OperatorExchange &m_exchange;
    const Json m_document;
    const DocumentView m_view;
};
