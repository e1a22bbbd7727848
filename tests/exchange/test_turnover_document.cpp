#include "document_list.h"
#include "document_view.h"
#include "operator_dictionaries.h"
#include "test_registry.h"

#include <QMetaEnum>
#include <QTest>

#include <algorithm>

class TestTurnoverDocument : public QObject
{
    Q_OBJECT

private slots:
    /// Whoever has sent a document finds it in the journal, by its name, and can open it.
    void everyTypeSentCanBeFoundAgain_data()
    {
        QTest::addColumn<TurnoverDocument::Type>("type");
        const auto types = QMetaEnum::fromType<TurnoverDocument::Type>();
        for (int i = 0; i < types.keyCount(); ++i)
            QTest::newRow(types.key(i)) << TurnoverDocument::Type(types.value(i));
    }
    void everyTypeSentCanBeFoundAgain()
    {
        QFETCH(TurnoverDocument::Type, type);
        const QString code = typeCode(type);
        QVERIFY(TypeDocument(code) != code);
        QVERIFY(std::any_of(listedKinds().begin(), listedKinds().end(),
                            [&](const ListedKind &kind) { return kind.type == code; }));
        // A type that nobody knows has no table, not even an empty one.
        QVERIFY(!viewDocument({{"type", code.toStdString()}}, {}).titles.isEmpty());
    }
};

REGISTER_TEST(TestTurnoverDocument)
#include "test_turnover_document.moc"
