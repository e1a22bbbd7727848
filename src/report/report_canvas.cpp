/*
 * Shows one page of a label template on scrollable, zoomable paper and turns mouse and key input
 * into changes of its objects. Changes go to the DesignerModel by place(); the model's changed()
 * leads to refresh(), which plans the bands anew and builds the PreparedReport that paintEvent()
 * draws. Objects lie in millimetres from their band's corner; placeOnPaper() makes that
 * millimetres on the paper, and view() makes those pixels. A drag runs from press(), which notes
 * the places as they were, through mouseMoveEvent(), which works from these notes, to
 * mouseReleaseEvent(), which ends the step.
 */
#include "report_canvas.h"

#include "prepared_report.h"
#include "report_designer_sample.h"
#include "report_layout.h"
#include "report_painter.h"

#include <QApplication>
#include <QKeyEvent>
#include <QPainter>
#include <QPainterPath>
#include <QScrollBar>

#include <algorithm>
#include <cmath>

namespace
{
// Pixels a millimetre. scaleTo() holds m_scale between these two, so it never becomes zero where
// pixels are divided by it.
constexpr double leastScale = 1;
constexpr double largestScale = 60;
constexpr int paperMargin = 24; // pixels around the paper
constexpr int handleSize = 8;
constexpr int nearby = 4; // pixels by which a line may be missed
constexpr double fineStep = 0.1;
const QColor selectionColour(31, 120, 184);
const QColor outlineColour(150, 165, 180);
const QColor gapColour(170, 185, 200); // between labels
const QColor faultColour(201, 64, 58);

// Corners stand before sides because edgesAt() takes the first hit: where handles overlap on a
// small object, the corner wins.
constexpr int allEdges[] = {
    ReportObject::Left | ReportObject::Top,
    ReportObject::Right | ReportObject::Bottom,
    ReportObject::Right | ReportObject::Top,
    ReportObject::Left | ReportObject::Bottom,
    ReportObject::Left,
    ReportObject::Right,
    ReportObject::Top,
    ReportObject::Bottom,
};

// Pixels a millimetre at zoom 1: 96 dots an inch give 96 / 25.4, about 3.78.
double realScale(const QWidget &widget)
{
    return widget.logicalDpiX() / 25.4;
}

QRectF handle(const QRectF &place, int edges)
{
    // A direction that `edges` does not name keeps the centre's coordinate: Left alone gives the
    // middle of the left side, Left with Top the corner. The size is in pixels and so does not
    // grow with the zoom.
    QPointF centre = place.center();
    if (edges & ReportObject::Left)
        centre.setX(place.left());
    if (edges & ReportObject::Right)
        centre.setX(place.right());
    if (edges & ReportObject::Top)
        centre.setY(place.top());
    if (edges & ReportObject::Bottom)
        centre.setY(place.bottom());
    return {centre - QPointF(handleSize, handleSize) / 2, QSizeF(handleSize, handleSize)};
}

/// A small or flat object has no room for all of them.
bool hasHandle(const QRectF &place, int edges)
{
    // Corners are neither across nor down, so an object with some height and width keeps all four.
    // A side's handle needs 24 pixels along its side, room for three handles of 8: an object 20
    // pixels high has none at the middle of its left and right sides. A level line has just its
    // two ends, as has an upright one.
    const bool isAcross = edges == ReportObject::Left || edges == ReportObject::Right;
    const bool isDown = edges == ReportObject::Top || edges == ReportObject::Bottom;
    if (place.height() < 1)
        return isAcross;
    if (place.width() < 1)
        return isDown;
    return !(isAcross && place.height() < 3 * handleSize) &&
           !(isDown && place.width() < 3 * handleSize);
}

bool passesBy(const QPainterPath &line, QPointF pixels)
{
    // The stroke is 8 pixels wide, 4 to either side of the line. The inside of a closed frame is
    // not part of it.
    QPainterPathStroker around;
    around.setWidth(2 * nearby);
    return around.createStroke(line).contains(pixels);
}

Qt::CursorShape cursorFor(int edges)
{
    switch (edges) {
    case ReportObject::Left:
    case ReportObject::Right:
        return Qt::SizeHorCursor;
    case ReportObject::Top:
    case ReportObject::Bottom:
        return Qt::SizeVerCursor;
    case ReportObject::Left | ReportObject::Top:
    case ReportObject::Right | ReportObject::Bottom:
        return Qt::SizeFDiagCursor;
    default:
        return Qt::SizeBDiagCursor;
    }
}
} // namespace

