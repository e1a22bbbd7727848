#pragma once

#include <QObject>

#include <functional>
#include <vector>

class OperatorExchange;

/// Asks when another company takes over whether it is to have what has been opened, scanned and
/// typed for the one before: once for all windows.
class CompanyChange : public QObject
{
    Q_OBJECT

public:
    CompanyChange(OperatorExchange &exchange, QObject *parent);

    /// A part of the program that the user fills.
    struct Part {
        std::function<bool()> isFilled;
        std::function<void()> empty;
        /// Asks about what stands nowhere else; false when it has to stay.
        std::function<bool()> mayBeEmptied = [] { return true; };
    };
    /// Returns what is to be called whenever something is done there: it is the present company's
    /// then.
    std::function<void()> add(const Part &part);

private:
    struct OwnedPart : Part {
        QString owner = {}; ///< INN
    };

    void companyChanged(const QString &before);
    void ask();

    OperatorExchange &m_exchange;
    std::vector<OwnedPart> m_parts;
    int m_signatures = 0; ///< when the company came
};
