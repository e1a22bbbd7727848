#include "atk_document.h"
#include "correction_document.h"
#include "document_view.h"
#include "eaeu_shipment.h"
#include "introduction_document.h"
#include "introduction_kind.h"
#include "product_group.h"
#include "remark_document.h"
#include "return_document.h"
#include "test_registry.h"
#include "withdrawal_document.h"
#include "write_off_document.h"

#include <QTest>

/// Whoever opens a document that he has sent finds its codes and can take them into the table
/// again.
class TestViewedDocuments : public QObject
{
    Q_OBJECT

private slots:
    void codesAreFoundAgain_data()
    {
        QTest::addColumn<QByteArray>("document");
        const QStringList codes = {"0104601234567893215\"0000000001", "046012345678901234"};
        const QDate day(2025, 3, 4);
        const auto add = [](const QString &type, const QByteArray &document) {
            QTest::newRow(qPrintable(type)) << document;
        };

        QSet<QString> introductions;
        for (const ProductGroup &group : productGroups()) {
            for (const QString &kind : group.introductionKinds)
                introductions << introductionKind(kind).documentType;
        }
        for (const QString &type : std::as_const(introductions))
            add(type, body(Introduction{.documentType = type,
                                        .participantInn = "7700000016",
                                        .goods = {{codes[0]}, {codes[1]}}}));
        for (const auto kind :
             {WriteOff::Kind::Codes, WriteOff::Kind::AppliedCodes, WriteOff::Kind::BeforeMarking}) {
            const WriteOff writeOff{.kind = kind, .inn = "7700000016", .codes = codes};
            add(documentType(writeOff), body(writeOff));
        }
        for (const auto kind : {AtkChange::Kind::Forming, AtkChange::Kind::Adding}) {
            const AtkChange change{.kind = kind, .inn = "7700000016", .codes = codes};
            add(documentType(change), body(change));
        }
        add("EAS_CROSSBORDER_EXPORT", body(EaeuShipment{.senderInn = "7700000016",
                                                        .receiverId = "190000001",
                                                        .number = "7",
                                                        .date = day,
                                                        .transferDate = day,
                                                        .codes = codes}));
        add("LK_RECEIPT", body(Withdrawal{.inn = "7700000016",
                                          .reason = "Утрата",
                                          .date = day,
                                          .products = {{codes[0]}, {codes[1]}}}));
        add("LP_RETURN", body(GoodsReturn{.inn = "7700000016", .codes = codes}));
        add("LK_REMARK", body(Remark{.participantInn = "7700000016",
                                     .date = day,
                                     .causeCode = "KM_SPOILED",
                                     .products = {{{}, codes[0], {}}, {{}, codes[1], {}}}}));
        add("CIS_INFORMATION_CHANGE",
            body(Correction{.participantInn = "7700000016", .codes = codes}));
    }
    void codesAreFoundAgain()
    {
        QFETCH(QByteArray, document);
        const DocumentView view = viewDocument({{"type", QTest::currentDataTag()},
                                                {"status", "CHECKED_OK"},
                                                {"body", document.toStdString()}},
                                               {"7700000016", "tires"});
        QStringList found;
        for (const GridModel::Row &row : view.rows)
            found << row.value(DocumentView::Code);
        QCOMPARE(found, QStringList({"0104601234567893215\"0000000001", "046012345678901234"}));
        QCOMPARE(view.transfer, DocumentView::Transfer::Offered);
    }
};

REGISTER_TEST(TestViewedDocuments)
#include "test_viewed_documents.moc"
