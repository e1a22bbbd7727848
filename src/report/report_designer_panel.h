#pragma once

#include "report_designer_model.h"

#include <QWidget>

#include <memory>

class DesignerSample;
class QAbstractButton;

namespace Ui
{
class ReportDesignerPanel;
}

/// The properties of what is selected; those of the page when nothing is.
class ReportDesignerPanel : public QWidget
{
    Q_OBJECT

public:
    ReportDesignerPanel(DesignerModel &model, DesignerSample &sample, QWidget *parent = nullptr);
    ~ReportDesignerPanel() override;

    /// Puts the cursor where the selected object says what it shows.
    void edit();

signals:
    void pictureWanted(); ///< another one for the selected object

private:
    void listChoices();
    void connectFlag(QAbstractButton *button, bool ReportObject::*member);
    void connectText();
    void connectPicture(); ///< and barcodes
    void connectFrame();
    void connectPlace();
    void connectPage();

    void showAll();
    void showObjects();
    /// Whether the selected objects are of these kinds only.
    bool areAll(std::initializer_list<ReportObject::Kind> kinds) const;
    void showObject(const ReportObject &object);
    void showText(const ReportObject &object);
    void showPicture(const ReportObject &object);
    void showBarcode(const ReportObject &object);
    void showFrame(const ReportObject &object);
    void showPage();
    void fillFields();

    void change(const QString &step, const std::function<void(ReportObject &)> &change);
    void changePage(const QString &step, const std::function<void(ReportPage &)> &change);
    void align(Qt::Alignment which, Qt::Alignment to);
    void chooseColour(const QString &title, QColor ReportObject::*colour);
    void resizePaper(QSizeF paper);

    std::unique_ptr<Ui::ReportDesignerPanel> ui;
    DesignerModel &m_model;
    DesignerSample &m_sample;
    bool m_isShowing = false; ///< the fields follow the model now, not the user
};