// The model and the sample are kept as references and must outlive the canvas.
ReportCanvas::ReportCanvas(DesignerModel &model, DesignerSample &sample, QWidget *parent)
    : QAbstractScrollArea(parent)
    , m_model(model)
    , m_sample(sample)
{
    setFocusPolicy(Qt::StrongFocus);
    setContextMenuPolicy(Qt::ActionsContextMenu);
    // Without tracking, moves would arrive only while a button is down, and showCursor() could not
    // announce handles and objects beforehand.
    viewport()->setMouseTracking(true);
    viewport()->setBackgroundRole(QPalette::Mid);
    connect(&model, &DesignerModel::changed, this, &ReportCanvas::refresh);
    // A new selection leaves the prepared report as it is, so painting again is enough.
    connect(&model, &DesignerModel::selectionChanged, viewport(), qOverload<>(&QWidget::update));
    // Fills m_bandCorners and m_report, which view() and paintEvent() use without checking.
    refresh();
}

// Stands here, where PreparedReport is a complete type: the header only declares it, and the
// unique_ptr must be able to delete it.
ReportCanvas::~ReportCanvas() = default;

double ReportCanvas::zoom() const
{
    return m_scale / realScale(*this);
}

void ReportCanvas::setZoom(double zoom)
{
    // Otherwise the next resize or refresh() would fit the label again and lose the chosen zoom.
    m_fits = false;
    scaleTo(zoom * realScale(*this), QRectF(viewport()->rect()).center());
}

void ReportCanvas::fitLabel()
{
    m_fits = true;
    constexpr int around = CanvasView::rulerSize + 2 * paperMargin;
    // On a sheet with several labels the first one is fitted, not the whole paper.
    QRectF label({}, m_model.page().paper);
    if (!m_otherLabels.isEmpty())
        label = {view().zero, labelSize(m_model.page())};
    // The tighter direction decides. A viewport 470 pixels wide less 70 for ruler and margins
    // gives a label of 100 mm 4 pixels a millimetre. The anchor does not matter, as the scroll
    // bars are set below.
    scaleTo(qMin((viewport()->width() - around) / label.width(),
                 (viewport()->height() - around) / label.height()),
            {});
    // How far the label's corner is from its wanted place just behind ruler and margin. It must be
    // worked out after scaleTo(), since view() depends on the new scale and scroll values.
    const QPointF corner =
        view().toScreen(label.topLeft()) -
        QPointF(CanvasView::rulerSize + paperMargin, CanvasView::rulerSize + paperMargin);
    horizontalScrollBar()->setValue(horizontalScrollBar()->value() + int(corner.x()));
    verticalScrollBar()->setValue(verticalScrollBar()->value() + int(corner.y()));
}

/// The point of the label under the anchor stays there.
void ReportCanvas::scaleTo(double scale, QPointF anchor)
{
    // Must be taken before m_scale changes, as view() reads it.
    const QPointF point = view().toPaper(anchor);
    m_scale = std::clamp(scale, leastScale, largestScale);
    // The new ranges come first because setValue() cuts its value to the range. Where the whole
    // paper fits, the range is 0 and the paper is centred, so the anchor cannot hold.
    updateScrollBars();
    const QPointF moved = view().toScreen(point) - anchor;
    horizontalScrollBar()->setValue(horizontalScrollBar()->value() + int(std::round(moved.x())));
    verticalScrollBar()->setValue(verticalScrollBar()->value() + int(std::round(moved.y())));
    viewport()->update();
    emit zoomChanged();
}

