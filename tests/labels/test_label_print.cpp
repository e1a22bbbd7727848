/*
 * Prints labels to PDF, renders the pages and decodes their symbols, so that what a scanner would
 * read is compared with the codes that went in. Tests of the print tab start a TestState, write
 * the settings they need, build the tab, set its controls by object name and click a button. A
 * click can open modal windows and returns after they are gone, so ScriptedDialogs and
 * inNextDialog are set up before it. Other tests pass a LabelSource and a layout straight to
 * PreparedReport or to the designer, where options can be set without the tab.
 */
#include "print_tab.h"

#include "ean_dialog.h"
#include "label_ean.h"
#include "label_samples.h"
#include "marking_code.h"
#include "next_dialog.h"
#include "pdf_codes.h"
#include "prepared_report.h"
#include "report_designer_window.h"
#include "report_output.h"
#include "report_preview.h"
#include "scripted_dialogs.h"
#include "sscc_layout.h"
#include "symbol_search.h"
#include "test_parts.h"
#include "test_registry.h"
#include "test_state.h"
#include "whole_file.h"

#include <QAction>
#include <QApplication>
#include <QCheckBox>
#include <QComboBox>
#include <QDesktopServices>
#include <QLineEdit>
#include <QPushButton>
#include <QTimer>

#include <ZXing/ReadBarcode.h>
#include <poppler-qt6.h>

#include <memory>

namespace
{
/// The pages as a printer of 300 dots an inch puts them on paper.
QList<QImage> printedPages(const QString &pdf)
{
    // The PDF must have been written by now: Poppler gives a null pointer for a file that it
    // cannot open.
    const std::unique_ptr<Poppler::Document> document = Poppler::Document::load(pdf);
    QList<QImage> pages;
    // Grayscale8 has one byte for each dot, which is the form that scanBars hands on to ZXing as
    // Lum.
    for (int page = 0; page < document->numPages(); ++page)
        pages << document->page(page)->renderToImage(300, 300).convertToFormat(
            QImage::Format_Grayscale8);
    return pages;
}

/// What a scanner that is held over a place on the paper sends. Millimetres.
QString scan(const QImage &page, const QRectF &place)
{
    // One millimetre is about 11.8 dots. With the margin, a symbol of 22 mm is cut out as a square
    // of 23 mm, about 272 dots wide. Only this piece is searched, so a symbol that has moved on
    // the label is not found.
    constexpr double dots = 300 / 25.4;
    constexpr double margin = 0.5;
    const QRectF seen = place.adjusted(-margin, -margin, margin, margin);
    return readSymbol(page.copy(QRectF(seen.topLeft() * dots, seen.size() * dots).toRect()));
}

/// The barcode on the page, as a scanner sends it.
QString scanBars(const QImage &page, ZXing::BarcodeFormat format)
{
    // QImage pads its lines to a multiple of four bytes, so the length of a line is passed along
    // with the width. The view only points to the bytes of the page, which must live until the
    // reading is done.
    const ZXing::ImageView view(page.constBits(), page.width(), page.height(),
                                ZXing::ImageFormat::Lum, int(page.bytesPerLine()));
    // If no barcode is found the text is empty, and the comparison in the test fails.
    const ZXing::Result result = ZXing::ReadBarcode(view, ZXing::DecodeHints().setFormats(format));
    return QString::fromStdWString(result.text());
}

QString scanEan(const QString &pdf)
{
    // Only the first page is read. With several labels this is the barcode of the first one, which
    // the tests of running numbers rely on.
    return scanBars(printedPages(pdf).value(0), ZXing::BarcodeFormat::EAN13);
}
} // namespace

class TestLabelPrint : public QObject
{
    Q_OBJECT

    static bool mayPrint(CodeTable::RowRange) { return true; }

    /// Stands in for the program that shows PDF files.
    Q_SLOT void openPdf(const QUrl &file) { m_opened = file.toLocalFile(); }
    // The path of the last PDF that was handed over for showing. It outlives a single test, so a
    // test compares it with its own path right after the click.
    QString m_opened;

