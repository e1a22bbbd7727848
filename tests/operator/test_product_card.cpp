/*
 * Checks how a product card from the national catalogue becomes report text, and how that text,
 * the catalogue page and the photograph reach the operator. The rendering test feeds JSON straight
 * to PrintProductCard; the others call the show functions against a practice server whose next
 * answers can be replaced path by path. Those functions block in a modal dialog, so a reader armed
 * beforehand collects the tabs and the text and closes it, while ScriptedDialogs answers the
 * message boxes.
 */
#include "test_registry.h"

#include "code_enquiry.h"
#include "data_matrix.h"
#include "info_km.h"
#include "practice_company.h"
#include "product_card.h"
#include "product_window.h"
#include "scripted_dialogs.h"

#include <QTabWidget>
#include <QTextEdit>
#include <QTimer>

namespace
{
const QString publishedTyre = "04601234567893";

/// The report's lines, those in red or another colour coloured.
QStringList coloured(const TextReport &report)
{
    QStringList lines;
    // A set and valid colour gives a count of 1, hence one leading asterisk; otherwise the count
    // is 0 and the text stays as it is. One string list can thus check wording and colour
    // together.
    for (const ReportLine &line : report)
        lines << QString(line.colour && line.colour->isValid() ? 1 : 0, u'*') + line.text;
    return lines;
}

/// What the next dialog shows: its tabs, then the report.
void readNextDialog(QStringList &tabs, QString &report)
{
    // The zero timer fires once an event loop runs, here the nested one of the modal dialog, so
    // the reader must be armed before the blocking call. The lambda refers to the caller's
    // variables, which must outlive the dialog.
    QTimer::singleShot(0, qApp, [&] {
        auto *dialog = qobject_cast<TInfoKM *>(QApplication::activeModalWidget());
        // A message box or no window at all may be active; the reader then arms itself again for a
        // later turn of the loop.
        if (!dialog) {
            readNextDialog(tabs, report);
            return;
        }
        const auto *pages = dialog->findChild<QTabWidget *>("pcInfo");
        // Names are appended, so a caller that reuses its list clears it first; the report is
        // replaced.
        for (int i = 0; i < pages->count(); ++i)
            tabs << pages->tabText(i);
        report = dialog->findChild<QTextEdit *>("reKod")->toPlainText();
        // Ends the modal loop, which lets the blocked show call return to the test.
        dialog->reject();
    });
}
} // namespace

