#include "decimal_box.h"

QValidator::State DecimalBox::validate(QString &text, int &position) const
{
    const QString comma = locale().decimalPoint();
    text.replace('.', comma).replace(',', comma);
    return QDoubleSpinBox::validate(text, position);
}