    static void load(ProgramState &state, const std::vector<GridModel::Row> &rows,
                     const QStringList &more = {})
    {
        state.codeTable.load(rows, codeLayout(TableContent::Codes), TableSource::CZ);
        CodeLayout columns;
        for (const QString &title : more)
            columns << CodeColumn{nullptr, title};
        state.codeTable.addColumns(columns);
    }

private slots:
    // The handler holds for the whole process and calls openPdf by its name through the
    // meta-object system, so that method has to stay a slot. It keeps the tests from starting a
    // real PDF program.
    void initTestCase() { QDesktopServices::setUrlHandler("file", this, "openPdf"); }
    // The handler must not outlast this object, as later calls would go to a receiver that is
    // gone.
    void cleanupTestCase() { QDesktopServices::unsetUrlHandler("file"); }

    void everyLayoutCanBeScanned_data()
    {
        QTest::addColumn<int>("layout");
        QTest::addColumn<int>("codes");
        QTest::addColumn<QRectF>("symbol"); // of the first label
        QTest::newRow("58x40") << int(LabelLayouts::Label58x40) << 2 << QRectF(2, 2, 22, 22);
        QTest::newRow("58x30") << int(LabelLayouts::Label58x30) << 2 << QRectF(4.5, 3, 22, 22);
        QTest::newRow("43x25") << int(LabelLayouts::Label43x25) << 2 << QRectF(2.5, 2.5, 20, 20);
        QTest::newRow("upright") << int(LabelLayouts::Upright43x25) << 2 << QRectF(2, 1, 23, 23);
        // The sheet takes 36 labels, so 37 codes need a second page. The other layouts get two
        // codes for one label a page, and the test can expect two pages for each layout.
        QTest::newRow("A4 sheet") << int(LabelLayouts::Sheet36) << 37 << QRectF(8, 12.5, 20, 20);
        QTest::newRow("EAN-13") << int(LabelLayouts::WithEan13) << 2 << QRectF(2, 2, 22, 22);
        QTest::newRow("a user's template") << int(LabelLayouts::User) << 2 << QRectF(2, 1, 23, 23);
    }
    void everyLayoutCanBeScanned()
    {
        QFETCH(int, layout);
        QFETCH(int, codes);
        QFETCH(QRectF, symbol);
        TestState world;
        const auto state = world.start();
        TestParts parts(*state);
        // This tab is built before the template is copied out of ":/labels" and is not clicked.
        // The tab under test has to come later, when PathMaket already names the copy.
        const PrintTab openingResources(parts, mayPrint);
        QVERIFY(QFile::copy(":/labels/label_user.fr3", world.folder.filePath("Своя.fr3")));
        state->settings.WriteString("Sticker", "PathMaket", world.folder.filePath("Своя.fr3"));
        PrintTab tab(parts, mayPrint);
        const std::vector<GridModel::Row> rows = labelRows(codes);
        load(*state, rows);
        // The values of the layouts serve as positions in the list, so the order of the list and
        // of the enum must agree.
        tab.findChild<QComboBox *>("cbRazm")->setCurrentIndex(layout);

        const QString pdf = world.folder.filePath("Этикетки.pdf");
        const ScriptedDialogs dialogs({{"PDF", QStringList(pdf)}});
        tab.findChild<QPushButton *>("sbPrintPdf")->click();
        QCOMPARE(m_opened, pdf);

        const QList<QImage> pages = printedPages(pdf);
        const int perPage = layout == LabelLayouts::Sheet36 ? 36 : 1;
        QCOMPARE(pages.size(), 2);
        for (int label = 0; label < codes; ++label) {
            const int cell = label % perPage; // of a sheet with four columns
            const QPointF corner(cell % 4 * 50, int(cell / 4) * 30);
            // A symbol starts with GS, followed by the code from column 1 and its check part from
            // column 2.
            QCOMPARE(scan(pages.at(label / perPage), symbol.translated(corner)),
                     GS + rows.at(size_t(label)).at(1) + rows.at(size_t(label)).at(2));
        }
        // The test sets no barcode, so this is the one that the tab offers with fresh settings.
        if (layout == LabelLayouts::WithEan13)
            QCOMPARE(scanEan(pdf), "4601234567893");

        // The file can be imported again.
        QStringList texts;
        for (const GridModel::Row &row : rows)
            texts << GS + row.at(1) + row.at(2);
        QCOMPARE(readPdfCodes(pdf).texts, texts);
    }

