/*
 * Ties the model of a label to the canvas, the property panel and the actions of the window.
 * Actions change the model or the view; the model's signals then bring buttons, note and title up
 * to date through showActions(). m_fileName, m_saved and m_beforeNew together say where the label
 * came from and what closing gives back, so create(), open() and saveTo() have to keep them in
 * step with the model. Whatever would drop changes asks changesMayGo() first. designReport() runs
 * the window and returns what designed() says.
 */
#include "report_designer_window.h"
#include "ui_report_designer_window.h"

#include "cover_window.h"
#include "dialogs.h"
#include "filled_objects.h"
#include "report_canvas.h"
#include "report_designer_panel.h"
#include "report_output.h"
#include "template_dialogs.h"
#include "whole_file.h"

#include <QFileInfo>
#include <QImage>
#include <QScrollBar>

#include <cmath>

namespace
{
using Kind = ReportObject::Kind;

// Percent; showZoom() looks the rounded zoom of the canvas up among these.
constexpr int zooms[] = {100, 150, 200, 300, 400, 600, 800};
// Millimetres; 0 stands for moving freely.
constexpr double steps[] = {0, 0.1, 0.5, 1, 2, 5};
// Compared with == in listChoices(), so it has to be one of the steps exactly.
constexpr double usualStep = 0.5;
constexpr double pasteShift = 2; // mm, so that a copy can be told from its original

/// Stays when the designer is closed: objects go from one template to another.
QList<ReportObject> &copiedObjects()
{
    // One list for the whole process, shared by every designer window.
    static QList<ReportObject> objects;
    return objects;
}
} // namespace

ReportDesignerWindow::ReportDesignerWindow(const DesignedReport &start, ReportSource &sample,
                                           QWidget *parent)
    : QDialog(parent)
    , ui(std::make_unique<Ui::ReportDesignerWindow>())
    , m_sample(sample)
    , m_model(start.layout)
    , m_fileName(start.fileName)
    , m_folder(start.folder)
    , m_saved(start.layout)
{
    // Registers the icons before setupUi() builds the form that may use them.
    Q_INIT_RESOURCE(report_designer_icons);
    ui->setupUi(this);
    coverWindow(*this, parent);
    // Replaces the flags of a dialog, so that the window can be minimised and maximised like a
    // main window.
    setWindowFlags(Qt::Window | Qt::WindowTitleHint | Qt::WindowSystemMenuHint |
                   Qt::WindowMinMaxButtonsHint | Qt::WindowCloseButtonHint);
    m_canvas = new ReportCanvas(m_model, m_sample, this);
    ui->lCanvasFrame->addWidget(m_canvas);
    m_panel = new ReportDesignerPanel(m_model, m_sample, this);
    ui->saPanel->setWidget(m_panel);
    // The room for the scroll bar is added in advance, so that the panel still has its minimum
    // width when the bar appears.
    const int scrollBar = ui->saPanel->verticalScrollBar()->sizeHint().width();
    ui->saPanel->setFixedWidth(
        std::max(fontMetrics().averageCharWidth() * 59, m_panel->minimumWidth() + scrollBar));
    // Without a record the sample shows names anyway, and there is nothing to switch.
    ui->chNames->setVisible(m_sample.hasRecord());

    // The lists are filled before their signals are connected, so filling them does not reach the
    // canvas.
    listChoices();
    connectActions();
    connectNewObjects();
    connectClipboard();
    connect(&m_model, &DesignerModel::changed, this, &ReportDesignerWindow::showActions);
    connect(&m_model, &DesignerModel::selectionChanged, this, &ReportDesignerWindow::showActions);
    connect(m_canvas, &ReportCanvas::zoomChanged, this, &ReportDesignerWindow::showZoom);
    connect(m_canvas, &ReportCanvas::editRequested, m_panel, &ReportDesignerPanel::edit);
    connect(m_panel, &ReportDesignerPanel::pictureWanted, this,
            &ReportDesignerWindow::replacePicture);
    // No signal has come yet, so the first state is shown by hand.
    showActions();
    showZoom();
    m_canvas->setFocus();
}

