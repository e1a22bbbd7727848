#include "code_table.h"
#include "edo_documents.h"
#include "edo_viewer.h"
#include "next_dialog.h"
#include "practice_company.h"
#include "scripted_dialogs.h"
#include "sign_form.h"
#include "string_grid.h"
#include "test_registry.h"
#include "text.h"
#include "upd_reader.h"
#include "whole_file.h"

#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QSignalSpy>

namespace
{
const PracticeInvoice::Party seller{"7811000000", "ООО \"Шинный двор\" & <сын>"};
const QString firstCode = "0104601234567893215aaaaaaaaaaaa";
const QString secondCode = "0104601234567893215bbbbbbbbbbbb";
const QString thirdCode = "0104601234567893215cccccccccccc";

void nameSigner(TSignForm &dialog)
{
    dialog.findChild<QLineEdit *>("edFam")->setText("Кассин");
    dialog.findChild<QLineEdit *>("edName")->setText("Лев");
}

/// Signs as the director, as soon as the dialog opens.
void signInNextDialog()
{
    inNextDialog<TSignForm>([](TSignForm &dialog) {
        nameSigner(dialog);
        dialog.findChild<QLineEdit *>("edPost")->setText("Директор");
        dialog.findChild<QPushButton *>("bbSign")->click();
    });
}
} // namespace

/// Invoices that have come in, seen by the buyer.
class TestEdoDocuments : public QObject
{
    Q_OBJECT

    struct World : PracticeCompany {
        World()
        {
            signIn();
            xml = makePracticeInvoice("415", seller, {inn, "ООО Покупатель"},
                                      {{"Шина \"Лето\"", 4500, {firstCode, secondCode}},
                                       {"Шина Зима", 5000, {thirdCode}}});
            document.id = stand.edo.addSent(xml);
            document.type = "524";
            document.status = "Требуется подпись";
        }
        KeptEdoDocument::State kept() { return stand.edo.documents().constLast().state; }

        QByteArray xml;
        ListedEdoDocument document;
        QWidget window;
        EdoDocuments documents{exchange};
        QSignalSpy changed{&documents, &EdoDocuments::documentChanged};
        QSignalSpy moved{&documents, &EdoDocuments::codesMoved};
    };

private slots:
    void buyerSeesAndAcceptsAnInvoice()
    {
        World world;
        ScriptedDialogs dialogs({{"Документ успешно подписан", QMessageBox::Ok}});
        inNextDialog<Tfrm_EDO>([&](Tfrm_EDO &viewer) {
            QVERIFY(
                viewer.findChild<QLabel *>("pNameSF")->text().startsWith("Счет-фактура № 415 от "));
            QCOMPARE(viewer.findChild<QLineEdit *>("edSeller")->text(), seller.name);
            QCOMPARE(viewer.findChild<QLineEdit *>("edSellerINN")->text(),
                     seller.inn + "/770001001");
            const auto *lines = viewer.findChild<StringGrid *>("sgEDO");
            QCOMPARE(lines->grid().row(0),
                     (QStringList{"1", "Шина \"Лето\"", "796", "", "2", "4500,00", "9000,00", "20%",
                                  "1800,00", "10800,00", "2", "", ""}));
            QVERIFY(lines->isColumnHidden(3));
            QCOMPARE(viewer.findChild<QLabel *>("lbItogEDO")->text(),
                     "Всего к оплате: 16\u00A0800,00      Кодов в документе: 3");
            signInNextDialog();
            viewer.findChild<QPushButton *>("SpeedButton3")->click();
            QVERIFY(!viewer.findChild<QPushButton *>("SpeedButton3")->isEnabled());
        });
        world.documents.run(&world.window, EdoCommand::View, world.document);
        QCOMPARE(world.kept(), KeptEdoDocument::Accepted);
        QCOMPARE(world.changed.size(), 1);
        QCOMPARE(world.state.settings.ReadString(world.inn, "Post"), "Директор");
    }

    void acceptanceTellsThatCodesAreWithdrawn()
    {
        World world;
        world.xml.replace(toWindows1251(u"</СвСчФакт>"),
                          toWindows1251(u"<ИнфПолФХЖ1><ТекстИнф Идентиф=\"СвВыбытияМАРК\" "
                                        u"Значен=\"1\"/></ИнфПолФХЖ1></СвСчФакт>"));
        world.document.id = world.stand.edo.addSent(world.xml);
        inNextDialog<TSignForm>([](TSignForm &dialog) {
            const QString told = dialog.findChild<QLabel *>("lbDocument")->text();
            QVERIFY2(told.section("\r\n", 0, 0).endsWith(", КОДЫ БУДУТ ВЫВЕДЕНЫ ИЗ ОБОРОТА"),
                     qPrintable(told));
            dialog.reject();
        });
        world.documents.run(&world.window, EdoCommand::Accept, world.document);
        QCOMPARE(world.kept(), KeptEdoDocument::Sent);
    }

    /// The first button has the focus, and a scanner ends each code with Enter.
    void noScanSigns()
    {
        PracticeCompany company;
        TSignForm dialog(company.state, {}, nullptr);
        dialog.show();
        QVERIFY(QTest::qWaitForWindowActive(&dialog));
        auto *sign = dialog.findChild<QPushButton *>("bbSign");
        QVERIFY(sign->hasFocus());
        QSignalSpy pressed(sign, &QPushButton::clicked);
        for (QWidget *focused : QList<QWidget *>{sign, dialog.findChild<QLineEdit *>("edFam")}) {
            focused->setFocus();
            QTest::keyClicks(focused, firstCode);
            QTest::keyClick(focused, Qt::Key_Return);
        }
        QCOMPARE(pressed.size(), 0);
        const ScriptedDialogs dialogs({{"Укажите", QMessageBox::Ok}});
        QTest::keyClick(sign, Qt::Key_Space);
        QCOMPARE(pressed.size(), 1);
    }

