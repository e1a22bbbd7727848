#include "download_outcome.h"

#include "code_download.h"

namespace
{
QString failuresText(const QList<DownloadReport::Failure> &failures)
{
    QString text;
    for (const DownloadReport::Failure &failure : failures)
        text += "\r\n" + failure.gtin + ": " + QString(failure.reason).replace("\r\n", " ");
    return text;
}
} // namespace

DownloadOutcome outcomeOf(const DownloadReport &report)
{
    using Kind = DownloadOutcome::Kind;
    const QString notSaved = report.failures.isEmpty()
                                 ? QString()
                                 : "\r\n\r\nНе получены подзаказы:" + failuresText(report.failures);
    const QString saved = "Всего создано файлов " + QString::number(report.saved()) + " шт.";
    const QString question = "\r\n\r\nВы хотите продолжить работу с кодами?";

    if (report.saved() == 0) {
        return {Kind::Message, QMessageBox::Critical,
                "Не удалось получить ни одного заказа. Попробуйте позже" + notSaved};
    }
    // Sets go on to their own tab only together with several files of their contents.
    if (report.setFiles.size() == 1 && report.files.size() <= 1) {
        if (notSaved.isEmpty())
            return {};
        return {Kind::Message, QMessageBox::Warning, saved + notSaved};
    }
    if (!notSaved.isEmpty())
        return {Kind::Question, QMessageBox::Warning, saved + notSaved + question};
    if (report.saved() == 1) {
        return {Kind::Question, QMessageBox::Question,
                "Коды маркировки успешно сохранены в файл\r\n" + report.files.first() + question};
    }
    return {Kind::Question, QMessageBox::Question,
            "Все заказы успешно сохранены\r\n" + saved + question};
}

QString restoredCodesText(const RestoredCodes &restored)
{
    QStringList parts;
    if (!restored.files.isEmpty()) {
        parts << "В прошлый раз программа закрылась, не закончив получение кодов. "
                 "Полученные коды сохранены:\r\n" +
                     restored.files.join("\r\n");
    }
    if (!restored.unanswered.isEmpty()) {
        QString text = "В прошлый раз программа запросила коды, но не получила ответа. Если у этих "
                       "подзаказов в журнале «Доступно» 0, получите их коды кнопкой «Скачать "
                       "повторно массив кодов»:";
        for (const SubOrder &subOrder : restored.unanswered)
            text += "\r\nГТИН " + subOrder.gtin + ", заказ " + subOrder.orderId;
        parts << text;
    }
    return parts.join("\r\n\r\n");
}
