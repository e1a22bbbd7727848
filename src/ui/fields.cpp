#include "fields.h"

#include <QApplication>
#include <QLineEdit>

void showValid(QWidget *field, bool valid)
{
    QPalette palette = QApplication::palette(field);
    if (!valid)
        palette.setColor(QPalette::Base, QColor(255, 221, 221));
    field->setPalette(palette);
}

void keepDigits(QLineEdit *field, int most)
{
    QObject::connect(field, &QLineEdit::textEdited, field, [field, most](const QString &typed) {
        QString digits;
        int cursor = 0;
        for (int i = 0; i < typed.size(); ++i) {
            if (typed.at(i) < u'0' || typed.at(i) > u'9' || digits.size() == most)
                continue;
            digits += typed.at(i);
            if (i < field->cursorPosition())
                ++cursor;
        }
        if (digits == typed)
            return;
        field->setText(digits);
        field->setCursorPosition(cursor);
    });
}