ReportDesignerWindow::~ReportDesignerWindow() = default;

DesignedReport ReportDesignerWindow::designed() const
{
    // While a new label has no file, the result is the one from before it, and the new one is
    // dropped. The value_or() argument names no folder, only the layout and its file.
    return m_beforeNew.value_or(DesignedReport{m_model.layout(), m_fileName});
}

void ReportDesignerWindow::listChoices()
{
    for (const double step : steps) {
        ui->cbStep->addItem(step > 0 ? locale().toString(step) + " мм" : QString("Свободно"), step);
        // The item just added is the last one, hence count() - 1.
        if (step == usualStep)
            ui->cbStep->setCurrentIndex(ui->cbStep->count() - 1);
    }
    // Index 0 carries no data; connectActions() and showZoom() know it by its place, so it has to
    // stay first.
    ui->cbZoom->addItem("Вся этикетка");
    for (const int zoom : zooms)
        ui->cbZoom->addItem(QString("%1 %").arg(zoom), zoom);
    ui->cbZoom->addItem("100 %"); // any other zoom shows here
}

void ReportDesignerWindow::connectActions()
{
    connect(ui->acNew, &QAction::triggered, this, &ReportDesignerWindow::create);
    connect(ui->acOpen, &QAction::triggered, this, &ReportDesignerWindow::open);
    connect(ui->acSave, &QAction::triggered, this, &ReportDesignerWindow::save);
    connect(ui->acSaveAs, &QAction::triggered, this, &ReportDesignerWindow::saveAs);
    connect(ui->acPreview, &QAction::triggered, this, &ReportDesignerWindow::preview);
    connect(ui->acUndo, &QAction::triggered, &m_model, &DesignerModel::undo);
    connect(ui->acRedo, &QAction::triggered, &m_model, &DesignerModel::redo);

    connect(ui->acFront, &QAction::triggered, &m_model, &DesignerModel::bringToFront);
    connect(ui->acBack, &QAction::triggered, &m_model, &DesignerModel::sendToBack);
    // With nothing selected the panel shows the page, so the selection is cleared before the
    // cursor goes there.
    connect(ui->acPage, &QAction::triggered, this, [this] {
        m_model.select({});
        m_panel->edit();
    });

    // The sample sends no signal of its own, so the canvas is told to draw again.
    connect(ui->chNames, &QCheckBox::toggled, this, [this](bool names) {
        m_sample.showNames(names);
        m_canvas->refresh();
    });
    connect(ui->cbStep, &QComboBox::currentIndexChanged, this,
            [this] { m_canvas->setStep(ui->cbStep->currentData().toDouble()); });
    // activated comes only from the user's choice. With currentIndexChanged, the index that
    // showZoom() sets would come back to the canvas as a new zoom. The last item has no data, so
    // choosing it changes nothing.
    connect(ui->cbZoom, &QComboBox::activated, this, [this](int index) {
        if (index == 0)
            m_canvas->fitLabel();
        else if (ui->cbZoom->currentData().isValid())
            m_canvas->setZoom(ui->cbZoom->currentData().toInt() / 100.0);
    });
}

void ReportDesignerWindow::connectNewObjects()
{
    connect(ui->acText, &QAction::triggered, this, [this] {
        ReportObject text;
        text.text = "Новый текст";
        text.place = {0, 0, 25, 5};
        addObject(text);
        // addObject() has just given the focus to the canvas; this moves it on, so that the user
        // can type the text at once.
        m_panel->edit();
    });
    connect(ui->acBarcode, &QAction::triggered, this, [this] {
        ReportObject barcode;
        barcode.kind = Kind::Barcode;
        barcode.name = FilledObjects::barcode;
        barcode.text = "2900000000018";
        barcode.place = {0, 0, 25, 12};
        barcode.fitsItsPlace = true;
        addObject(barcode);
    });
    connect(ui->acLine, &QAction::triggered, this, [this] {
        ReportObject line;
        line.kind = Kind::Line;
        line.place = {0, 0, 20, 0};
        addObject(line);
    });
    connect(ui->acFrame, &QAction::triggered, this, [this] {
        ReportObject frame;
        frame.kind = Kind::Shape;
        frame.place = {0, 0, 20, 10};
        addObject(frame);
    });
    connect(ui->acPicture, &QAction::triggered, this, &ReportDesignerWindow::addPicture);
    connect(ui->acSymbol, &QAction::triggered, this, &ReportDesignerWindow::addSymbol);
}