    void nothingIsAcceptedWithoutASigner()
    {
        World world;
        ScriptedDialogs dialogs(
            {{"фамилию и имя", QMessageBox::Ok}, {"должность", QMessageBox::Ok}});
        inNextDialog<TSignForm>([](TSignForm &dialog) {
            QVERIFY(dialog.findChild<QWidget *>("bbSave")->isHidden());
            dialog.findChild<QLineEdit *>("edFam")->setText("Кассин");
            dialog.findChild<QPushButton *>("bbSign")->click();
            nameSigner(dialog);
            dialog.findChild<QPushButton *>("bbSign")->click();
            QVERIFY(dialog.isVisible());
        });
        world.documents.run(&world.window, EdoCommand::Accept, world.document);
        QCOMPARE(world.kept(), KeptEdoDocument::Sent);
        QCOMPARE(world.changed.size(), 0);
    }

    void codesGoToTheTable()
    {
        World world;
        const auto identifiers = [&world] {
            QStringList found;
            for (int row = 0; row < world.state.codeTable.rows(); ++row)
                found << world.state.codeTable.text(row, CodeTable::Identifier);
            return found;
        };
        world.documents.run(&world.window, EdoCommand::ViewCodes, world.document);
        QCOMPARE(identifiers(), (QStringList{firstCode, secondCode, thirdCode}));

        inNextDialog<Tfrm_EDO>([](Tfrm_EDO &viewer) {
            // Out of a file: the service knows nothing of it.
            QVERIFY(viewer.findChild<QWidget *>("Panel2")->isHidden());
            QVERIFY(viewer.findChild<QWidget *>("Panel4")->isHidden());
            viewer.findChild<StringGrid *>("sgEDO")->setCurrentRow(1);
            viewer.findChild<QComboBox *>("cbVidEDO")->setCurrentText("Позиция");
            viewer.findChild<QPushButton *>("sbSkanEDO")->click();
        });
        const QString fileName = world.folder.filePath("upd.xml");
        QVERIFY(writeWholeFile(fileName, world.xml));
        ScriptedDialogs dialogs({{"Файл выгрузки документа из ЭДО", QStringList(fileName)}});
        world.documents.openFile(&world.window);
        QCOMPARE(identifiers(), QStringList(thirdCode));
        QCOMPARE(world.moved.size(), 2);
    }

    void filesAreSavedAsTheyCome()
    {
        World world;
        const QString fileName = world.folder.filePath("Счет.xml");
        {
            ScriptedDialogs dialogs({{"Cохранение xml-документа", QStringList(fileName)},
                                     {"успешно сохранен в файл " + fileName, QMessageBox::Ok}});
            world.documents.run(&world.window, EdoCommand::SaveXml, world.document);
        }
        QCOMPARE(readWholeFile(fileName), world.xml);

        world.stand.server.disturbNext("/", PracticeServer::Trouble::HangUpHalfway);
        ScriptedDialogs dialogs({{"Cохранение xml-документа", QStringList(fileName)},
                                 {"Не удалось скачать xml-документ", QMessageBox::Ok}});
        world.documents.run(&world.window, EdoCommand::SaveXml, world.document);
        QCOMPARE(readWholeFile(fileName), world.xml);
    }

    void signerIsAskedForWhatTheDocumentNeeds()
    {
        using Field = SignQuestion::Field;
        UpdDocument document;
        document.seller.inn = "770000001600";
        QCOMPARE(signerFieldOf(document), Field::Post);
        document.format = UpdFormat::V501;
        QCOMPARE(signerFieldOf(document), Field::Ogrn);
        document.seller.ogrn = "304770000000001";
        QCOMPARE(signerFieldOf(document), Field::None);
        document.seller.inn = "7700000016";
        QCOMPARE(signerFieldOf(document), Field::Post);

        World world;
        world.state.settings.WriteString(world.inn, "Post", "Кассир");
        TSignForm dialog(world.state, {.field = Field::Ogrn}, nullptr);
        nameSigner(dialog);
        dialog.findChild<QLineEdit *>("edPost")->setText("304770000000001");
        dialog.findChild<QPushButton *>("bbSign")->click();
        QCOMPARE(dialog.result(), int(TSignForm::Sign));
        QCOMPARE(dialog.ogrn(), "304770000000001");
        QCOMPARE(dialog.signer().post, "Кассир");
        QCOMPARE(world.state.settings.ReadString(world.inn, "Post"), "Кассир");
    }

    void fullNamesAreSplit()
    {
        const std::pair<QString, QStringList> names[] = {
            {" Кассин  Лев Ильич ", {"Кассин", "Лев", "Ильич"}},
            {"Кассин Лев", {"Кассин", "Лев", ""}},
            {"Лев", {"", "Лев", ""}},
            {"Алиев Али Вели оглы", {"Алиев", "Али", "Вели оглы"}}};
        for (const auto &[fullName, parts] : names) {
            const PersonName name = TSignForm::SplitFIO(fullName);
            QCOMPARE((QStringList{name.surname, name.name, name.patronymic}), parts);
        }
    }
};

REGISTER_TEST(TestEdoDocuments)
#include "test_edo_documents.moc"
