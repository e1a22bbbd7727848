#include "fields.h"

#include "colours.h"

#include <QLineEdit>

void showValid(QWidget *field, bool valid)
{
    fillField(field, valid ? QColor() : QColor(255, 221, 221));
}

void showFound(QLineEdit *field, const QString &name)
{
    if (!name.isEmpty() || !field->isModified())
        field->setText(name);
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
