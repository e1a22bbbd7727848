#pragma once

#include <QObject>

#include <memory>

class CompanyLookup;
class DocumentFields;
class QLineEdit;

/// Finds the name that goes with a typed INN while the user types on.
///
/// The name is shown when the answer comes, unless something else has come into either field by
/// then: no company gets another one's name, and no typed name is lost.
class NameByInn : public QObject
{
    Q_OBJECT

public:
    /// `fields`: those of the document that both belong to, if they do.
    NameByInn(CompanyLookup &companies, QLineEdit *inn, QLineEdit *name,
              DocumentFields *fields = nullptr);

    /// Asks for the company, once its INN is whole.
    void ask();
    /// The fields tell of something else now.
    void drop() { m_question.reset(); }
    /// Waits for the name, if it is still being asked for: a command needs it.
    void settle();

signals:
    void found(); ///< the name is shown

private:
    void show(const QString &name);

    CompanyLookup &m_companies;
    QLineEdit *m_inn;
    QLineEdit *m_name;
    DocumentFields *m_fields;
    std::unique_ptr<QObject> m_question; ///< null when nothing is asked
    QString m_askedInn;
    QString m_nameBefore;
};