    void fieldsAreKeptAfterAPdf()
    {
        TestState world;
        const auto state = world.start();
        state->settings.WriteString("Sticker", "PrintOstat", "1");
        load(*state, labelRows(1));
        TestParts parts(*state);
        PrintTab tab(parts, mayPrint);
        // The setting starts as the opposite of the box, so a "0" at the end shows that printing
        // to PDF keeps the fields too.
        tab.findChild<QCheckBox *>("cbOstat")->setChecked(false);
        const ScriptedDialogs dialogs({{"PDF", QStringList(world.folder.filePath("1.pdf"))}});
        tab.findChild<QPushButton *>("sbPrintPdf")->click();
        QCOMPARE(state->settings.ReadString("Sticker", "PrintOstat"), "0");
    }

    void aCopyOfABuiltInLabelIsChosen_data()
    {
        QTest::addColumn<QString>("file");
        QTest::addColumn<QString>("shown");
        // A template in the folder "Шаблоны" is listed by its bare name. One from another place is
        // shown as the user's own, with its file name.
        QTest::newRow("among the templates") << "Шаблоны/Моя.fr3"
                                             << "Моя";
        QTest::newRow("elsewhere") << "Моя.fr3"
                                   << "Пользовательская: Моя.fr3";
    }
    void aCopyOfABuiltInLabelIsChosen()
    {
        QFETCH(QString, file);
        QFETCH(QString, shown);
        TestState world;
        const auto state = world.start();
        load(*state, labelRows(1));
        TestParts parts(*state);
        PrintTab tab(parts, mayPrint);
        state->folder.subfolder("Шаблоны");
        const QString path = state->folder.file(file);
        const ScriptedDialogs dialogs({{"Сохранение макета", QStringList(path)}});
        // The click on sbEdTiket does not come back before the designer is closed, so all the
        // steps in it are laid down first: add a text, save under the new path, close.
        inNextDialog<ReportDesignerWindow>([](ReportDesignerWindow &designer) {
            designer.findChild<QAction *>("acText")->trigger();
            designer.findChild<QAction *>("acSaveAs")->trigger();
            designer.close();
        });
        tab.findChild<QPushButton *>("sbEdTiket")->click();
        auto *layouts = tab.findChild<QComboBox *>("cbRazm");
        QCOMPARE(layouts->currentText(), shown);

        LabelLayouts known(*state);
        // These layouts are separate from those of the tab, so they show what has really reached
        // the files.
        known.refresh();
        const auto textsOf = [&](const QString &name) {
            return known.load(nullptr, known.find(name))
                ->pages.first()
                .bands.first()
                .objects.size();
        };
        QVERIFY(layouts->findText("58х40 принтер этикеток") >= 0);
        // The copy has one object more than the built-in label. If the added text had gone into
        // the built-in label as well, both counts would be equal.
        QCOMPARE(textsOf(known.key(layouts->currentIndex())),
                 textsOf("58х40 принтер этикеток") + 1);
    }

    void theNameLiesOverOtherLines()
    {
        TestState world;
        const auto state = world.start();
        LabelLayouts layouts(*state);
        LabelSource source({labelRow(1)}, codeLayout(TableContent::Statuses), {});
        for (const int layout :
             {LabelLayouts::Label58x40, LabelLayouts::Label58x30, LabelLayouts::Sheet36}) {
            const ReportTemplate label = *layouts.load(nullptr, layout);
            // A copy that the designer has saved is read from a file again.
            for (const auto &each : {label, *readTemplate(writeTemplate(label))}) {
                // What is visible depends on the layout that the source was given last, so it is
                // set again for each copy. Writing and reading a template must keep all that this
                // choice rests on: Memo3 and Memo5 stay hidden, Memo2 and Memo6 stay visible.
                source.setLayout(each);
                QVERIFY(!source.isVisible(0, "Memo3") && !source.isVisible(0, "Memo5"));
                QVERIFY(source.isVisible(0, "Memo2") && source.isVisible(0, "Memo6"));
            }
        }
    }

    void aLookIntoTheBarcodeSettingsChangesNothing()
    {
        TestState world;
        const auto state = world.start();
        load(*state, labelRows(1));
        state->settings.WriteString("Sticker", "PriznakEAN", "1");
        TestParts parts(*state);
        PrintTab tab(parts, mayPrint);
        tab.findChild<QComboBox *>("cbRazm")->setCurrentIndex(LabelLayouts::WithEan13);
        tab.findChild<QLineEdit *>("edEan13")->setText("4601234567909");
        // The name is changed and the form is then rejected. Neither this change nor the closing
        // of the form may replace the barcode typed into the tab, which is why that is printed and
        // scanned at the end.
        inNextDialog<TEANForm>([](TEANForm &form) {
            form.findChild<QLineEdit *>("edNmEAN")->setText("777");
            form.reject();
        });
        tab.findChild<QPushButton *>("sbEANParam")->click();
        const QString pdf = world.folder.filePath("1.pdf");
        const ScriptedDialogs dialogs({{"PDF", QStringList(pdf)}});
        tab.findChild<QPushButton *>("sbPrintPdf")->click();
        QCOMPARE(scanEan(pdf), "4601234567909");
    }

