#pragma once

#include <QString>
#include <QStringList>

class CodeTable;
class DateField;
class Participant;
class QLineEdit;
class QWidget;
struct ProductGroup;

// What documents check before they are made. Each check tells the user what is wrong and leads him
// there; the first one that fails ends the command.

/// Whether there is anything to send, and no code twice. Without codes the message goes on as the
/// text does.
bool hasCodesFor(QWidget *asking, CodeTable &table, const QString &restOfMessage);

/// What a document names its goods by, in the table's order.
QStringList identifiers(const CodeTable &table);

/// Whether the participant's INN is there and right. (CheckParticipantINN() asks in other words.)
bool hasParticipantInn(QWidget *asking, Participant &participant);

/// Whether the field holds a text besides blanks.
bool isFilled(QWidget *asking, QLineEdit *field, const QString &message);

/// Shows the field in pink with the cursor in it. For checks of a tab's own.
void refuse(QWidget *asking, QLineEdit *field, const QString &message);

/// A date among those that a command may take out of fields.
struct TakenDate {
    DateField *field;
    bool isTaken = true; ///< else it may be anything, as beside a number that isn't given
};

/// Whether each date that is taken is one. Asked first of all, before a command changes, stores or
/// sends anything.
bool hasDates(QWidget *asking, const QList<TakenDate> &dates);

/// The customs code of the goods, ten digits that belong to the product group; the user may keep
/// one that does not, when he is asked the question with the code in it.
struct CustomsCodeTexts {
    QString wrongLength;
    QString question; ///< "%1" is the code
};
bool isCustomsCode(QWidget *asking, QLineEdit *field, const ProductGroup &group,
                   const CustomsCodeTexts &texts);