void ReportCanvas::updateScrollBars()
{
    const QSizeF paper = m_model.page().paper * m_scale;
    constexpr int around = CanvasView::rulerSize + 2 * paperMargin;
    const QSize area = viewport()->size();
    horizontalScrollBar()->setPageStep(area.width());
    // What does not fit can be scrolled: paper of 1000 pixels with 70 around it in a viewport of
    // 800 gives 270. Scrolled to the end, the margin of 24 shows behind the paper. The sum must
    // agree with the corner that view() calculates.
    horizontalScrollBar()->setRange(0, qMax(0, int(paper.width()) + around - area.width()));
    verticalScrollBar()->setPageStep(area.height());
    verticalScrollBar()->setRange(0, qMax(0, int(paper.height()) + around - area.height()));
    horizontalScrollBar()->setSingleStep(20);
    verticalScrollBar()->setSingleStep(20);
}

/// The paper stands in the middle as long as there is room around it.
CanvasView ReportCanvas::view() const
{
    constexpr int ruler = CanvasView::rulerSize;
    const QSizeF paper = m_model.page().paper * m_scale;
    const auto corner = [](double size, int area, int scrolled) {
        // Half the room beside the ruler, but no less than the margin: 400 pixels of paper in 622
        // leave 100 on either side, and the corner is at 122. Rounding puts the paper on whole
        // pixels.
        const double free = (area - ruler - size) / 2;
        return std::round(ruler + qMax<double>(paperMargin, free)) - scrolled;
    };
    CanvasView view;
    view.scale = m_scale;
    view.paper = {corner(paper.width(), viewport()->width(), horizontalScrollBar()->value()),
                  corner(paper.height(), viewport()->height(), verticalScrollBar()->value())};
    // Lengths are measured from the first repeating band; with none, zero stays at the paper's
    // corner.
    const QList<ReportBand> &bands = m_model.page().bands;
    for (int band = 0; band < bands.size(); ++band) {
        if (bands.at(band).repeats) {
            view.zero = m_bandCorners.at(band);
            break;
        }
    }
    return view;
}

void ReportCanvas::refresh()
{
    // Planned for a single record, as the designer shows one. m_reportPage becomes the page's
    // position in this plan, which is how PreparedReport::paint() counts, not the template's page
    // index. The loop counts on the plan holding the edited page.
    const QList<PlannedPage> pages = planPages(m_model.layout(), 1);
    m_reportPage = 0;
    while (pages.at(m_reportPage).page != m_model.pageIndex())
        ++m_reportPage;
    const ReportPage &page = m_model.page();
    // One corner for each band, so that a band's index is valid here too when the plan does not
    // place it; such a band lies at the page's left and top.
    m_bandCorners.fill({page.left, page.top}, page.bands.size());
    for (const PlacedBand &placed : pages.at(m_reportPage).bands)
        m_bandCorners[placed.band] = placed.corner;
    m_otherLabels.clear();
    constexpr int manyLabels = 500; // more than a sheet has
    // Enough records to fill a sheet show where its other labels lie. Record 0 is the label being
    // edited and is left out, and the search ends with the first sheet of this page.
    for (const PlannedPage &planned : planPages(m_model.layout(), manyLabels)) {
        if (planned.page != m_model.pageIndex())
            continue;
        for (const PlacedBand &placed : planned.bands) {
            if (placed.record > 0 && page.bands.at(placed.band).repeats)
                m_otherLabels.append({placed.corner, labelSize(page)});
        }
        break;
    }
    m_report = std::make_unique<PreparedReport>(m_model.layout(), m_sample);
    // Fitting in the middle of a drag would change m_scale, by which mouseMoveEvent() turns the
    // way from m_from into millimetres, and the object would jump away from the pointer.
    if (m_fits && m_drag == Drag::None)
        fitLabel();
    else
        updateScrollBars();
    viewport()->update();
}

QRectF ReportCanvas::placeOnPaper(ObjectRef ref) const
{
    // Normalized because a place may have a negative width or height, which the handles and hit
    // tests could not use.
    return m_model.object(ref).place.normalized().translated(m_bandCorners.at(ref.band));
}

