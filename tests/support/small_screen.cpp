#include "small_screen.h"

#include <QAbstractSpinBox>
#include <QApplication>
#include <QCheckBox>
#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QScrollArea>
#include <QScrollBar>
#include <QTabWidget>
#include <QTest>

namespace
{
/// The layouts follow after several events.
void settle()
{
    for (int i = 0; i < 4; ++i)
        QCoreApplication::processEvents();
}

class Inspection
{
public:
    explicit Inspection(QWidget &window)
        : m_window(window)
    {
    }

    void lookAtAll()
    {
        lookAtPage("");
        for (auto *tabs : m_window.findChildren<QTabWidget *>()) {
            for (int i = 0; i < tabs->count(); ++i) {
                if (!tabs->isTabVisible(i))
                    continue;
                tabs->setCurrentIndex(i);
                lookAtPage(tabs->tabText(i));
            }
            tabs->setCurrentIndex(0);
        }
    }
    const QStringList &faults() const { return m_faults; }

private:
    template <typename Widget>
    QList<Widget *> shown() const
    {
        QList<Widget *> found = m_window.findChildren<Widget *>();
        found.removeIf([](const Widget *widget) { return !widget->isVisible(); });
        return found;
    }

    /// In each state that the page's choices give it.
    void lookAtPage(const QString &page)
    {
        look(page);
        savePicture(page);
        for (auto *box : shown<QCheckBox>()) {
            box->click();
            look(page + ", " + box->text());
            if (box->isVisible())
                box->click();
        }
        for (auto *list : shown<QComboBox>()) {
            const int before = list->currentIndex();
            const int entries = list->isEnabled() ? std::min(list->count(), 30) : 0;
            for (int i = 0; i < entries; ++i) {
                choose(*list, i);
                look(page + ", " + list->currentText());
            }
            if (entries > 0)
                choose(*list, before);
        }
    }

    static void choose(QComboBox &list, int entry)
    {
        list.setCurrentIndex(entry);
        emit list.activated(entry);
    }

    void look(const QString &where)
    {
        settle();
        const auto add = [&](const QWidget *widget, const QString &text) {
            if (!std::exchange(m_known[widget], true))
                m_faults << widget->objectName() + " (" + text + ") on " + where;
        };
        const auto isNarrow = [](const QWidget *widget) {
            return widget->width() < widget->sizeHint().width();
        };
        for (const auto *label : shown<QLabel>()) {
            if (label->text().isEmpty())
                continue;
            if (label->wordWrap() ? label->height() < label->heightForWidth(label->width())
                                  : isNarrow(label))
                add(label, label->text());
        }
        for (const auto *button : shown<QAbstractButton>()) {
            if (!button->text().isEmpty() && isNarrow(button))
                add(button, button->text());
        }
        for (const auto *box : shown<QAbstractSpinBox>()) {
            if (isNarrow(box))
                add(box, box->text());
        }
        for (const auto *field : shown<QLineEdit>()) {
            // Numbers are seen whole; names and addresses may be longer than their field.
            const QFontMetrics letters = field->fontMetrics();
            const bool isNumber = field->text().size() <= 14;
            if (field->width() <= letters.horizontalAdvance(isNumber ? field->text() : "000000"))
                add(field, field->text());
        }
        for (const auto *area : shown<QScrollArea>()) {
            if (area->horizontalScrollBar()->maximum() > 0)
                add(area, "scrolls sideways");
        }
    }

    void savePicture(const QString &page) const
    {
        const QString folder = qEnvironmentVariable("PICTURES");
        if (!folder.isEmpty())
            m_window.grab().save(folder + '/' + QString::fromUtf8(QTest::currentDataTag()) + ' ' +
                                 page + ".png");
    }

    QWidget &m_window;
    QStringList m_faults;
    QHash<const QWidget *, bool> m_known;
};
} // namespace

const QList<SmallScreen> &smallScreens()
{
    static const QList<SmallScreen> screens = {{"large letters", {1366, 700}, 1.25},
                                               {"150 %", {910, 450}}};
    return screens;
}

QStringList faultsOn(const SmallScreen &screen,
                     const std::function<std::unique_ptr<QWidget>()> &make)
{
    const QFont usual = QApplication::font();
    QFont larger = usual;
    larger.setPointSizeF(usual.pointSizeF() * screen.letters);
    QApplication::setFont(larger);
    const std::unique_ptr<QWidget> window = make();
    window->show();
    settle();
    window->resize(window->size().boundedTo(screen.room));

    Inspection inspection(*window);
    inspection.lookAtAll();
    QStringList faults = inspection.faults();
    if (const QSize size = window->size();
        size.width() > screen.room.width() || size.height() > screen.room.height())
        faults << QString("%1x%2").arg(size.width()).arg(size.height());
    QApplication::setFont(usual);
    return faults;
}
