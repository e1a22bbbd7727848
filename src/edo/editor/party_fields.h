#pragma once

#include "known_party.h"
#include "upd_check.h"

#include <QObject>

#include <functional>
#include <memory>

class OperatorExchange;
class QCheckBox;
class QLabel;
class QLineEdit;
class QPushButton;

/// The fields of a seller or buyer in the invoice editor, and what is known of him besides.
class PartyFields : public QObject
{
    Q_OBJECT

public:
    struct Widgets {
        QLineEdit *inn;
        QLineEdit *kpp;
        QLabel *kppLabel;
        QLineEdit *name;
        QLineEdit *address;
        QCheckBox *asOneLine;
        QLineEdit *edoId;
        QLabel *status;
        QPushButton *map;
        QPushButton *fill;
        QPushButton *askEdoId;
    };

    /// Makes a change that isn't the user's.
    using Unasked = std::function<void(const std::function<void()> &change)>;

    PartyFields(PartyRole role, const Widgets &widgets, OperatorExchange &exchange,
                QObject *parent);

    /// What the settings know of him.
    void load(const QString &inn);
    void show(const KnownParty &known);
    /// With what stands in the fields now.
    KnownParty party() const;
    bool isIncomplete() const;

    /// Asks the suggestion service, and for the EDO id when there is none. Returns what to tell the
    /// user: also why nothing was found.
    QString fill();
    /// The same unasked: a service that knows nothing is no news then, and what is typed or stored
    /// stays.
    QString complete();
    /// The same while the user types on.
    void completeBehind(const Unasked &unasked);
    /// Nothing comes up any more that was asked for that way. The company is waited for only while
    /// something is missing without which a document can't go.
    void settle();
    /// The parts of the address as it is typed; false when nobody knows them.
    bool findAddress();
    bool hasWholeAddress() const;
    /// Asks the operator anew; returns what to tell the user.
    QString findEdoId();

    void setEditable(bool editable);
    /// Whether there is anything to look up.
    void showLookup(bool shown);
    void setEdoIdValid(bool valid);
    /// Whether his id is one of EDO Lite, the operator's own service.
    bool isAtEdoLite() const;

    const Widgets &widgets() const { return m_widgets; }
    /// Tells what is wrong with him, and leads to the field.
    void showFault(const UpdFault &fault);

signals:
    /// The user has typed another company's INN.
    void innChanged();

private:
    /// Where a web map shows him; empty when it can't.
    QString mapAddress() const;
    enum class Typed { IsReplaced, Stays };
    QString findCompany(Typed kind);
    bool showCompany(const QByteArray &answer, Typed kind);
    void drop();
    QString findMissingEdoId();
    QLineEdit *field(RequiredField field) const;
    void showKpp();
    /// Colours what keeps a document from being made.
    void showFaults();
    void innEdited();

    const PartyRole m_role;
    const Widgets m_widgets;
    OperatorExchange &m_exchange;
    KnownParty m_known;
    std::unique_ptr<QObject> m_question; ///< that is asked while the user types on
    bool m_awaitsCompany = false;
    bool m_hasLookup = true;
    bool m_isEditable = true;
};
