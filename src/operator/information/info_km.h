#pragma once

#include "code_report.h"
#include "data_matrix.h"

#include <QDialog>

#include <memory>

namespace Ui
{
class TInfoKM;
}

/// Shows what the program has learned about one marking code or one kind of goods.
class TInfoKM : public QDialog
{
    Q_OBJECT

public:
    explicit TInfoKM(QWidget *parent = nullptr);
    ~TInfoKM() override;

    /// The pictures beside the text. One that can't be drawn is left out.
    void showPictures(const DataMatrix &symbol, const QString &ean);
    void addReport(const TextReport &report);
    /// "Каталог ЧЗ" and "Фотография" are there only for goods that have them.
    void showPage(const QString &productName, const QString &address);
    void showPhoto(const QImage &photo);
    void showOnlyPhoto(const QImage &photo);

private:
    void openPage();
    void SpeedButton1Click() { printReport(); }
    void printReport();
    void SpeedButton3Click() { saveReport(); }
    void saveReport();

    std::unique_ptr<Ui::TInfoKM> ui;
    DataMatrix m_symbol;
    QString m_ean;
    QString m_page;
};