void ReportDesignerWindow::connectClipboard()
{
    connect(ui->acDelete, &QAction::triggered, &m_model, &DesignerModel::removeSelected);
    connect(ui->acCopy, &QAction::triggered, this, &ReportDesignerWindow::copy);
    connect(ui->acCut, &QAction::triggered, this, [this] {
        // Copying comes first, as the removed objects could no longer be taken from the selection.
        copy();
        m_model.removeSelected();
    });
    connect(ui->acPaste, &QAction::triggered, this, [this] {
        m_model.add(copiedObjects(), {pasteShift, pasteShift});
    });
    // Goes past copiedObjects(), so what was copied before can still be pasted.
    connect(ui->acDuplicate, &QAction::triggered, this, [this] {
        m_model.add(m_model.selectedObjects(), {pasteShift, pasteShift});
    });
    connect(ui->acSelectAll, &QAction::triggered, &m_model, &DesignerModel::selectAll);
    // In a text field these keys belong to the text.
    for (QAction *action :
         {ui->acCut, ui->acCopy, ui->acPaste, ui->acDuplicate, ui->acDelete, ui->acSelectAll}) {
        // The shortcut works only while the focus is in a widget that has the action, or in a
        // child of it. That is why the actions are also added to the canvas.
        action->setShortcutContext(Qt::WidgetWithChildrenShortcut);
        m_canvas->addAction(action);
    }
    // The context of these two is left as it is.
    m_canvas->addActions({ui->acFront, ui->acBack});
}

// Runs on each change of the model or the selection, and from copy(). It works everything out anew
// from the current state, so it may be called at any time.
void ReportDesignerWindow::showActions()
{
    const bool hasSelection = !m_model.selection().isEmpty();
    for (QAction *action :
         {ui->acCut, ui->acCopy, ui->acDuplicate, ui->acDelete, ui->acFront, ui->acBack})
        action->setEnabled(hasSelection);
    // Objects copied in an earlier window count as well, so pasting can be possible from the
    // start.
    ui->acPaste->setEnabled(!copiedObjects().isEmpty());
    ui->acUndo->setEnabled(m_model.canUndo());
    ui->acRedo->setEnabled(m_model.canRedo());
    // A label without a file can be saved even when unchanged, which is how a built-in one gets
    // into a file.
    ui->acSave->setEnabled(m_model.isModified() || m_fileName.isEmpty());
    ui->lbNote->setVisible(m_fileName.isEmpty() && m_model.isModified());
    ui->lbNote->setToolTip(m_beforeNew
                               ? u"Новая этикетка пропадёт, если не сохранить её в файл"_qs
                               : u"Без файла изменения действуют до выхода из программы"_qs);
    // A built-in label has no file name, and the title then goes without the dash.
    const QString name = m_beforeNew ? u"Новая"_qs : QFileInfo(m_fileName).fileName();
    // Qt puts the mark for unsaved changes in place of [*], as setWindowModified() tells it.
    setWindowTitle("Редактор этикетки" + (name.isEmpty() ? name : " - " + name) + "[*]");
    setWindowModified(m_model.isModified());
}

void ReportDesignerWindow::showZoom()
{
    // The canvas counts in fractions: 1.5 becomes 150 and is found in the list. 1.37 becomes 137,
    // findData() gives -1, and the last item is renamed to "137 %" and chosen.
    const int zoom = int(std::lround(m_canvas->zoom() * 100));
    const int last = ui->cbZoom->count() - 1;
    const int known = m_canvas->fitsLabel() ? 0 : ui->cbZoom->findData(zoom);
    ui->cbZoom->setItemText(last, QString("%1 %").arg(zoom));
    ui->cbZoom->setCurrentIndex(known < 0 ? last : known);
}

