#pragma once

#include <QHash>
#include <QList>
#include <QObject>
#include <QSet>

#include <functional>
#include <optional>
#include <vector>

struct ProgramState;
class QWidget;

/// Whose the value of a field is, and so how long it stays.
enum class FieldOwner {
    Document, ///< one document's: the next one begins with today, the next number or nothing
    Box,      ///< the number of a box, which belongs to the codes that go into it
    Table,    ///< shown of the code table, and gone with it
    Company,  ///< the company's: kept for its next document
    Choice,   ///< the user's, whatever company he works for
    Panel,    ///< a part of the tab that keeps its own fields
};

/// A line of the table that each document tab has of its fields.
struct DocumentField {
    /// Where settings hold a value. Without a section it is the one of the company's INN.
    struct Place {
        QString section;
        QString key;
    };

    QWidget *widget;
    FieldOwner owner;
    QString key = {}; ///< in the company's section "Documents INN"
    Place older = {}; ///< where older versions look for it; choices stand only there
    /// The number whose date or kind this is: they come, stay and go together.
    QWidget *number = nullptr;
    bool isOfSeries = false; ///< one document's, but out of the company's own numbers
    /// Shows what a new document begins with, where that isn't what the field began with.
    std::function<void()> empty = {};
    /// Where a widget tells two things in turn, whether it is this one's turn.
    std::function<bool()> isTold = {};
};

/// The fields of a document tab: stores, restores and empties each of them as its owner asks.
///
/// A new document begins with another company, and when the table holds codes of which none was in
/// the last one that was sent, or tried to be. What the user has typed, made or opened since then
/// is meant for the new one and stays.
class DocumentFields : public QObject
{
    Q_OBJECT

public:
    /// `haveLeft` tells whether codes are gone by another tab's document.
    explicit DocumentFields(ProgramState &state,
                            std::function<bool(const QStringList &codes)> haveLeft = {});

    /// Called once, when the tab is ready: shows what was kept for its company.
    void take(const QList<DocumentField> &fields);
    bool isEmpty() const { return m_fields.empty(); }
    bool hasOwner(const QWidget *widget) const;

    /// Keeps what the next document is likely to have in common with this one.
    void store();
    /// The codes have been sent, or tried to be, or written to a file. `isGone`: the document
    /// exists or may exist.
    void tried(const QStringList &codes, bool isGone);
    /// What these show has come with the codes in the table, and goes with them as after a try.
    /// Nothing is kept of it.
    void tieToCodes(const QList<QWidget *> &widgets);
    /// The table holds codes whose document is gone.
    bool hasGoneCodes() const;

    /// A widget tells another thing from now on: each has its own value. `prepare` is called in
    /// between, for lists that depend on which it is.
    void takeTurns(const std::function<void()> &prepare = {});
    /// Shows anew what the field of a new document begins with.
    void empty(QWidget *widget);

    /// What is shown while one lives, the program shows of itself: nobody has typed or made it.
    class ByProgram
    {
    public:
        explicit ByProgram(DocumentFields &fields)
            : m_fields(fields)
        {
            ++m_fields.m_byProgram;
        }
        ~ByProgram() { --m_fields.m_byProgram; }
        ByProgram(const ByProgram &) = delete;
        ByProgram &operator=(const ByProgram &) = delete;

    private:
        DocumentFields &m_fields;
    };

    /// Whether values were typed, made or opened for a document that hasn't been tried yet.
    bool isBegun() const;
    /// Whether what this one shows was.
    bool isTyped(const QWidget *widget) const;
    /// Empties all that belongs to a document, typed or not.
    void clear();

signals:
    void edited(); ///< typed, made or opened by the user

private:
    /// What was typed for a company that doesn't work now.
    struct Waiting {
        QString value;
        QSet<QString> box = {};
    };
    struct Field : DocumentField {
        bool isTurn = true;
        QString aside = {};     ///< its value while it isn't its turn; nothing of the table's
        QString first = {};     ///< what a new document begins with
        bool isTyped = false;   ///< since the last try
        QSet<QString> box = {}; ///< the codes that the number belongs to
        QHash<QString, Waiting> ofCompanies = {}; ///< by their INN
    };

    void typed(const QWidget *widget);
    bool isTyped(const Field &field) const;
    static QString heldBy(const Field &field);
    void put(Field &field, const QString &value);
    void empty(Field &field);
    void beginDocument();

    void followCodes();
    void followBox(Field &field);
    bool holdsAny(const QSet<QString> &codes) const;
    QSet<QString> contentsOf(const QString &box) const;

    void companyChanged(const QString &before);
    void restoreShared();
    void restoreCompany();
    QString readOlder(const Field &field) const;

    ProgramState &m_state;
    std::function<bool(const QStringList &codes)> m_haveLeft;
    std::vector<Field> m_fields;
    std::optional<QSet<QString>> m_tried; ///< the codes of the last document
    bool m_isGone = false;                ///< and it exists, or may exist
    int m_byProgram = 0;
};
