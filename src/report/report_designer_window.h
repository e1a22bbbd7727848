#pragma once

#include "report_designer.h"
#include "report_designer_model.h"
#include "report_designer_sample.h"

#include <QDialog>

#include <memory>
#include <optional>

class ReportCanvas;
class ReportDesignerPanel;

namespace Ui
{
class ReportDesignerWindow;
}

/// Edits a label. What was opened stays open until it is closed here: unsaved changes to a file are
/// asked about.
class ReportDesignerWindow : public QDialog
{
    Q_OBJECT

public:
    ReportDesignerWindow(const DesignedReport &start, ReportSource &sample,
                         QWidget *parent = nullptr);
    ~ReportDesignerWindow() override;

    DesignedReport designed() const;

    void reject() override;

private:
    void connectActions();
    void connectNewObjects();
    void connectClipboard();
    void listChoices();
    void showActions();
    void showZoom();

    void create();
    void open();
    bool save();
    bool saveAs();
    bool saveTo(const QString &fileName);
    /// Whether to go on; the changes are saved or given up then.
    bool changesMayGo();
    void preview();

    void addObject(ReportObject object);
    void addSymbol();
    void addPicture();
    void replacePicture();
    /// The bytes of a picture that the user chooses; empty when there is none.
    QByteArray choosePicture();
    void copy();

    std::unique_ptr<Ui::ReportDesignerWindow> ui;
    DesignerSample m_sample;
    DesignerModel m_model;
    QString m_fileName;
    QString m_folder;       ///< for the first file
    ReportTemplate m_saved; ///< what the file has
    /// Goes on when the window closes, as long as a new template has no file.
    std::optional<DesignedReport> m_beforeNew;
    ReportCanvas *m_canvas;
    ReportDesignerPanel *m_panel;
};