QRectF ReportCanvas::selectedArea() const
{
    // Stays null when nothing is selected, which paintRulers() takes as nothing to mark.
    QRectF area;
    for (const ObjectRef ref : m_model.selection()) {
        const QRectF place = placeOnPaper(ref);
        // united() passes over lines, which have no area
        area = area.isNull()
                   ? place
                   : QRectF(QPointF(qMin(area.left(), place.left()), qMin(area.top(), place.top())),
                            QPointF(qMax(area.right(), place.right()),
                                    qMax(area.bottom(), place.bottom())));
    }
    return area;
}

/// What one sees there, the uppermost first, and then what is there without being seen.
QList<ObjectRef> ReportCanvas::objectsAt(QPointF pixels) const
{
    const CanvasView view = this->view();
    // prepend() turns the model's order round, so later objects come first. Those the sample does
    // not show follow after, and can still be reached by a click.
    QList<ObjectRef> hidden, found;
    for (const ObjectRef ref : m_model.objects()) {
        const ReportObject &object = m_model.object(ref);
        const QRectF place = view.toScreen(placeOnPaper(ref));
        // A frame may stand around the whole label.
        const bool isOutline =
            object.kind == ReportObject::Kind::Shape && !object.background.isValid();
        // A shape without background is hit near its line alone, so that a click inside a frame
        // reaches what stands there. Other objects are widened by 4 pixels, which gives flat ones
        // an area to hit.
        if (isOutline ? passesBy(outlineOf(object, place), pixels)
                      : place.adjusted(-nearby, -nearby, nearby, nearby).contains(pixels))
            (m_sample.shows(object) ? found : hidden).prepend(ref);
    }
    return found + hidden;
}

int ReportCanvas::edgesAt(QPointF pixels) const
{
    // Handles are painted for a single selected object, so they may be hit only then.
    if (m_model.selection().size() != 1)
        return 0;
    const QRectF place = view().toScreen(placeOnPaper(m_model.selection().first()));
    for (const int edges : allEdges) {
        // Two pixels more on each side make a handle of 8 pixels a target of 12.
        if (hasHandle(place, edges) && handle(place, edges).adjusted(-2, -2, 2, 2).contains(pixels))
            return edges;
    }
    return 0;
}

void ReportCanvas::paintEvent(QPaintEvent *)
{
    QPainter painter(viewport());
    const CanvasView view = this->view();
    const QSizeF paper = m_model.page().paper;
    const QRectF sheet = view.toScreen(QRectF(QPointF(), paper));
    painter.fillRect(sheet.translated(3, 3), QColor(0, 0, 0, 50));
    painter.fillRect(sheet, Qt::white);
    paintGrid(painter, view, paper);

    // The report holds the sample's record alone, so the sheet's other labels appear as empty
    // outlines.
    painter.setPen(gapColour);
    for (const QRectF &label : m_otherLabels)
        painter.drawRect(view.toScreen(label));

    painter.save();
    // Keeps what reaches beyond the paper from being drawn around it.
    painter.setClipRect(sheet);
    // After moving and scaling, the unit is a millimetre and the origin the paper's corner, as
    // PreparedReport::paint() expects. What follows restore() is drawn in pixels again.
    painter.translate(view.paper);
    painter.scale(view.scale, view.scale);
    m_report->paint(painter, m_reportPage);
    painter.restore();

    for (const ObjectRef ref : m_model.objects()) {
        const ReportObject &object = m_model.object(ref);
        // A text the sample cannot fully answer is marked also when its object would not be shown;
        // other hidden objects get no outline.
        const bool isFaulty = !m_sample.unanswered(object.text).isEmpty();
        painter.setPen(QPen(isFaulty ? faultColour : outlineColour, isFaulty ? 2 : 1, Qt::DotLine));
        if (isFaulty || m_sample.shows(object))
            painter.drawRect(view.toScreen(placeOnPaper(ref)));
    }

    const QList<ObjectRef> &selection = m_model.selection();
    painter.setPen(QPen(selectionColour, 2));
    for (const ObjectRef ref : selection)
        painter.drawRect(view.toScreen(placeOnPaper(ref)));
    if (selection.size() == 1) {
        painter.setPen(QPen(selectionColour, 1.5));
        // The white filling is set after the selection's outlines are drawn; set before, it would
        // cover the objects themselves.
        painter.setBrush(Qt::white);
        const QRectF place = view.toScreen(placeOnPaper(selection.first()));
        for (const int edges : allEdges) {
            if (hasHandle(place, edges))
                painter.drawRect(handle(place, edges));
        }
    }
    if (m_drag == Drag::Frame) {
        painter.setPen(QPen(selectionColour, 1, Qt::DashLine));
        painter.setBrush(QColor(31, 120, 184, 30));
        painter.drawRect(QRectF(m_from, m_to).normalized());
    }
    // Comes last, so that the rulers cover paper scrolled under them.
    paintRulers(painter, view, viewport()->size(), selectedArea());
}