    void symbolsOfOtherPrints_data()
    {
        QTest::addColumn<QStringList>("row");
        QTest::addColumn<bool>("hasCheckParts");
        QTest::addColumn<bool>("isPlain");
        QTest::addColumn<QString>("scanned");
        const QString code = labelRow(1).at(1);
        const QString sscc = "146012345600000013";
        // The row does have a check part, but without hasCheckParts the symbol ends after the
        // code.
        QTest::newRow("without check part") << labelRow(1) << false << false << GS + code;
        // A package has an SSCC of 18 digits and an empty check part. The "00" in front is the GS1
        // identifier for an SSCC; it is not in the row, so the program has to add it.
        QTest::newRow("one package")
            << QStringList{"1", sscc, ""} << true << false << GS + "00" + sscc;
        // hasPlainSymbols leaves out the GS at the start, but not the "00".
        QTest::newRow("list of packages")
            << QStringList{"1", sscc, ""} << true << true << "00" + sscc;
    }
    void symbolsOfOtherPrints()
    {
        QFETCH(QStringList, row);
        QFETCH(bool, hasCheckParts);
        QFETCH(bool, isPlain);
        TestState world;
        const auto state = world.start();
        LabelLayouts layouts(*state);
        LabelOptions options;
        options.hasCheckParts = hasCheckParts;
        options.hasPlainSymbols = isPlain;
        LabelSource source({row}, codeLayout(TableContent::Codes), options);
        const QString pdf = world.folder.filePath("1.pdf");
        const PreparedReport report(*layouts.load(nullptr, LabelLayouts::Label58x40), source);
        // An empty text means that the PDF was saved.
        QCOMPARE(saveReportPdf(report, pdf, {}), "");
        // QTEST fetches the column "scanned" by itself, so there is no QFETCH for it above.
        QTEST(scan(printedPages(pdf).value(0), QRectF(2, 2, 22, 22)), "scanned");
    }

    void packageLabels()
    {
        TestState world;
        const auto state = world.start();
        TestParts parts(*state);
        PrintTab tab(parts, mayPrint);
        const QString sscc = "146012345600000013";
        {
            // After "No" there is no layout to show, so no preview is awaited here. The block ends
            // these answers before the next ones are set up.
            const ScriptedDialogs dialogs({{"Хотите скачать его сейчас?", QMessageBox::No}});
            tab.showSsccLabels({sscc}, PrintTab::SsccSymbol::Gs1);
        }
        bool isShown = false;
        {
            const ScriptedDialogs dialogs({{"Хотите скачать его сейчас?", QMessageBox::Yes},
                                           {"успешно сохранен", QMessageBox::Ok}});
            // The flag is needed because this function simply would not run if no preview came up.
            inNextDialog<ReportPreview>([&](ReportPreview &) { isShown = true; });
            tab.showSsccLabels({sscc}, PrintTab::SsccSymbol::Gs1);
        }
        QVERIFY(isShown);

        LabelOptions options;
        // This source makes the bars carry the SSCC as well, so the label has two symbols with the
        // same number.
        options.ean.source = LabelEan::Sscc;
        LabelSource source({{"1", sscc, ""}}, codeLayout(TableContent::Codes), options);
        const QString pdf = world.folder.filePath("1.pdf");
        // No dialog is scripted here: the layout has been fetched above and is taken from the
        // folder without a question.
        QCOMPARE(
            saveReportPdf(PreparedReport(*ssccLayout(nullptr, state->folder), source), pdf, {}),
            "");
        const QImage page = printedPages(pdf).value(0);
        QCOMPARE(scan(page, QRectF(3, 22, 16, 16)), GS + "00" + sscc);
        // The bars are read without the GS that the square symbol starts with.
        QCOMPARE(scanBars(page, ZXing::BarcodeFormat::Code128), "00" + sscc);

        // A file that breaks off in its first tag takes the place of the good layout. It must lead
        // to a message and not to a preview.
        QVERIFY(writeWholeFile(state->folder.file("SSCC.fr3"), "<TfrxReport"));
        const ScriptedDialogs dialogs({{"Не удалось открыть макет", QMessageBox::Ok}});
        tab.showSsccLabels({sscc}, PrintTab::SsccSymbol::Gs1);
        // Removing fails if the file is gone or, on Windows, still open. So this also checks that
        // a layout which could not be read is neither deleted nor held.
        QVERIFY(QFile::remove(state->folder.file("SSCC.fr3")));
    }