void ReportDesignerWindow::create()
{
    if (!changesMayGo())
        return;
    // Kept only the first time: a second new label in a row must not replace the one to go back
    // to. With a file, what the file has is kept, as the changes were saved or given up above;
    // without one, the changes stay.
    if (!m_beforeNew)
        m_beforeNew = {m_fileName.isEmpty() ? m_model.layout() : m_saved, m_fileName};
    // Saving asks for a name from now on. The name is cleared before the model opens the sheet,
    // since showActions() reads it when the model reports a change.
    m_fileName.clear();
    ReportPage sheet;
    // A4 upright, in mm, with margins of 10 on each side and no bands.
    sheet.paper = {210, 297};
    sheet.left = sheet.top = sheet.right = sheet.bottom = 10;
    m_model.open({{sheet}, {}});
}

void ReportDesignerWindow::open()
{
    if (!changesMayGo())
        return;
    // Nothing has been dropped yet, even if the user gave the changes up: cancelling here or
    // failing to load leaves the label as it was.
    const QString chosen = askForLabelTemplate(this, QFileInfo(m_fileName).path());
    if (chosen.isEmpty())
        return;
    const std::optional<ReportTemplate> layout = loadLabelTemplate(this, chosen);
    if (!layout)
        return;
    m_fileName = chosen;
    // The opened file is now the result, and a new label without a file is forgotten.
    m_beforeNew.reset();
    m_saved = *layout;
    m_model.open(*layout);
}

bool ReportDesignerWindow::save()
{
    return m_fileName.isEmpty() ? saveAs() : saveTo(m_fileName);
}

bool ReportDesignerWindow::saveAs()
{
    // The first file is offered in m_folder, later ones beside the current file. A cancelled
    // dialog gives no names and so false, which also stops whatever asked changesMayGo().
    const QStringList chosen =
        Dialogs::instance()
            .saveFile(this,
                      {.title = "Сохранение макета этикетки",
                       .folder = m_fileName.isEmpty() ? m_folder : QFileInfo(m_fileName).path(),
                       .fileName = m_fileName.isEmpty() ? QString("Этикетка")
                                                        : QFileInfo(m_fileName).fileName(),
                       .filters = {templateFilter},
                       .suffix = "fr3"})
            .names;
    return !chosen.isEmpty() && saveTo(chosen.first());
}

bool ReportDesignerWindow::saveTo(const QString &fileName)
{
    // It may be a template all the same, only damaged or of a kind not known here.
    if (QFileInfo(fileName).size() > 0 && !loadTemplate(fileName)) {
        // Only a file that has content and cannot be loaded gets here; a missing or empty one is
        // simply written.
        showError(this, "В файле не макет этикетки, или он повреждён. Он не будет заменён, "
                        "сохраните этикетку под другим именем\n" +
                            fileName);
        return false;
    }
    // On failure nothing below runs, so the label keeps its old name and still counts as modified.
    if (!saveTemplate(m_model.layout(), fileName)) {
        showError(this, "Не удалось записать файл\n" + fileName);
        return false;
    }
    m_fileName = fileName;
    // The new label has a file now, so designed() returns it instead of the one from before.
    m_beforeNew.reset();
    m_saved = m_model.layout();
    m_model.setSaved();
    return true;
}

// Discarding changes nothing by itself: the caller has to replace the layout or go back to
// m_saved.
bool ReportDesignerWindow::changesMayGo()
{
    if (!m_model.isModified())
        return true;
    const auto answer = askToSave(
        this, m_beforeNew ? u"Сохранить новую этикетку в файл?"_qs
              : m_fileName.isEmpty()
                  ? QString("Изменения этикетки действуют только до выхода из программы. Сохранить "
                            "этикетку в файл?")
                  : "Сохранить изменения в файле «" + QFileInfo(m_fileName).fileName() + "»?");
    // A file dialog that was cancelled or a file that could not be written means not to go on, or
    // the changes would be lost.
    if (answer == QMessageBox::Save)
        return save();
    // Any answer but these two keeps the window as it is.
    return answer == QMessageBox::Discard;
}

