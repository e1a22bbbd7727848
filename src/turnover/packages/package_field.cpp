#include "package_field.h"

#include "marking_code.h"
#include "pasted_codes.h"
#include "text.h"

#include <QLineEdit>

QString packageIn(const QLineEdit *field)
{
    const QStringList codes = pastedCodes(field->text());
    return codes.size() == 1 ? splitListedCode(codes.first()).identifier
                             : trimmedText(field->text());
}

bool hasSeveralPackages(const QLineEdit *field)
{
    return pastedCodes(field->text()).size() > 1;
}

void showPackageAsSent(QLineEdit *field)
{
    QObject::connect(field, &QLineEdit::editingFinished, field, [field] {
        if (const QString package = packageIn(field); package != field->text())
            field->setText(package);
    });
}
