#pragma once

#include "company_lookup.h"
#include "document_tab.h"
#include "machine_settings.h"
#include "practice_company.h"

/// A signed-in company with codes in its table, whose documents the practice server takes.
struct SendingCompany : PracticeCompany {
    SendingCompany() { signIn(); }

    operator DocumentParts() { return {state, exchange, companies, machine}; }

    /// New codes that the operator has in these states come into the table.
    QStringList loadCodes(const QStringList &statuses, const QString &emissionType = "LOCAL")
    {
        QStringList codes;
        std::vector<GridModel::Row> rows;
        for (const QString &status : statuses) {
            codes << stand.books.emitCode("04601234567893", inn).cis;
            stand.books.change(codes.last(), [&](MarkedUnit &unit) {
                unit.status = status;
                unit.emissionType = emissionType;
            });
            rows.push_back({QString(), codes.last()});
        }
        state.codeTable.load(std::move(rows), codeLayout(TableContent::Codes), TableSource::CZ);
        return codes;
    }
    /// Codes that the operator doesn't know, for limits.
    void loadNumberedCodes(int count)
    {
        std::vector<GridModel::Row> rows;
        for (int i = 0; i < count; ++i)
            rows.push_back({QString(), "code " + QString::number(i)});
        state.codeTable.load(std::move(rows), codeLayout(TableContent::Codes), TableSource::CZ);
    }
    QString status(const QString &code) const { return stand.books.unit(code)->status; }
    qsizetype documentsSent() const
    {
        return stand.server.requests("/api/v3/true-api/lk/documents/create").size();
    }

    CompanyLookup companies{exchange.http(), state.settings};
    MachineSettings machine{QString()};
};

inline const Availability CanSend{.hasCodes = true, .tokenValid = true};