/// Also what the window's frame calls. The changes to a built-in layout stay without a file.
void ReportDesignerWindow::reject()
{
    if (!changesMayGo())
        return;
    // Still modified here means given up. The layout of the file comes back, because designed()
    // reads the model. A new label needs no such step, as m_beforeNew is returned in its place.
    if (!m_fileName.isEmpty() && m_model.isModified())
        m_model.open(m_saved);
    QDialog::reject();
}

void ReportDesignerWindow::preview()
{
    const QString title =
        m_fileName.isEmpty() ? QString("Этикетка") : QFileInfo(m_fileName).completeBaseName();
    // A copy, so that the canvas goes on showing names if it did. Without a record
    // showNames(false) has no effect, and the preview shows names too.
    DesignerSample label = m_sample;
    label.showNames(false);
    showReportPreview(this, PreparedReport(m_model.layout(), label), {title, {}}, {});
}

void ReportDesignerWindow::addObject(ReportObject object)
{
    // Only the size of the given place counts; the corner is chosen by the model.
    object.place.moveTo(m_model.freePlace(object.place.size()));
    m_model.add({object});
    m_canvas->setFocus();
}

/// There is one on each label: where it is already, it is selected.
void ReportDesignerWindow::addSymbol()
{
    // Found by its name alone, whatever its kind; the first one is taken.
    for (const ObjectRef ref : m_model.objects()) {
        if (m_model.object(ref).name == FilledObjects::symbol) {
            m_model.select({ref});
            m_canvas->setFocus();
            return;
        }
    }
    ReportObject symbol;
    symbol.kind = Kind::Picture;
    symbol.name = FilledObjects::symbol;
    symbol.place = {0, 0, 20, 20};
    addObject(symbol);
}

QByteArray ReportDesignerWindow::choosePicture()
{
    const QStringList chosen =
        Dialogs::instance()
            .openFile(this, {.title = "Выбор картинки",
                             .filters = {"Картинки (*.png *.jpg *.jpeg *.bmp)"}})
            .names;
    if (chosen.isEmpty())
        return {};
    // A file that cannot be read gives no bytes, and no bytes make no image, so both failures end
    // in the same message.
    const QByteArray bytes = readWholeFile(chosen.first()).value_or(QByteArray());
    if (QImage::fromData(bytes).isNull()) {
        showError(this, "Не удалось прочитать картинку\n" + chosen.first());
        return {};
    }
    // The bytes of the file itself, not the decoded image, go into the object.
    return bytes;
}

void ReportDesignerWindow::addPicture()
{
    ReportObject picture;
    picture.kind = Kind::Picture;
    picture.picture = choosePicture();
    if (picture.picture.isEmpty())
        return;
    constexpr double largest = 15; // mm
    // Pixels serve only as proportions: 300 x 200 becomes 15 x 10 mm. Small pictures are enlarged
    // in the same way.
    const QSizeF size = QImage::fromData(picture.picture).size();
    picture.place = {{}, size.scaled(largest, largest, Qt::KeepAspectRatio)};
    addObject(picture);
}

void ReportDesignerWindow::replacePicture()
{
    const QByteArray picture = choosePicture();
    // The place is not touched, so another picture has to do with the room of the old one.
    if (!picture.isEmpty())
        m_model.changeSelected({}, [&](ReportObject &object) { object.picture = picture; });
}

void ReportDesignerWindow::copy()
{
    copiedObjects() = m_model.selectedObjects();
    // Copying does not change the model, so no signal would enable pasting.
    showActions();
}

DesignedReport designReport(QWidget *parent, const DesignedReport &start, ReportSource &sample)
{
    ReportDesignerWindow window(start, sample, parent);
    // The code that exec() returns is not needed: designed() already tells a kept label from a
    // dropped one.
    window.exec();
    return window.designed();
}
