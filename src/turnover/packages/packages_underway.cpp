#include "packages_underway.h"

#include "document_checks.h"
#include "operator_exchange.h"
#include "program_state.h"
#include "reported_packages.h"
#include "sending_notes.h"

#include <QSet>

void PackagesUnderway::add(const QList<Package> &packages)
{
    const ProgramState &state = m_exchange.state();
    const CodeTable &table = state.codeTable;
    QSet<QString> unsaved;
    for (const int row : table.unsavedRows())
        unsaved << table.text(row, CodeTable::Identifier);
    for (const Package &package : packages) {
        Sent &sent = m_sent[package.code];
        sent.package = package;
        sent.company = state.participant.company();
        for (const QString &code : package.contents) {
            if (unsaved.contains(code) && !sent.unsaved.contains(code))
                sent.unsaved << code;
        }
    }
}

void PackagesUnderway::accepted(const QStringList &codes)
{
    for (const QString &code : codes)
        m_sent.remove(code);
}

void PackagesUnderway::refused(const QStringList &codes)
{
    markUnsaved(codes);
    for (const QString &code : codes)
        m_sent.remove(code);
}

void PackagesUnderway::markUnsaved(const QStringList &codes)
{
    CodeTable &table = m_exchange.state().codeTable;
    for (const QString &package : codes) {
        for (const QString &code : m_sent.value(package).unsaved) {
            if (table.SourceKind() == TableSource::Agregat)
                table.markPacked(code);
            else
                table.markScanned(code);
        }
    }
}

PackagesUnderway::News PackagesUnderway::ask(const SendingNotes &notes,
                                             const std::function<bool(int asked)> &goesOn)
{
    News news;
    QList<Package> packages;
    for (const Sent &sent : std::as_const(m_sent)) {
        if (notes.isReadable() && sent.company == m_exchange.state().participant.company())
            packages << sent.package;
        else
            news.open << sent.package.code;
    }
    const ReportedPackages reported = findReported(m_exchange, packages);
    accepted(reported.formed);
    QStringList missing;
    for (const Package &package : std::as_const(packages)) {
        if (m_sent.contains(package.code))
            missing << package.code;
    }
    if (!reported.failure.isEmpty()) {
        news.open << missing;
    } else {
        const SentPackages sent = findSent(m_exchange, notes, missing, goesOn);
        accepted(sent.accepted); // in between, or they have been changed since
        const QStringList open = sent.underway + sent.inDoubt + sent.unclear;
        news.open << open;
        for (const QString &code : std::as_const(missing)) {
            if (m_sent.contains(code) && !open.contains(code))
                news.refused << code;
        }
        const QStringList present = identifiers(m_exchange.state().codeTable);
        const QSet<QString> table(present.begin(), present.end());
        for (const QString &code : std::as_const(news.refused)) {
            const Package &package = m_sent[code].package;
            if (!table.contains(QSet<QString>(package.contents.begin(), package.contents.end())))
                news.lost << package;
        }
        refused(news.refused);
    }
    news.open.sort();
    news.refused.sort();
    return news;
}