void ReportCanvas::resizeEvent(QResizeEvent *)
{
    if (m_fits)
        fitLabel();
    else
        updateScrollBars();
}

void ReportCanvas::mousePressEvent(QMouseEvent *event)
{
    const bool isRight = event->button() == Qt::RightButton;
    if (event->button() != Qt::LeftButton && !isRight)
        return;
    const QList<ObjectRef> there = objectsAt(event->position());
    if (isRight) {
        // A right click on a selected object, even a covered one, keeps the whole selection for
        // the menu's actions. Elsewhere it selects the uppermost object, or nothing on empty
        // ground.
        const bool isSelected = std::any_of(there.begin(), there.end(), [this](ObjectRef ref) {
            return m_model.selection().contains(ref);
        });
        if (!isSelected)
            m_model.select(there.mid(0, 1));
        return;
    }
    press(event->position(), event->modifiers());
}

void ReportCanvas::press(QPointF pixels, Qt::KeyboardModifiers modifiers)
{
    m_from = m_to = pixels;
    // Closes the step before, so that the drag is not added to it. Escape relies on this when it
    // takes a drag back with one undo().
    m_model.endStep();
    // Handles go before objects: one that lies over another object resizes and does not select.
    m_edges = edgesAt(pixels);
    m_drag = Drag::Pressed;
    if (!m_edges) {
        const QList<ObjectRef> there = objectsAt(pixels);
        QList<ObjectRef> selection = m_model.selection();
        // An object that is selected keeps the mouse, also where it lies under others.
        const auto held = std::find_if(there.begin(), there.end(),
                                       [&](ObjectRef ref) { return selection.contains(ref); });
        if (there.isEmpty()) {
            m_drag = Drag::Frame;
            if (!(modifiers & (Qt::ControlModifier | Qt::ShiftModifier)))
                selection.clear();
        } else if (modifiers & (Qt::ControlModifier | Qt::ShiftModifier)) {
            // With Ctrl or Shift a click adds the uppermost object or takes it out.
            if (!selection.removeOne(there.first()))
                selection.append(there.first());
        } else if (modifiers & Qt::AltModifier) {
            // Alt goes down through the pile and starts again at its end: of three objects, after
            // index 1 comes 2, and after 2 comes 3 % 3 = 0. With none of them selected it begins
            // at 0.
            const qsizetype next = held == there.end() ? 0 : held - there.begin() + 1;
            selection = {there.at(next % there.size())};
        } else if (held == there.end()) {
            // Reached when nothing here is selected yet. A plain click on a selected object
            // changes nothing, so that several can be dragged together.
            selection = {there.first()};
        }
        m_model.select(selection);
    }
    // Read back after select(), and the places in the same order. Moves are reckoned from these,
    // not from the last position, so that snapping errors do not add up.
    m_held = m_model.selection();
    m_areaBefore = selectedArea();
    m_placesBefore.clear();
    for (const ObjectRef ref : std::as_const(m_held))
        m_placesBefore.append(m_model.object(ref).place);
}