    void typedBarcodesAreReadOrRefused_data()
    {
        QTest::addColumn<QString>("source");
        QTest::addColumn<QString>("typed");
        QTest::addColumn<QString>("fault");
        for (const QString &source : QStringList{"1", "2"}) { // the same one, new ones
            // The source is put before the name, which keeps the six rows apart, as in "1 blanks"
            // and "2 blanks". The row is returned so that its other two cells can be added.
            const auto row = [&](const QString &name) -> QTestData & {
                return QTest::newRow(qPrintable(source + " " + name)) << source;
            };
            row("blanks") << "4 670000 000018"
                          << "";
            // The first twelve digits, 467000000008, call for the check digit 7: 11 + 3 * 14 = 53,
            // and 7 are missing to 60. The last digit is 1, so the number is refused.
            row("wrong digit") << "4670000000081"
                               << "4670000000081 есть ошибка";
            row("missing digit") << "467000000018"
                                 << "13 цифр";
        }
    }
    void typedBarcodesAreReadOrRefused()
    {
        QFETCH(const QString, source);
        QFETCH(const QString, typed);
        QFETCH(const QString, fault);
        TestState world;
        const auto state = world.start();
        state->settings.WriteString("Sticker", "PriznakEAN", source);
        load(*state, labelRows(1));
        TestParts parts(*state);
        PrintTab tab(parts, mayPrint);
        tab.findChild<QComboBox *>("cbRazm")->setCurrentIndex(LabelLayouts::WithEan13);
        auto *field = tab.findChild<QLineEdit *>("edEan13");
        // The field may already hold a number, which the typed keys have to replace. Keys are used
        // instead of setText so that the text goes through the same input handling as a user's.
        field->selectAll();
        QTest::keyClicks(field, typed);
        const QString pdf = world.folder.filePath("1.pdf");
        // A refused barcode leads to its message only. The question for a PDF file is not in the
        // script then, as printing must stop before it.
        const ScriptedDialogs dialogs({fault.isEmpty()
                                           ? ScriptedDialogs::Answer("PDF", QStringList(pdf))
                                           : ScriptedDialogs::Answer(fault, QMessageBox::Ok)});
        tab.findChild<QPushButton *>("sbPrintPdf")->click();
        // No file may exist after a refusal. A barcode typed with blanks is printed without them.
        QCOMPARE(QFile::exists(pdf) ? scanEan(pdf) : "",
                 fault.isEmpty() ? QString(typed).remove(' ') : "");
    }

    void newBarcodesGoOnAfterEachPrint()
    {
        TestState world;
        const auto state = world.start();
        state->settings.WriteString("Sticker", "PriznakEAN", "2");
        load(*state, labelRows(3));
        const QString pdf = world.folder.filePath("1.pdf");
        // The number runs in the twelve digits before the check digit. Three labels take 1, 2 and
        // 3, so the second print starts at 4 and leaves 7 as the next one: 2900000000070. The
        // check digit is worked out anew for each number, so the whole numbers are not three
        // apart.
        for (const QString &first : QStringList{"2900000000018", "2900000000049"}) {
            TestParts parts(*state);
            PrintTab tab(parts, mayPrint); // as after a restart
            tab.findChild<QComboBox *>("cbRazm")->setCurrentIndex(LabelLayouts::WithEan13);
            tab.findChild<QLineEdit *>("edK")->setText("3");
            const ScriptedDialogs dialogs({{"PDF", QStringList(pdf)}});
            tab.findChild<QPushButton *>("sbPrintPdf")->click();
            QCOMPARE(scanEan(pdf), first);
        }
        QCOMPARE(state->settings.ReadString("Sticker", "EAN13"), "2900000000070");

        // Two copies of the program show the same number as the next one.
        TestParts parts(*state);
        // Both tabs are built before either prints, so both show 2900000000070. The first one uses
        // up three numbers, and the other must look at the settings again when it prints and start
        // at 2900000000100 instead of the number it shows. Both write the same file, so the scan
        // sees the later print.
        PrintTab one(parts, mayPrint);
        PrintTab other(parts, mayPrint);
        for (PrintTab *tab : {&one, &other}) {
            tab->findChild<QComboBox *>("cbRazm")->setCurrentIndex(LabelLayouts::WithEan13);
            const ScriptedDialogs dialogs({{"PDF", QStringList(pdf)}});
            tab->findChild<QPushButton *>("sbPrintPdf")->click();
        }
        QCOMPARE(scanEan(pdf), eanAfter("2900000000070", 3));
    }

