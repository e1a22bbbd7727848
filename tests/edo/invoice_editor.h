#pragma once

#include "edo_out_form.h"
#include "practice_company.h"
#include "sheet_grid.h"
#include "sign_form.h"
#include "upd_reader.h"
#include "upd_sending.h"

#include <QApplication>
#include <QLineEdit>
#include <QPushButton>
#include <QTest>
#include <QTimer>

inline const QString buyerInn = "7707083893";

/// Presses a button of the signer's dialog once it is there.
inline void answerSigner(const QString &button)
{
    QTimer::singleShot(0, qApp, [button] {
        auto *form = qobject_cast<TSignForm *>(QApplication::activeModalWidget());
        if (!form) {
            answerSigner(button);
            return;
        }
        form->findChild<QLineEdit *>("edFam")->setText("Нил");
        form->findChild<QLineEdit *>("edName")->setText("Анна");
        if (form->findChild<QLineEdit *>("edPost")->isVisible())
            form->findChild<QLineEdit *>("edPost")->setText("Директор");
        // Where a file is saved nothing may promise to send.
        QCOMPARE(form->findChild<QPushButton *>("bbSign")->isVisible(),
                 !form->windowTitle().startsWith("Сохранение"));
        form->findChild<QPushButton *>(button)->click();
    });
}

/// A company whose invoices go to the practice server, with the editor in which they are made.
struct Editor : PracticeCompany {
    Editor()
    {
        signIn();
        for (const QString &party : {inn, buyerInn}) {
            state.settings.WriteString(party, "full_name", "ООО \"" + party + "\"");
            state.settings.WriteString(party, "kpp", "770001001");
            state.settings.WriteString(party, "full_adress", "Москва, Ель, 1");
            state.settings.WriteString(party, "my_adress", "1");
            state.settings.WriteString(party, "region_code", "77");
            state.settings.WriteString(party, "region", "г Москва");
            state.settings.WriteString(party, "Surname", "Нил");
            state.settings.WriteString(party, "EDO_ID", "2LT-" + party);
        }
    }

    QStringList loadCodes(int count, const QString &owner = {},
                          const QString &gtin = "04601234567893")
    {
        QStringList codes;
        std::vector<GridModel::Row> rows;
        for (int i = 0; i < count; ++i) {
            codes << stand.books.emitCode(gtin, owner.isEmpty() ? inn : owner).cis;
            stand.books.setStatus(codes.last(), "INTRODUCED");
            rows.push_back({QString(), codes.last()});
        }
        state.codeTable.load(std::move(rows), codeLayout(TableContent::Codes), TableSource::CZ);
        return codes;
    }

    void open(OutgoingUpd document) { open(document, exchange); }
    void open(OutgoingUpd document, OperatorExchange &throughThis)
    {
        if (isSupplied(document.source))
            document.document = readUpd(document.file).value();
        if (document.source == OutgoingUpd::Source::Stored)
            document.document = storedUpd(exchange, document.id).document.value();
        form = std::make_unique<TEDO_OutForm>(
            TEDO_OutForm::Parts{throughThis, [](QWidget *, const QString &) {}}, document, nullptr);
        form->show();
        QTRY_VERIFY(lines()->rowCount() > 0);
    }
    void openCodes(const QString &buyer = buyerInn)
    {
        open({.shipment = {.buyerInn = buyer, .number = "12", .date = QDate(2026, 3, 5)}});
    }

    void openPriced() { openPriced(exchange); }
    void openPriced(OperatorExchange &throughThis)
    {
        open({.shipment = {.buyerInn = buyerInn, .number = "12", .date = QDate(2026, 3, 5)}},
             throughThis);
        set(UpdLineModel::Name, "Шина");
        set(UpdLineModel::Price, "100");
    }

    QAbstractItemModel *lines() const { return form->findChild<SheetGrid *>("sgEDO")->model(); }
    void set(UpdLineModel::Column column, const QString &text)
    {
        for (int row = 0; row < lines()->rowCount(); ++row)
            QVERIFY(lines()->setData(lines()->index(row, column), text));
    }
    QString field(const QString &name) const { return form->findChild<QLineEdit *>(name)->text(); }
    void press(const QString &button) { form->findChild<QPushButton *>(button)->click(); }

    std::unique_ptr<TEDO_OutForm> form;
};