void ReportCanvas::mouseMoveEvent(QMouseEvent *event)
{
    if (m_drag == Drag::None) {
        showCursor(event->position());
        return;
    }
    m_to = event->position();
    // Keys work meanwhile too, and may have selected, added or removed objects.
    if (m_drag != Drag::Frame && m_model.selection() != m_held) {
        m_drag = Drag::None;
        return;
    }
    if (m_drag == Drag::Frame) {
        viewport()->update();
        return;
    }
    if (m_drag == Drag::Pressed) {
        // A hand that trembles while clicking must not move anything. There are no places when a
        // click with Ctrl has just taken out the last selected object.
        if ((m_to - m_from).manhattanLength() < QApplication::startDragDistance() / 2 ||
            m_placesBefore.isEmpty())
            return;
        m_drag = m_edges ? Drag::Resize : Drag::Move;
    }

    // Alt lets go of the grid while it is held.
    const double step = event->modifiers() & Qt::AltModifier ? 0 : m_step;
    QPointF by = (m_to - m_from) / m_scale;
    if (m_drag == Drag::Move) {
        // The corner of the object selected last goes to the grid, and the others move by the same
        // distance, so their spacing stays. The limit of the paper is applied after snapping and
        // therefore wins over the grid.
        const QPointF corner = m_placesBefore.last().topLeft();
        by = QPointF(snapped(corner.x() + by.x(), step), snapped(corner.y() + by.y(), step)) -
             corner;
        by = insidePaper(by, m_areaBefore);
    }
    // Objects find their old places by order alone, so changeSelected() has to visit them as
    // selection() lists them. That the selection is still m_held was checked above.
    qsizetype index = 0;
    place("drag", [&](const QRectF &) {
        const QRectF &before = m_placesBefore.at(index++);
        return m_drag == Drag::Move ? before.translated(by)
                                    : withEdgesMoved(before, m_edges, by, step);
    });
}

void ReportCanvas::mouseReleaseEvent(QMouseEvent *event)
{
    if (event->button() != Qt::LeftButton)
        return;
    // The drag is over before the model is told anything, so a refresh() from here on may fit the
    // label again.
    const Drag drag = std::exchange(m_drag, Drag::None);
    m_model.endStep();
    if (drag == Drag::Frame) {
        const QRectF frame = QRectF(m_from, m_to).normalized();
        const CanvasView view = this->view();
        QList<ObjectRef> selection = m_model.selection();
        for (const ObjectRef ref : m_model.objects()) {
            // Objects must lie wholly inside the frame. They join what press() left selected,
            // which is the earlier selection if Ctrl or Shift was held.
            if (frame.contains(view.toScreen(placeOnPaper(ref))) && !selection.contains(ref))
                selection.append(ref);
        }
        m_model.select(selection);
        // Removes the dashed frame also when the selection stays the same.
        viewport()->update();
    }
    showCursor(event->position());
}

void ReportCanvas::mouseDoubleClickEvent(QMouseEvent *event)
{
    // Qt sends this event in place of the second press, so the press has to be handled here.
    mousePressEvent(event);
    if (event->button() == Qt::LeftButton && !m_model.selection().isEmpty())
        emit editRequested();
}

void ReportCanvas::showCursor(QPointF pixels)
{
    // Same precedence as in press(): the cursor tells what a click would do.
    if (const int edges = edgesAt(pixels))
        viewport()->setCursor(cursorFor(edges));
    else
        viewport()->setCursor(objectsAt(pixels).isEmpty() ? Qt::ArrowCursor : Qt::SizeAllCursor);
}

void ReportCanvas::wheelEvent(QWheelEvent *event)
{
    if (!(event->modifiers() & Qt::ControlModifier)) {
        QAbstractScrollArea::wheelEvent(event);
        return;
    }
    m_fits = false;
    // One notch of a usual wheel is 120 and scales by 1.2; two give 1.44, and one back divides by
    // 1.2. Finer devices send parts of it. The point under the pointer stays.
    scaleTo(m_scale * std::pow(1.2, event->angleDelta().y() / 120.0), event->position());
    event->accept();
}

