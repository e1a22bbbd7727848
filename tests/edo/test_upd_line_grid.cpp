#include "upd_line_grid.h"

#include "scripted_dialogs.h"
#include "test_registry.h"
#include "upd_line_model.h"
#include "upd_lines.h"

#include <QApplication>
#include <QClipboard>
#include <QTest>

#include <algorithm>

namespace
{
UpdLine tyre(const QString &gtin, const QString &name, qint64 pieces, qint64 price,
             const QString &rate = "22%")
{
    UpdLine line;
    line.gtin = gtin;
    line.name = name;
    line.quantity = pieces * 1000;
    line.price = price;
    line.vatRate = rate;
    computeLine(line);
    return line;
}
} // namespace

/// The lines go to a spreadsheet program and come back.
class TestUpdLineGrid : public QObject
{
    Q_OBJECT

    std::unique_ptr<UpdLineModel> m_lines;
    std::unique_ptr<UpdLineGrid> m_grid;

    QStringList shown() const
    {
        QStringList lines;
        for (int row = 0; row < m_lines->rowCount(); ++row) {
            QStringList cells;
            for (int column = UpdLineModel::Gtin; column <= UpdLineModel::Sum; ++column)
                cells << m_grid->text(row, column);
            lines << cells.join('|');
        }
        return lines;
    }
    QStringList copied()
    {
        m_grid->setFocus();
        QTest::keyClick(m_grid.get(), Qt::Key_A, Qt::ControlModifier);
        QTest::keyClick(m_grid.get(), Qt::Key_C, Qt::ControlModifier);
        return QApplication::clipboard()->text().split('\n');
    }
    void paste(const QStringList &lines)
    {
        QApplication::clipboard()->setText(lines.join("\r\n") + "\r\n");
        QTest::keyClick(m_grid.get(), Qt::Key_V, Qt::ControlModifier);
    }

private slots:
    void init()
    {
        m_lines = std::make_unique<UpdLineModel>();
        m_grid = std::make_unique<UpdLineGrid>();
        m_grid->setLines(*m_lines, OutgoingUpd::Source::Codes);
        m_lines->setLines({tyre("04670000000018", "\"Кама\" летняя", 4, 450000),
                           tyre("04670000000025", "Зимняя", 2, 510000),
                           tyre("04670000000018", "\"Кама\" летняя", 1, 400000),
                           tyre("00000046012340", "Камера", 8, 30000)});
        m_grid->show();
        m_grid->activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(m_grid.get()));
    }
    void cleanup() { m_grid.reset(); }

    void sortedLinesFindTheirGoods_data()
    {
        QTest::addColumn<QString>("head"); // what stands before the GTIN
        QTest::newRow("as they were copied") << "1\t";
        QTest::newRow("without their numbers") << "";
        QTest::newRow("behind a further column") << "Склад 2\t1\t";
    }
    void sortedLinesFindTheirGoods()
    {
        QFETCH(const QString, head);
        const QStringList before = shown();
        QStringList lines = copied();
        std::swap(lines[0], lines[3]);
        std::swap(lines[1], lines[2]);
        std::swap(lines[1], lines[3]); // those of the same goods keep their order
        lines.replaceInStrings("\t0000", "\t").replaceInStrings("\t0467", "\t467");
        for (QString &line : lines)
            line = head + line.section('\t', UpdLineModel::Gtin).replace("Зимняя", "Зимняя, шип");
        paste(lines);
        QCOMPARE(shown(), QStringList(before).replaceInStrings("Зимняя", "Зимняя, шип"));
    }

    void unknownGoodsAreRefused()
    {
        const QStringList before = shown();
        QStringList lines = copied();
        lines[1].replace("04670000000025", "04670000000032");
        lines[1].replace("Зимняя", "Другая");
        const ScriptedDialogs dialogs({{"Не вставлено значений: 1", QMessageBox::Ok}});
        paste(lines);
        QCOMPARE(shown(), before);
    }

    void pastedAmountsStayWithAnotherRate()
    {
        QStringList lines = copied();
        QStringList cells = lines.at(1).split('\t');
        cells[UpdLineModel::Cost] = "10199,99";
        cells[UpdLineModel::VatRate] = "10%";
        cells[UpdLineModel::Vat] = "1020,00";
        cells[UpdLineModel::Sum] = "11219,99";
        lines[1] = cells.join('\t');
        paste(lines);
        QCOMPARE(shown().at(1),
                 "04670000000025|Зимняя|2,000||5100,00|10199,99|10%|1020,00|11219,99");
    }
};

REGISTER_TEST(TestUpdLineGrid)
#include "test_upd_line_grid.moc"
