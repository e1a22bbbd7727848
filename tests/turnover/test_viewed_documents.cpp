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
        const auto add = [](const TurnoverDocument &document) {
            QTest::newRow(qPrintable(typeCode(document.type))) << document.bytes;
        };

        QSet<TurnoverDocument::Type> introductions;
        for (const ProductGroup &group : productGroups()) {
            for (const QString &kind : group.introductionKinds)
                introductions << introductionKind(kind).documentType;
        }
        for (const TurnoverDocument::Type type : std::as_const(introductions))
            add(turnoverDocument(Introduction{.documentType = type,
                                              .participantInn = "7700000016",
                                              .goods = {{codes[0]}, {codes[1]}}}));
        for (const auto kind :
             {WriteOff::Kind::Codes, WriteOff::Kind::AppliedCodes, WriteOff::Kind::BeforeMarking}) {
            const WriteOff writeOff{.kind = kind, .inn = "7700000016", .codes = codes};
            add(turnoverDocument(writeOff));
        }
        for (const auto kind : {AtkChange::Kind::Forming, AtkChange::Kind::Adding}) {
            const AtkChange change{.kind = kind, .inn = "7700000016", .codes = codes};
            add(turnoverDocument(change));
        }
        add(turnoverDocument(EaeuShipment{.senderInn = "7700000016",
                                          .receiverId = "190000001",
                                          .number = "7",
                                          .date = day,
                                          .transferDate = day,
                                          .codes = codes}));
        add(turnoverDocument(Withdrawal{.inn = "7700000016",
                                        .reason = "Утрата",
                                        .date = day,
                                        .products = {{codes[0]}, {codes[1]}}}));
        add(turnoverDocument(GoodsReturn{.inn = "7700000016", .codes = codes}));
        add(turnoverDocument(Remark{.participantInn = "7700000016",
                                    .date = day,
                                    .causeCode = "KM_SPOILED",
                                    .products = {{{}, codes[0], {}}, {{}, codes[1], {}}}}));
        add(turnoverDocument(Correction{.participantInn = "7700000016", .codes = codes}));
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
