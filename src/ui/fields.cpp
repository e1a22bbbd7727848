#include "fields.h"

#include "colours.h"
#include "money.h"

#include <QElapsedTimer>
#include <QLineEdit>

#include <algorithm>
#include <memory>

void showValid(QWidget *field, bool valid)
{
    fillField(field, valid ? QColor() : QColor(255, 221, 221));
}

void showFound(QLineEdit *field, const QString &name)
{
    if (!name.isEmpty() || !field->isModified())
        field->setText(name);
}

namespace
{
/// Keys that come faster, and more of them than a number has digits, are those of a scanner.
constexpr qint64 fastestHand = 50; // milliseconds
constexpr int mostDigits = 14;

struct Typing {
    QElapsedTimer lastKey;
    int fastKeys = 0;
    QString before; ///< what the field had before the fast keys
    QString now;
};
} // namespace

void keepDigits(QLineEdit *field, int most)
{
    if (most <= mostDigits) {
        const QString widest(most + 2, u'0'); // two for the frame
        field->setMinimumWidth(field->fontMetrics().horizontalAdvance(widest));
    }
    const auto typing = std::make_shared<Typing>();
    typing->now = field->text();
    QObject::connect(field, &QLineEdit::textChanged, field,
                     [typing](const QString &text) { typing->now = text; });
    QObject::connect(field, &QLineEdit::textEdited, field, [=](const QString &typed) {
        const int mostKeys = std::max(most, mostDigits);
        const bool isNewNumber = typed.size() <= 1 && typing->fastKeys <= mostKeys;
        if (isNewNumber || !typing->lastKey.isValid() || typing->lastKey.elapsed() > fastestHand) {
            typing->fastKeys = 0;
            typing->before = typing->now;
        }
        typing->lastKey.start();
        if (++typing->fastKeys > mostKeys) {
            field->setText(typing->before);
            return;
        }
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

void keepPrice(QLineEdit *field)
{
    QObject::connect(field, &QLineEdit::textEdited, field, [field](const QString &typed) {
        QString price;
        for (const QChar character : typed) {
            if (character >= u'0' && character <= u'9')
                price += character;
            else if ((character == ',' || character == '.') && !price.contains(','))
                price += ',';
        }
        if (price == typed)
            return;
        const qsizetype cursor = field->cursorPosition() - (typed.size() - price.size());
        field->setText(price);
        field->setCursorPosition(int(cursor));
    });
    QObject::connect(field, &QLineEdit::editingFinished, field, [field] {
        if (const QString price = fullAmount(field->text()); !price.isEmpty())
            field->setText(price);
    });
}