class TestProductCard : public QObject
{
    Q_OBJECT

private slots:
    void cardIsReadable()
    {
        // Level box with multiplier 4 becomes "Транспортная (box) 4 шт.", and is_set 1 becomes
        // НАБОР. Attribute values may be numbers or strings; the blank unit of the colour leaves
        // nothing behind "черный".
        const ProductReport report = PrintProductCard(
            R"({"result":[{"good_name":"Шины","brand_name":"Б","good_id":7,"good_status":"notsigned",
                "is_set":1,"create_date":"2024-01-02","good_url":"адрес",
                "identified_by":[{"type":"gtin","value":"1","level":"box","multiplier":4}],
                "good_attrs":[{"attr_name":"Вес","attr_value":9,"attr_value_type":"кг"},
                              {"attr_name":"Цвет","attr_value":"черный","attr_value_type":" "}],
                "set_gtins":[{"gtin":"46","quantity":2}]}]})",
            publishedTyre);
        QCOMPARE(
            coloured(report.text),
            QStringList(
                {" ",
                 "           ИНФОРМАЦИЯ О КАРТОЧКЕ ИЗ ГС1 РУС",
                 " ",
                 "Наименование товара:                    Шины",
                 "Товарный знак:                          Б",
                 "ID товара в каталоге:                   7",
                 "Статус в каталоге:                      Ожидает подписания",
                 "Назначение карточки:                    НАБОР",
                 "Дата создания карточки:                 2024-01-02",
                 "*-----------------------  Информация об упаковках ---------------------------",
                 "",
                 "Глобальный штрих-код GTIN:              1",
                 "Уровень упаковки:                       Транспортная (box) 4 шт.",
                 "*--------------------------- Реквизиты товара -------------------------------",
                 "",
                 "Вес:                                    9 кг",
                 "Цвет:                                   черный",
                 "*-----------------------------  Состав набора -------------------------------",
                 "",
                 "ГТИН:    46    Количество:              2",
                 "",
                 QString(77, '='),
                 ""}));
        QCOMPARE(report.page, "адрес");

        // mid(3, 3) leaves out the three header lines. With no product in the answer the code
        // comes from the second argument and is shown without its leading zero.
        for (const char *unknown : {"{}", R"({"apiversion":3,"result":[],"error":null})"})
            QCOMPARE(coloured(PrintProductCard(unknown, publishedTyre).text).mid(3, 3),
                     QStringList({"Глобальный код (штрих-код):         4601234567893", " ",
                                  "*ГЛОБАЛЬНЫЙ КОД ТОВАРА НЕ ЗАРЕГИСТРИРОВАН В ГС1!"}));
        // Unlike an empty result with a null error, these answers do not count as an unregistered
        // product: no JSON, a bare array, or an error that is set.
        for (const char *answer : {"", "<html>", "[]", R"({"result":[],"error":"later"})"})
            QCOMPARE(coloured(PrintProductCard(answer, publishedTyre).text).last(),
                     "*Ошибка в структуре принятых данных");
    }

    void pageAndPictureAreOfferedWhenTheyExist()
    {
        PracticeCompany company;
        company.signIn();
        company.stand.books.addCard({.gtin = publishedTyre, .name = "Шина"});
        QStringList tabs;
        QString report;
        readNextDialog(tabs, report);
        showProductCard(nullptr, company.exchange, publishedTyre, {});
        QCOMPARE(tabs, QStringList({"Информация", "Каталог ЧЗ", "Фотография"}));
        QVERIFY(report.contains("Шина"));
        // The site is another one than the service, and gets no token.
        for (const PracticeRequest &request : company.stand.server.requests("/site"))
            QVERIFY(request.header("Authorization").isEmpty());

        // The page fails by its status, the picture by its content, which is no image although the
        // status is 200. Each loses its tab, and the information tab remains.
        company.stand.server.answerNext("/site/product", {404, ""});
        company.stand.server.answerNext("/site/picture", {200, "no picture"});
        tabs.clear();
        readNextDialog(tabs, report);
        showProductCard(nullptr, company.exchange, publishedTyre, {});
        QCOMPARE(tabs, QStringList("Информация"));
    }

    void thePictureCanBeSeenAlone()
    {
        PracticeCompany company;
        PracticeServer &server = company.stand.server;
        QStringList tabs;
        QString report;
        readNextDialog(tabs, report);
        showProductPicture(nullptr, company.exchange, "Мыло", server.url("/site/picture"));
        QCOMPARE(tabs, QStringList("Фотография"));
        server.answerNext("/site/picture", {404, ""});
        // No reader is armed for this call: without a picture a message box takes the place of the
        // dialog.
        const ScriptedDialogs dialogs({{"Не удалось получить фотографию", QMessageBox::Ok}});
        showProductPicture(nullptr, company.exchange, "Мыло", server.url("/site/picture"));
    }

    void failuresAreTold()
    {
        PracticeCompany company;
        company.signIn();
        PracticeServer &server = company.stand.server;
        // Three faults queue up for one path, and each call below uses up one. The Retry-After of
        // 30 supplies the seconds named in the third message.
        server.disturbNext("/v3/product", PracticeServer::Trouble::HangUp);
        server.answerNext("/v3/product", {500, ""});
        server.answerNext("/v3/product", {429, "", {"Retry-After: 30"}});
        ScriptedDialogs dialogs(
            {{"Национальный каталог не доступен или отсутствует интернет", QMessageBox::Ok},
             {"Ошибка получения данных из GS1 rus (500). ", QMessageBox::Ok},
             {"Следующий запрос будет возможен через 30 сек.", QMessageBox::Ok}});
        showProductCard(nullptr, company.exchange, publishedTyre, {});
        showProductCard(nullptr, company.exchange, publishedTyre, {});
        QStringList tabs;
        QString report;
        // Status 429 brings the card dialog as well as a message box; the reader passes over the
        // box until the dialog is active.
        readNextDialog(tabs, report);
        showProductCard(nullptr, company.exchange, publishedTyre, {});
        QVERIFY(report.startsWith("ВНИМАНИЕ! ОГРАНИЧЕНИЕ GS1 Rus!!!"));
    }

    void scannedCodeBringsItsCard()
    {
        PracticeCompany company;
        company.signIn();
        const MarkedUnit unit = company.stand.books.emitCode(publishedTyre, company.inn);
        QStringList tabs;
        QString report;
        readNextDialog(tabs, report);
        showScannedCode(nullptr, company.exchange, unit.cis, encodeDataMatrix(unit.cis));
        QVERIFY(report.indexOf("ИНФОРМАЦИЯ О КОДЕ МАРКИРОВКИ") <
                report.indexOf("ИНФОРМАЦИЯ О КАРТОЧКЕ ИЗ ГС1 РУС"));
        // The unit was emitted for a 14-digit code, but the catalogue is asked for 13 digits,
        // without the leading zero.
        QCOMPARE(company.stand.server.requests("/v3/product").last().parameter("gtin"),
                 "4601234567893");

        // These 18 digits lead to no card: the scan gives a report without one, and asking for the
        // card directly gives a message.
        readNextDialog(tabs, report);
        showScannedCode(nullptr, company.exchange, "146012345678901234", {});
        QVERIFY(!report.contains("ГС1"));
        const ScriptedDialogs dialogs(
            {{"Проверка возможна только по GTIN или штрих-коду!", QMessageBox::Ok}});
        showCardOfCode(nullptr, company.exchange, "146012345678901234", {});
    }
};

REGISTER_TEST(TestProductCard)
#include "test_product_card.moc"
