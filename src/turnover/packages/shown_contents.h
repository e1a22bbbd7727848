#pragma once

#include <QObject>
#include <QSet>
#include <QString>

class OperatorExchange;
class QWidget;

/// Shows in the code table what lies in a package that codes are to be taken out of. Other codes
/// stay: they are those to be taken out.
class ShownContents : public QObject
{
    Q_OBJECT

public:
    ShownContents(OperatorExchange &exchange, QWidget *asking);

    /// Only into an empty table, or in place of what it has shown before.
    void show(const QString &package);

private:
    bool isReplaceable() const;

    OperatorExchange &m_exchange;
    QWidget *m_asking;
    QSet<QString> m_shown; ///< the codes, as long as they haven't been replaced
};
