#include "download_outcome.h"

#include "code_download.h"
#include "dates.h"
#include "restored_codes.h"
#include "short_list.h"
#include "unsaved_orders.h"

namespace
{
QString failuresText(const QList<DownloadReport::Failure> &failures)
{
    QString text;
    for (const DownloadReport::Failure &failure : failures)
        text += "\r\n" + failure.gtin + ": " + QString(failure.reason).replace("\r\n", " ");
    return text;
}

QString namesOf(const QList<SubOrder> &subOrders)
{
    QString text;
    for (const SubOrder &subOrder : subOrders)
        text += "\r\n" + nameOf(subOrder);
    return text;
}
} // namespace

DownloadOutcome outcomeOf(const DownloadReport &report)
{
    using Kind = DownloadOutcome::Kind;
    QString notSaved;
    if (!report.failures.isEmpty())
        notSaved = "\r\n\r\nНе получены подзаказы:" + failuresText(report.failures);
    if (!report.shortfalls.isEmpty())
        notSaved +=
            "\r\n\r\n" + shortfallText(report) + "\r\nОстальные коды остаются в журнале заказов";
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

QString shortfallText(const DownloadReport &report)
{
    if (report.shortfalls.isEmpty())
        return {};
    QString text = "Станция выдала не все коды:";
    for (const DownloadReport::Shortfall &shortfall : report.shortfalls)
        text += "\r\nГТИН " + shortfall.gtin + ": " + QString::number(shortfall.codes) + " из " +
                QString::number(shortfall.wanted);
    return text;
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
        parts << "Станция могла выдать коды, которых нет ни в одном файле. Получите статус заказов "
                 "и скачайте их кнопкой «Скачать повторно массив кодов», пока заказ не закрыт:" +
                     namesOf(restored.unanswered);
    }
    return parts.join("\r\n\r\n");
}

QString oldAnswersText(const QList<UnsavedCodes> &answers)
{
    if (answers.isEmpty())
        return {};
    QStringList names;
    for (const UnsavedCodes &kept : answers)
        names << (kept.since.isValid() ? "от " + dateText(kept.since.date())
                                       : u"дата неизвестна"_qs) +
                     ": " + nameOf(kept.subOrder) +
                     ", кодов: " + QString::number(kept.subOrder.quantity);
    return "В папке программы лежат коды старых заказов, которых нет в файлах:\r\n" +
           shortList(names, "\r\n") +
           "\r\n\r\nОни могли быть уже напечатаны, проверьте статус этих кодов. Коды остаются в "
           "папке программы.\r\n\r\nСоздать из них файлы в папке KIZ?";
}

QString lostCodesText(const QList<SubOrder> &lost)
{
    return lost.isEmpty() ? QString()
                          : "Заказ закрыт, а его коды на этом компьютере не были сохранены в файл. "
                            "Получить их больше нельзя:" +
                                namesOf(lost);
}