    /// The preview may stay open for an hour.
    void newBarcodesAreNobodyElsesWhileTheUserLooksAtThem()
    {
        TestState world;
        const auto mine = world.start();
        mine->settings.WriteString("Sticker", "PriznakEAN", "2");
        // Both states come from one world and share its settings, like two running programs.
        // PriznakEAN is therefore written through one of them only.
        const auto theirs = world.start();
        TestParts parts(*mine);
        TestParts theirParts(*theirs);
        PrintTab tab(parts, mayPrint);
        PrintTab colleague(theirParts, mayPrint);
        for (PrintTab *each : {&tab, &colleague})
            each->findChild<QComboBox *>("cbRazm")->setCurrentIndex(LabelLayouts::WithEan13);
        load(*mine, labelRows(3));
        load(*theirs, labelRows(1));
        const QString first = "2900000000018";
        // Reads the number through the colleague's state, so it shows what another program would
        // get and not what the tab remembers.
        const auto next = [&] { return readLabelEan(theirs->settings, {}).number; };
        // Runs the given steps while the preview of the first tab is open. The click returns when
        // the preview has gone.
        const auto look = [&](const std::function<void()> &meanwhile) {
            inNextDialog<ReportPreview>([&](ReportPreview &) { meanwhile(); });
            tab.findChild<QPushButton *>("sbPrintCsv")->click();
        };
        look([&] {
            // Opening the preview already takes the three numbers, before anything is printed.
            QCOMPARE(next(), eanAfter(first, 3));
            tab.activated(); // as when the preview closes
        });
        // The preview has gone without a print, and nobody else has taken a number, so the three
        // are given back.
        QCOMPARE(next(), first); // nothing was printed
        QCOMPARE(tab.findChild<QLineEdit *>("edEan13")->text(), first);

        const QString pdf = world.folder.filePath("1.pdf");
        const ScriptedDialogs dialogs({{"PDF", QStringList(pdf)}});
        // The colleague prints one label while three numbers are held for the preview, so he gets
        // the fourth.
        look([&] { colleague.findChild<QPushButton *>("sbPrintPdf")->click(); });
        QCOMPARE(scanEan(pdf), eanAfter(first, 3));
        // Now the three cannot be given back: with the counter at the first number again, the
        // fourth would be handed out a second time. They are left unused.
        QCOMPARE(next(), eanAfter(first, 4)); // the colleague has gone on

        // Neither does a look at the settings take back what he prints meanwhile.
        inNextDialog<TEANForm>([&](TEANForm &form) {
            // The stored number moves on while the form is open. The form still knows the older
            // one and must not write it back when its button is clicked.
            theirs->settings.WriteString("Sticker", "EAN13", eanAfter(first, 9));
            form.findChild<QPushButton *>("SpeedButton1")->click();
        });
        tab.findChild<QPushButton *>("sbEANParam")->click();
        QCOMPARE(next(), eanAfter(first, 9));
    }

    void nothingIsPrintedWhenTheCheckSaysNo()
    {
        TestState world;
        const auto state = world.start();
        load(*state, labelRows(1));
        TestParts parts(*state);
        // No dialog is scripted and no preview awaited, as the check comes before all of them.
        PrintTab tab(parts, [](CodeTable::RowRange) { return false; });
        tab.findChild<QPushButton *>("sbPrintPdf")->click();
        tab.findChild<QPushButton *>("sbPrintCsv")->click();
        // The third argument is what ReadString gives for a missing entry, so this shows that the
        // fields are not saved either.
        QCOMPARE(state->settings.ReadString("Sticker", "Printer", "not saved"), "not saved");
    }

