#include "markirovka.h"

#include "doc_info.h"
#include "next_dialog.h"
#include "operator_form.h"
#include "practice_company.h"
#include "scripted_dialogs.h"
#include "test_registry.h"

#include <QAction>
#include <QPushButton>

/// Goods withdrawn by GTIN and quantity have no codes in the table: their return begins at the
/// document that withdrew them.
class TestReturnRoad : public QObject
{
    Q_OBJECT

private slots:
    void goodsWithdrawnByGtinReturn()
    {
        PracticeCompany company;
        company.signIn();
        const QString withdrawal = company.stand.monitoring.addDocument(
            {.type = "LK_GTIN_RECEIPT",
             .inn = company.inn,
             .content = R"({"action":"LOSS","products":[{"gtin":"04601234567893",)"
                        R"("gtin_quantity":3}]})"});
        TMarkirovka window(company.state);
        window.findChild<QAction *>("sbChZ")->trigger();
        auto *form = window.findChild<TSUZ_Form *>();
        form->findChild<QPushButton *>("sbAllDok")->click();

        const ScriptedDialogs dialogs({{"отправить документ в ГИС МТ?", QMessageBox::Ok},
                                       {"успешно создан", QMessageBox::Cancel}});
        inNextDialog<TfrmDoc_info>([](TfrmDoc_info &viewer) {
            auto *giveBack = viewer.findChild<QPushButton *>("sbSave");
            QCOMPARE(giveBack->text(), "ВЕРНУТЬ В ОБОРОТ");
            giveBack->click();
        });
        form->findChild<QAction *>("nViewDoc")->trigger();

        const QList<KeptDocument> documents = company.stand.monitoring.documents();
        QCOMPARE(documents.size(), 2);
        QCOMPARE(documents[1].type, "LK_GTIN_RECEIPT_CANCEL");
        QCOMPARE(documents[1].content, R"({"inn":")" + company.inn.toUtf8() +
                                           R"(","lk_gtin_receipt_id":")" + withdrawal.toUtf8() +
                                           R"(","version":1})");
        QCOMPARE(documents[1].errors, QStringList());
        QCOMPARE(documents[0].status, "CANCELLED");
    }
};

REGISTER_TEST(TestReturnRoad)
#include "test_return_road.moc"
