#include "../edo/invoice_editor.h"

#include "activity.h"
#include "logout.h"
#include "markirovka.h"
#include "next_dialog.h"
#include "scripted_dialogs.h"
#include "shipment_tab.h"
#include "test_registry.h"
#include "tray.h"

#include <QSignalSpy>

class TestLogout : public QObject
{
    Q_OBJECT

private slots:
    void whateverIsOpenAsks()
    {
        Editor company;
        TMarkirovka window(company.state);
        window.show();
        company.state.codeTable.markScanned(company.loadCodes(1).first());
        inNextDialog<TEDO_OutForm>([&](TEDO_OutForm &editor) {
            QAbstractItemModel *lines = editor.findChild<SheetGrid *>("sgEDO")->model();
            QTRY_VERIFY(lines->rowCount() > 0);
            lines->setData(lines->index(0, UpdLineModel::Price), "100");
            const ScriptedDialogs dialogs({{"УПД ещё не отправлен", QMessageBox::Cancel},
                                           {"УПД ещё не отправлен", QMessageBox::Discard},
                                           {"несохранённых кодов: 1", QMessageBox::Cancel}});
            QVERIFY(!closeForLogout(window));
            QVERIFY(editor.isVisible());
            QVERIFY(!closeForLogout(window));
            QVERIFY(!editor.isVisible());
        });
        emit window.findChild<ShipmentTab *>()->invoiceWanted({.buyerInn = buyerInn});
        QVERIFY(window.isVisible());
        const ScriptedDialogs dialogs({{"несохранённых кодов: 1", QMessageBox::No}});
        QVERIFY(closeForLogout(window));
        QVERIFY(!window.isVisible());
    }

    void noCommandIsBrokenOff()
    {
        QWidget window;
        window.show();
        const QSignalSpy told(&Tray::instance(), &Tray::noticed);
        {
            const Activity::Mark running;
            QVERIFY(!closeForLogout(window));
        }
        QCOMPARE(told.size(), 1);
        QMessageBox question(&window);
        question.open();
        QVERIFY(!closeForLogout(window));
        QVERIFY(question.isVisible());
        QCOMPARE(told.size(), 2);
        question.close();
        Tray::instance().hideNotices();
        QVERIFY(closeForLogout(window));
    }
};

REGISTER_TEST(TestLogout)
#include "test_logout.moc"