    void aDamagedTemplatePrintsNothing()
    {
        TestState world;
        const auto state = world.start();
        load(*state, labelRows(1));
        const QString damaged = world.folder.filePath("Битая.fr3");
        QFile file(damaged);
        QVERIFY(file.open(QFile::WriteOnly) && file.write("nothing") > 0);
        // Closing writes out what is still buffered; the tab reads the file through its path.
        file.close();
        state->settings.WriteString("Sticker", "PathMaket", damaged);
        TestParts parts(*state);
        PrintTab tab(parts, mayPrint);
        tab.findChild<QComboBox *>("cbRazm")->setCurrentIndex(LabelLayouts::User);
        // The two clicks below use up these answers between them. The damaged file is also the one
        // chosen when a file is asked for, so it has to be refused a second time instead of being
        // taken on trust.
        const ScriptedDialogs dialogs({{"Не удалось загрузить шаблон этикетки", QMessageBox::Ok},
                                       {"Выбор файла макета", QStringList(damaged)},
                                       {"Не удалось загрузить шаблон этикетки", QMessageBox::Ok}});
        tab.findChild<QPushButton *>("sbPrintCsv")->click();
        tab.findChild<QPushButton *>("sbEdTiket")->click();
    }

    void aTemplateOpenedInTheDesignerIsNotPrintedUnderAnotherName()
    {
        TestState world;
        const auto state = world.start();
        LabelLayouts layouts(*state);
        const QString own = world.folder.filePath("Своя.fr3");
        QVERIFY(QFile::copy(":/labels/label_user.fr3", own));
        const ScriptedDialogs dialogs({{"Выбор файла макета", QStringList(own)}});
        // design() blocks until the designer is closed. The timer is therefore started first and
        // fires in the event loop of the designer, when that is the active modal window.
        QTimer::singleShot(0, qApp, [] {
            QWidget *designer = QApplication::activeModalWidget();
            designer->findChild<QAction *>("acOpen")->trigger();
            designer->close();
        });
        LabelSource sample({labelRow(1)}, codeLayout(TableContent::Codes), {});
        layouts.design(nullptr, LabelLayouts::Label58x40, sample);

        const auto paper = [&](int layout) {
            return layouts.load(nullptr, layout)->pages.first().paper;
        };
        // The designer was opened for the label of 58 x 40 mm, but the file opened in it has 43 x
        // 25 mm. The file becomes the user's layout, and the built-in one keeps its own paper.
        QCOMPARE(paper(LabelLayouts::Label58x40), QSizeF(58, 40));
        QCOMPARE(paper(LabelLayouts::User), QSizeF(43, 25));
    }

    void aNewTemplateWithoutAFileChangesNoLayout()
    {
        TestState world;
        const auto state = world.start();
        LabelLayouts layouts(*state);
        // The new template is changed by an added text, so closing asks whether to save it.
        // Discard leaves it without a file, and a layout without a file cannot be chosen.
        const ScriptedDialogs dialogs({{"Сохранить новую этикетку", QMessageBox::Discard}});
        inNextDialog<ReportDesignerWindow>([](ReportDesignerWindow &designer) {
            designer.findChild<QAction *>("acNew")->trigger();
            designer.findChild<QAction *>("acText")->trigger();
            designer.close();
        });
        LabelSource sample({labelRow(1)}, codeLayout(TableContent::Codes), {});
        const QString key = layouts.design(nullptr, LabelLayouts::Label58x40, sample);
        // design() returns the key of the layout to choose afterwards, here still the one it was
        // called with.
        QCOMPARE(key, layouts.key(LabelLayouts::Label58x40));
        QCOMPARE(layouts.load(nullptr, LabelLayouts::Label58x40)->pages.first().paper,
                 QSizeF(58, 40));
    }

    void aCodeWithoutItsCheckPartIsRefused()
    {
        TestState world;
        const auto state = world.start();
        GridModel::Row cut = labelRow(2);
        // Only the check part loses its last character; the code in column 1 stays whole.
        cut[2].chop(1);
        load(*state, {labelRow(1), cut});
        TestParts parts(*state);
        PrintTab tab(parts, mayPrint);
        const ScriptedDialogs dialogs({{"ПЕЧАТЬ  ЭТИКЕТКИ  НЕ  ВОЗМОЖНА", QMessageBox::Ok}});
        // Rows are counted from 0, so this is the cut one. The message is the only dialog in the
        // script, so nothing may be shown or printed after it.
        tab.printRow(1);
    }
};

REGISTER_TEST(TestLabelPrint)

#include "test_label_print.moc"