QPointF ReportCanvas::insidePaper(QPointF by, const QRectF &area) const
{
    const QSizeF paper = m_model.page().paper;
    // An area from 10 to 30 on paper 100 wide may move by -10 to 70. The zeros keep the lower
    // bound from passing the upper, as std::clamp demands, when the area already sticks out: from
    // -5 to 30 the bounds are 0 and 70, so it can come back but not go further out.
    return {std::clamp(by.x(), qMin(0.0, -area.left()), qMax(0.0, paper.width() - area.right())),
            std::clamp(by.y(), qMin(0.0, -area.top()), qMax(0.0, paper.height() - area.bottom()))};
}

void ReportCanvas::place(const QString &step, const std::function<QRectF(const QRectF &)> &change)
{
    m_model.changeSelected(step,
                           [&](ReportObject &object) { object.place = change(object.place); });
}

/// Tab goes from object to object, and leaves the label after the last one.
bool ReportCanvas::event(QEvent *event)
{
    // Tab is caught here because QWidget::event() uses it to change the focus before
    // keyPressEvent() would see it.
    if (event->type() == QEvent::KeyPress) {
        const int key = static_cast<QKeyEvent *>(event)->key();
        const int direction = key == Qt::Key_Tab ? 1 : key == Qt::Key_Backtab ? -1 : 0;
        const QList<ObjectRef> objects = m_model.objects();
        if (direction != 0 && !objects.isEmpty()) {
            const ObjectRef last = direction > 0 ? objects.last() : objects.first();
            // With the last object alone selected, the key goes on to the base class and the focus
            // leaves. Going backwards, the first object is the last.
            if (m_model.selection() != QList{last}) {
                nextObject(direction);
                return true;
            }
        }
    }
    return QAbstractScrollArea::event(event);
}

void ReportCanvas::nextObject(int direction)
{
    const QList<ObjectRef> objects = m_model.objects();
    qsizetype index = direction > 0 ? 0 : objects.size() - 1;
    // Goes on from the object selected last. Needs at least one object, which event() ensures;
    // std::clamp stops at either end.
    if (!m_model.selection().isEmpty())
        index = objects.indexOf(m_model.selection().last()) + direction;
    m_model.select({objects.at(std::clamp<qsizetype>(index, 0, objects.size() - 1))});
}

void ReportCanvas::keyPressEvent(QKeyEvent *event)
{
    QPointF direction;
    switch (event->key()) {
    case Qt::Key_Left:
        direction = {-1, 0};
        break;
    case Qt::Key_Right:
        direction = {1, 0};
        break;
    case Qt::Key_Up:
        direction = {0, -1};
        break;
    case Qt::Key_Down:
        direction = {0, 1};
        break;
    case Qt::Key_Escape:
        // Pressed and Frame have changed no object, so there is nothing to undo for them. m_drag
        // is reset first, as refresh() does not fit the label during a drag.
        if (m_drag == Drag::Move || m_drag == Drag::Resize) {
            m_drag = Drag::None;
            m_model.undo();
            return;
        }
        if (!m_model.selection().isEmpty()) {
            m_model.select({});
            return;
        }
        break;
    default:
        break;
    }
    // Without a selection the arrow keys scroll, by way of the base class.
    if (direction.isNull() || m_model.selection().isEmpty()) {
        QAbstractScrollArea::keyPressEvent(event);
        return;
    }
    // The next mouse move would overwrite a key's change, since it starts from m_placesBefore.
    if (m_drag != Drag::None)
        return;

    // With a step of 0 the arrows would do nothing, so they then move by the fine step too.
    const bool isFine = event->modifiers() & Qt::ControlModifier || m_step <= 0;
    const QPointF by = direction * (isFine ? fineStep : m_step);
    // A key held down repeats into the same step, and one undo takes all of it back; a new press
    // begins another.
    if (!event->isAutoRepeat())
        m_model.endStep();
    if (event->modifiers() & Qt::ShiftModifier) {
        constexpr int edges = ReportObject::Right | ReportObject::Bottom;
        // Step 0 turns snapping off, which would otherwise swallow the fine step of 0.1.
        place("resize", [&](const QRectF &before) { return withEdgesMoved(before, edges, by, 0); });
    } else {
        const QPointF inside = insidePaper(by, selectedArea());
        place("move", [&](const QRectF &before) { return before.translated(inside); });
    }
}
