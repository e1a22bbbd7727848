#pragma once

#include <QComboBox>
#include <QStringListModel>

class QCompleter;

/// An editable combo box that proposes texts while the user types. The proposals may be another
/// list than the one that drops down. Typed text stays as typed until the user chooses something.
class AutoCompleteBox : public QComboBox
{
    Q_OBJECT
    Q_PROPERTY(Match match READ match WRITE setMatch)
    Q_PROPERTY(QStringList candidates READ candidates WRITE setCandidates)

public:
    enum class Match { Beginning, Anywhere };
    Q_ENUM(Match)

    explicit AutoCompleteBox(QWidget *parent = nullptr);

    /// Where in a candidate the typed text has to be. Case never matters.
    Match match() const { return m_match; }
    void setMatch(Match match) { m_match = match; }

    /// What is proposed; without any, the entries of the drop-down list are.
    QStringList candidates() const { return m_candidates; }
    void setCandidates(const QStringList &candidates) { m_candidates = candidates; }

    /// Replaces the drop-down list and leaves the text alone, which clear() and addItems() don't.
    void setEntries(const QStringList &entries);

    void showPopup() override;

signals:
    /// The user has picked a text from either list.
    void chosen(const QString &text);

protected:
    void keyPressEvent(QKeyEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void propose(const QString &typed);
    void widenToEntries(QAbstractItemView *list) const;

    Match m_match = Match::Beginning;
    QStringList m_candidates;
    QString m_typed;
    QStringListModel m_proposals;
    QCompleter *m_completer;
};
