#include "correction_tab.h"
#include "introduction_tab.h"
#include "remark_tab.h"
#include "return_tab.h"
#include "shipment_tab.h"
#include "withdrawal_tab.h"
#include "write_off_tab.h"

#include "dates.h"
#include "program_state.h"
#include "string_grid.h"
#include "test_parts.h"
#include "test_registry.h"
#include "test_state.h"

#include <QDateEdit>
#include <QLineEdit>
#include <QTest>

namespace
{
template <typename Tab>
DocumentTab *makeTab(const DocumentParts &parts)
{
    return new Tab(parts);
}
} // namespace

/// What a document tab keeps for the next document.
class TestNextDocument : public QObject
{
    Q_OBJECT

    using Maker = DocumentTab *(*)(const DocumentParts &);

    static void tabs()
    {
        QTest::addColumn<Maker>("make");
        QTest::addColumn<QStringList>("texts");
        QTest::addColumn<QStringList>("dates");
        QTest::newRow("return") << Maker(makeTab<ReturnTab>)
                                << QStringList{"edDokNumberReturn", "edNameDokRet"}
                                << QStringList{"DateReturn"};
        QTest::newRow("write-off") << Maker(makeTab<WriteOffTab>)
                                   << QStringList{"DocKill", "edNamePD"} << QStringList{"DateKill"};
        QTest::newRow("correction")
            << Maker(makeTab<CorrectionTab>) << QStringList{"edNameDokKorr", "TntEdit1"}
            << QStringList{"dtpDatePrKor", "dtpSrokGodnKor", "dtpDateSertKorr"};
        QTest::newRow("introduction")
            << Maker(makeTab<IntroductionTab>)
            << QStringList{"edFTS", "edPDNamber", "edCustom", "edSertSootv"}
            << QStringList{"DateVvod", "dtFTS", "PDDate", "dtCustom", "DateSertSootv"};
        QTest::newRow("remark") << Maker(makeTab<RemarkTab>) << QStringList{"edSgrRemark"}
                                << QStringList{"DateRemark", "dtpSgrRemark"};
        QTest::newRow("shipment") << Maker(makeTab<ShipmentTab>)
                                  << QStringList{"INN_Resiv", "edName_Resiv", "edGln"}
                                  << QStringList{"DateDoc", "DateOtgr"};
        QTest::newRow("withdrawal")
            << Maker(makeTab<WithdrawalTab>)
            << QStringList{"DocVivod", "edNameDoc", "edPokINN", "edPokName", "edINNexp"}
            << QStringList{"DateReceipt", "DateSpisan"};
    }

    void load(const QStringList &codes)
    {
        std::vector<GridModel::Row> rows;
        for (const QString &code : codes)
            rows.push_back({"", code});
        m_state->codeTable.load(std::move(rows), codeLayout(TableContent::Codes), TableSource::CZ);
    }

    TestState m_folder;
    std::unique_ptr<ProgramState> m_state;
    std::unique_ptr<TestParts> m_parts;
    QDateTime m_time;

private slots:
    void init()
    {
        m_time = QDateTime({2026, 12, 31}, {23, 59});
        setClock([this] { return m_time; });
        m_state = m_folder.start();
        m_parts = std::make_unique<TestParts>(*m_state);
    }
    void cleanup()
    {
        m_parts.reset();
        m_state.reset();
        setClock({});
    }

    void otherCodesBeginAnEmptyDocument_data() { tabs(); }
    void otherCodesBeginAnEmptyDocument()
    {
        QFETCH(Maker, make);
        QFETCH(QStringList, texts);
        QFETCH(QStringList, dates);
        const std::unique_ptr<DocumentTab> tab(make(*m_parts));
        const QDate typedDate(2026, 5, 4);
        for (const QString &name : texts)
            tab->findChild<QLineEdit *>(name)->setText("7");
        for (const QString &name : dates)
            tab->findChild<QDateEdit *>(name)->setDate(typedDate);
        const auto keeps = [&](const QString &text, const QDate &date) {
            for (const QString &name : texts) {
                if (tab->findChild<QLineEdit *>(name)->text() != text)
                    return false;
            }
            for (const QString &name : dates) {
                if (tab->findChild<QDateEdit *>(name)->date() != date)
                    return false;
            }
            return true;
        };
        load({"A"});
        QVERIFY(keeps("7", typedDate)); // typed for these
        load({"A", "B"});
        QVERIFY(keeps("7", typedDate)); // the same codes, and a scanned one
        load({"C"});
        QVERIFY(keeps("", m_time.date()));
    }

    void openOvernight_data() { tabs(); }
    void openOvernight()
    {
        QFETCH(Maker, make);
        QFETCH(QStringList, dates);
        const std::unique_ptr<DocumentTab> tab(make(*m_parts));
        const QDate typedDate(2026, 5, 4);
        auto *last = tab->findChild<QDateEdit *>(dates.takeLast());
        if (!dates.isEmpty())
            last->setDate(typedDate);
        else
            dates << last->objectName();
        m_time = m_time.addSecs(120);
        for (const QString &name : std::as_const(dates))
            QTRY_COMPARE(tab->findChild<QDateEdit *>(name)->date(), QDate(2027, 1, 1));
        if (!dates.contains(last->objectName()))
            QCOMPARE(last->date(), typedDate);
    }

    void declarationKeepsTheDateOfItsNumber()
    {
        IntroductionTab tab(*m_parts);
        auto *number = tab.findChild<QLineEdit *>("edFTS");
        number->setText("10702030/311226/0000001");
        emit number->editingFinished();
        m_time = m_time.addSecs(120);
        QTRY_COMPARE(tab.findChild<QDateEdit *>("DateVvod")->date(), QDate(2027, 1, 1));
        QCOMPARE(tab.findChild<QDateEdit *>("dtFTS")->date(), QDate(2026, 12, 31));
    }
};

REGISTER_TEST(TestNextDocument)
#include "test_next_document.moc"
