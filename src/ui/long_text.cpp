#include "long_text.h"

#include <QGridLayout>
#include <QLabel>
#include <QPlainTextEdit>

namespace
{
constexpr int widestLine = 90; // characters
constexpr int mostLines = 18;
} // namespace

bool isLongText(const QString &text, const QWidget *box)
{
    if (text.size() > widestLine * mostLines)
        return true;
    const QFontMetrics metrics = box->fontMetrics();
    const int width = metrics.averageCharWidth() * widestLine;
    const QRect needed =
        metrics.boundingRect(QRect(0, 0, width, 0), Qt::TextWordWrap | Qt::TextExpandTabs, text);
    // Wider than allowed: a single word without a place to break it.
    return needed.width() > width || needed.height() > metrics.lineSpacing() * mostLines;
}

void showLongText(QMessageBox &box, const QString &text)
{
    auto *label = box.findChild<QLabel *>("qt_msgbox_label");
    if (!label || !box.layout()) {
        box.setDetailedText(text);
        return;
    }
    auto *field = new QPlainTextEdit(text, &box);
    field->setReadOnly(true);
    field->setWordWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
    field->setTabChangesFocus(true);
    field->setMinimumSize(field->fontMetrics().averageCharWidth() * widestLine,
                          field->fontMetrics().lineSpacing() * mostLines);
    delete box.layout()->replaceWidget(label, field);
    label->hide();
}
