#include "test_registry.h"

#include "code_enquiry.h"
#include "code_information.h"
#include "code_report.h"
#include "data_matrix.h"
#include "info_km.h"
#include "next_dialog.h"
#include "operator_exchange.h"
#include "practice_certificate.h"
#include "practice_operator.h"
#include "scripted_dialogs.h"
#include "test_state.h"
#include "text.h"

#include <QPrintPreviewDialog>
#include <QPrintPreviewWidget>
#include <QPushButton>
#include <QScrollBar>
#include <QTextEdit>
#include <QTimer>

namespace
{
const QString code = "0104601234567893210000000000001";

/// The report's lines, those with a colour of their own marked.
QStringList marked(const TextReport &report)
{
    QStringList lines;
    for (const ReportLine &line : report)
        lines << QString(line.colour ? 1 : 0, u'*') + line.text;
    return lines;
}
} // namespace

class TestCodeReport : public QObject
{
    Q_OBJECT

private slots:
    void informationIsReadable()
    {
        const TextReport report = PrintInfoOneCisTrueApi(
            R"([{"errorMessage":"Чужой","errorCode":"7","cisInfo":{"cis":"0104601234567893",
                "parent":"1234567890123456789012345","status":"INTRODUCED","statusEx":"EMPTY",
                "productGroup":"tires","emissionDate":"2024-03-05T10:15:00.000Z",
                "markWithdraw":true,"child":["A"],
                "certDoc":[{"type":"CONFORMITY_CERTIFICATE","number":"С-1","date":"2023-01-02"},
                           {"wellNumber":"12"}, {}],
                "licences":[{"licenceNumber":"Л-1","licenceDate":"?"}]}}])",
            code);
        QCOMPARE(
            marked(report),
            QStringList({"           ИНФОРМАЦИЯ О КОДЕ МАРКИРОВКИ",
                         "         0104601234567893210000000000001", " ", "*ОШИБКА (7) Чужой",
                         "Код идентификации (cis):                0104601234567893",
                         "*АГРЕГИРОВАН В УПАКОВКУ:                 ATK=1234567890123456789012345",
                         "*Статус товара/КИ:                       В ОБОРОТЕ (INTRODUCED)",
                         "Товарная группа:                        Шины и покрышки (tires)",
                         "Дата эмиссии КИ:                        05.03.2024  13:15",
                         "*ПРОДАН ПО ЧЕКУ НЕ ОТ ВЛАДЕЛЬЦА!         ДА", " ",
                         "---------------------------------------- ",
                         "Дочерние коды в упаковке:                ",
                         "                                        A",
                         "*               СВЕДЕНИЯ О РАЗРЕШИТЕЛЬНОЙ ДОКУМЕНТАЦИИ   ",
                         "Сертификат соответствия                 С-1 от 02.01.2023",
                         "Номера скважин:                         12",
                         "*             СВЕДЕНИЯ О ЛИЦЕНЗИЯХ НА ПОЛЬЗОВАНИЕ НЕДРАМИ  ",
                         "Лицензия на пользование недрами:        Л-1 от ?"}));
        for (const char *answer : {"", "{}", "[]", "<html>"})
            QCOMPARE(marked(PrintInfoOneCisTrueApi(answer, code)).value(3),
                     "*КОД МАРКИРОВКИ НЕ НАЙДЕН В СИСТЕМЕ ИЛИ СОДЕРЖИТ ОШИБКУ!");
    }

    void historyRunsForward()
    {
        const QByteArray answer = R"([
            {"operationDate":"2024-03-05T10:15:00Z","status":"APPLIED","docId":"d2"},
            {"status":"EMITTED"},
            {"operationDate":"2023-12-31T23:59:00Z","status":"APPLIED","docId":" "}])";
        const TextReport report = PrintHistoryCisTrueApi(answer, [](const QString &id) {
            return id == "d2" ? QString("Отгрузка") : QString("?");
        });
        QCOMPARE(marked(report).mid(2),
                 QStringList({"           ИСТОРИЯ КОДА МАРКИРОВКИ",
                              "01.01.2024 02:59  Статус:               НАНЕСЕН (ПОЛУЧЕН)",
                              "05.03.2024 13:15  Статус:               НАНЕСЕН (ОПЛАЧЕН)\r\n"
                              "                  Документ:             Отгрузка\r\n"
                              "                  ID документа:         d2",
                              "  Статус:               ЭМИТИРОВАН"}));
    }

    void enquiryShowsCodeAndHistory()
    {
        TestState test;
        const std::unique_ptr<ProgramState> state = test.start();
        PracticeOperator stand;
        stand.server.writeHosts(state->settings);
        state->session.accept(stand.signIn.giveBearerToken(PracticeInn));
        OperatorExchange exchange(*state);
        const MarkedUnit unit = stand.books.emitCode("04601234567893", PracticeInn);
        const QString id =
            stand.monitoring.addDocument({.type = "LP_INTRODUCE_GOODS", .inn = PracticeInn});
        stand.books.setStatus(unit.cis, "INTRODUCED", id, "LP_INTRODUCE_GOODS");

        QString text;
        inNextDialog<TInfoKM>(
            [&](TInfoKM &dialog) { text = dialog.findChild<QTextEdit *>("reKod")->toPlainText(); });
        showCodeInformation(nullptr, exchange, unit.cis, encodeDataMatrix(unit.cis));
        QVERIFY(text.contains("В ОБОРОТЕ (INTRODUCED)"));
        QVERIFY(text.contains("Документ:             Ввод в оборот. Производство РФ\n"));
        QVERIFY(text.contains("ID документа:         " + id));

        // What went wrong must not pass for a code that the service doesn't know.
        const QString path = "/api/v3/true-api/cises/info";
        stand.server.disturbNext(path, PracticeServer::Trouble::HangUp);
        stand.server.answerNext(path, {401, R"({"error_message":"Токен просрочен"})"});
        stand.server.answerNext(path, {503, "<html>"});
        ScriptedDialogs dialogs(
            {{"Сервер честного знака не отвечает или отсутствует интернет", QMessageBox::Ok},
             {"Ошибка: Токен просрочен", QMessageBox::Ok},
             {"Ошибка: Сервис недоступен", QMessageBox::Ok}});
        for (int i = 0; i < 3; ++i)
            showCodeInformation(nullptr, exchange, unit.cis, {});
    }

    void reportIsSavedAsText()
    {
        const QTemporaryDir folder;
        TInfoKM dialog;
        dialog.addReport({{"Первая", Qt::red}, {"Вторая\r\nтретья"}});
        dialog.addReport({{"Итог"}});
        auto *save = dialog.findChild<QPushButton *>("SpeedButton3");
        {
            const QString name = folder.filePath("info.txt");
            ScriptedDialogs dialogs(
                {{"Сохранить", QStringList(name)},
                 {"Информация успешно записана в файл  " + name, QMessageBox::Ok}});
            save->click();
            QFile file(name);
            QVERIFY(file.open(QIODevice::ReadOnly));
            QCOMPARE(file.readAll(), toWindows1251(u"Первая\r\nВторая\r\nтретья\r\nИтог\r\n"));
        }
        ScriptedDialogs dialogs({{"Сохранить", QStringList(folder.filePath("none/info.txt"))},
                                 {"Ошибка создания файла", QMessageBox::Ok}});
        save->click();
    }

    void longReportOpensAtItsBeginning()
    {
        TInfoKM dialog;
        dialog.addReport(TextReport(150, {"Строка"}));
        dialog.addReport({{"Итог"}});
        dialog.show();
        QVERIFY(QTest::qWaitForWindowExposed(&dialog));
        const QScrollBar *bar = dialog.findChild<QTextEdit *>("reKod")->verticalScrollBar();
        QVERIFY(bar->maximum() > 0);
        QCOMPARE(bar->value(), 0);
    }

    void longReportIsPrintedOnSeveralPages()
    {
        TInfoKM dialog;
        dialog.addReport(TextReport(150, {"Строка"}));
        int pages = 0;
        QTimer look;
        connect(&look, &QTimer::timeout, this, [&pages] {
            auto *preview = qobject_cast<QPrintPreviewDialog *>(QApplication::activeModalWidget());
            if (!preview)
                return;
            pages = preview->findChild<QPrintPreviewWidget *>()->pageCount();
            if (pages > 0)
                preview->reject();
        });
        look.start(10);
        dialog.findChild<QPushButton *>("SpeedButton1")->click();
        QCOMPARE(pages, 3);
    }

    void serviceDatesBecomeReadable()
    {
        QCOMPARE(ApiDateToText("2024-03-05T21:15:00.000Z"), "06.03.2024");
        QCOMPARE(ApiDateToText("2024-03-05"), "05.03.2024");
        QCOMPARE(ApiTimeToText("2024-03-05T21:15:00Z", " "), "06.03.2024 00:15");
        QCOMPARE(ApiTimeToText("2024-03-05T21:15:00+03:00", " "), "05.03.2024 21:15");
        QCOMPARE(ApiTimeToText("2024-03-05T21:15:00", " "), "05.03.2024 21:15");
        QCOMPARE(ApiDateToText("2024-3-5"), "");
    }
};

REGISTER_TEST(TestCodeReport)
#include "test_code_report.moc"
