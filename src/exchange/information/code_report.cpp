#include "code_report.h"

#include "code_information.h"
#include "escaping.h"
#include "json.h"
#include "operator_dictionaries.h"
#include "text.h"

#include <QDateTime>

#include <algorithm>

namespace
{
constexpr int labelWidth = 40;
const QColor green = Qt::darkGreen; // light green can't be read on white

QString dateOrAsItIs(const QString &serviceDate)
{
    const QString date = ApiDateToText(serviceDate);
    return date.isEmpty() ? serviceDate : date;
}

/// The results in an answer; null when there are none.
Json resultsIn(const QByteArray &answer)
{
    Json results = parseJson(answer).value_or(Json());
    return results.is_array() && !results.empty() ? results : Json();
}

/// Adds the lines about one code, leaving out what the service doesn't tell.
class InfoLines
{
public:
    InfoLines(TextReport &report, const Json &info)
        : m_report(report)
        , m_info(info)
    {
    }

    QString text(const char *member) const { return textOf(m_info, member); }

    void add(const QString &title, const QString &value, std::optional<QColor> colour = {})
    {
        if (!value.isEmpty())
            m_report << ReportLine{reportLabel(title) + value, colour};
    }
    void addWrapped(const QString &title, const QString &value)
    {
        if (!value.isEmpty())
            m_report << ReportLine{WrapInfoLine(reportLabel(title) + value)};
    }
    void addTime(const QString &title, const char *member)
    {
        add(title, ApiTimeToText(text(member), "  "));
    }
    /// The text of a code, which stands in brackets behind it.
    void addWithCode(const QString &title, const QString &meaning, const QString &code,
                     std::optional<QColor> colour = {})
    {
        if (!code.isEmpty())
            add(title, meaning + " (" + code + ")", colour);
    }

private:
    TextReport &m_report;
    const Json &m_info;
};

void addGoods(InfoLines &lines)
{
    lines.add("Код идентификации (cis):", lines.text("cis"));
    const QString parent = lines.text("parent");
    lines.add("АГРЕГИРОВАН В УПАКОВКУ:", parent.size() == 25 ? "ATK=" + parent : parent,
              ReportText::Maroon);
    lines.add("Код товара (GTIN):", lines.text("gtin"));
    lines.addWrapped("Наименование товара:", lines.text("productName"));
    lines.addWrapped("Брэнд:", lines.text("brand"));

    const QString status = lines.text("status");
    lines.addWithCode("Статус товара/КИ:", StatusKM(status), status,
                      status == "INTRODUCED" ? green : ReportText::Red);
    const QString statusEx = lines.text("statusEx");
    if (!statusEx.isEmpty() && statusEx != "EMPTY")
        lines.add("Расширенный статус КИ:", "(" + statusEx + ") " + StatusExKM(statusEx));
    lines.addWrapped("Причина выбытия:", LK_Prichina(lines.text("withdrawReason")));

    const QString group = lines.text("productGroup");
    lines.addWithCode("Товарная группа:", TovarGruppa(group), group);
    lines.add("ТН ВЭД:", lines.text("tnVedEaes"));
    const QString packageType = lines.text("packageType");
    if (!packageType.isEmpty())
        lines.add("Тип упаковки:", PackageTypeKM(packageType));
}

void addOwners(InfoLines &lines)
{
    lines.addWrapped("Производитель товара:", lines.text("producerName"));
    lines.add("ИНН производителя товара:", lines.text("producerInn"));
    lines.addWrapped("Cобственник товара:", lines.text("ownerName"));
    lines.add("ИНН собственника товара:", lines.text("ownerInn"));
    lines.addWrapped("Текущий владелец товара (агент):", lines.text("agentName"));
    lines.add("ИНН агента:", lines.text("agentInn"));
    lines.addWrapped("Экспортер:", lines.text("exporterName"));
}

void addDates(InfoLines &lines)
{
    lines.addTime("Дата эмиссии КИ:", "emissionDate");
    lines.add("Тип эмиссии:", EmissionType(lines.text("emissionType")));
    lines.addTime("Дата производства:", "producedDate");
    lines.addTime("Дата нанесения:", "applicationDate");
    lines.addTime("Дата ввода в оборот:", "introducedDate");
    lines.addTime("Дата окончания срока годности:", "expirationDate");
    lines.add("Ветеринарно-сопроводительный документ:", trimmedText(lines.text("prVetDocument")));
}

void addContents(TextReport &report, const Json &children)
{
    if (!children.is_array() || children.empty())
        return;
    report << ReportLine{ReportText::Blank}
           << ReportLine{QString(labelWidth, '-') + ReportText::Blank}
           << ReportLine{reportLabel("Дочерние коды в упаковке:") + ReportText::Blank};
    for (const Json &child : children)
        report << ReportLine{QString(labelWidth, ' ') + textOf(child)};
}

void addPermits(TextReport &report, const Json &permits)
{
    if (!permits.is_array() || permits.empty())
        return;
    report << ReportLine{"               СВЕДЕНИЯ О РАЗРЕШИТЕЛЬНОЙ ДОКУМЕНТАЦИИ   ",
                         ReportText::Maroon};
    for (const Json &permit : permits) {
        const QString type = CertDocType(textOf(permit, "type"));
        const QString wells = textOf(permit, "wellNumber");
        if (!type.isEmpty())
            report << ReportLine{reportLabel(type) + textOf(permit, "number") + " от " +
                                 dateOrAsItIs(textOf(permit, "date"))};
        else if (!wells.isEmpty())
            report << ReportLine{reportLabel("Номера скважин: ") + wells};
    }
}

void addLicences(TextReport &report, const Json &licences)
{
    if (!licences.is_array() || licences.empty())
        return;
    report << ReportLine{"             СВЕДЕНИЯ О ЛИЦЕНЗИЯХ НА ПОЛЬЗОВАНИЕ НЕДРАМИ  ",
                         ReportText::Maroon};
    for (const Json &licence : licences)
        report << ReportLine{reportLabel("Лицензия на пользование недрами:") +
                             textOf(licence, "licenceNumber") + " от " +
                             dateOrAsItIs(textOf(licence, "licenceDate"))};
}

struct Event {
    QDateTime time; ///< invalid when the service's can't be read
    QString text;
};

Event describeEvent(const Json &result, const QString &paid,
                    const std::function<QString(const QString &id)> &documentKind)
{
    const QString when = ApiTimeToText(textOf(result, "operationDate"), " ");
    Event event{QDateTime::fromString(when, "dd.MM.yyyy HH:mm"),
                when + "  Статус:               " + StatusKM(textOf(result, "status")) + paid};
    const QString id = trimmedText(textOf(result, "docId"));
    if (id.isEmpty())
        return event;
    const QString kind = documentKind(id);
    if (!kind.isEmpty())
        event.text += "\r\n                  Документ:             " + kind;
    event.text += "\r\n" + WrapInfoLine("                  ID документа:         " + id);
    return event;
}
} // namespace

QString reportLabel(const QString &text)
{
    return text.leftJustified(labelWidth);
}

TextReport PrintInfoOneCisTrueApi(const QByteArray &answer, const QString &code)
{
    TextReport report{
        {"           ИНФОРМАЦИЯ О КОДЕ МАРКИРОВКИ"}, {"         " + code}, {ReportText::Blank}};
    const Json results = resultsIn(answer);
    if (results.is_null()) {
        report << ReportLine{"КОД МАРКИРОВКИ НЕ НАЙДЕН В СИСТЕМЕ ИЛИ СОДЕРЖИТ ОШИБКУ!",
                             ReportText::Red}
               << ReportLine{ReportText::Blank};
        return report;
    }

    const Json &result = results.front();
    const QString error = textOf(result, "errorMessage");
    if (!error.isEmpty())
        report << ReportLine{"ОШИБКА (" + textOf(result, "errorCode") + ") " + error,
                             ReportText::Red};

    const Json &info = memberOf(result, "cisInfo");
    InfoLines lines(report, info);
    addGoods(lines);
    addOwners(lines);
    addDates(lines);
    if (lines.text("markWithdraw") == "true")
        report << ReportLine{"ПРОДАН ПО ЧЕКУ НЕ ОТ ВЛАДЕЛЬЦА!         ДА", ReportText::Red};
    addContents(report, memberOf(info, "child"));
    addPermits(report, memberOf(info, "certDoc"));
    addLicences(report, memberOf(info, "licences"));
    return report;
}

TextReport PrintHistoryCisTrueApi(const QByteArray &answer,
                                  const std::function<QString(const QString &id)> &documentKind)
{
    TextReport report{{""}, {QString(87, '-')}, {"           ИСТОРИЯ КОДА МАРКИРОВКИ"}};
    const Json results = resultsIn(answer);
    if (results.is_null()) {
        report << ReportLine{"ИСТОРИЯ КОДА МАРКИРОВКИ НЕ НАЙДЕНА В СИСТЕМЕ", ReportText::Red}
               << ReportLine{ReportText::Blank};
        return report;
    }

    std::vector<Event> events;
    bool isPaid = false;
    for (const Json &result : results) {
        QString paid;
        if (StatusKM(textOf(result, "status")).contains("НАНЕСЕН"))
            paid = std::exchange(isPaid, true) ? " (ПОЛУЧЕН)" : " (ОПЛАЧЕН)";
        events.push_back(describeEvent(result, paid, documentKind));
    }
    // What has no time comes last.
    std::stable_sort(events.begin(), events.end(), [](const Event &left, const Event &right) {
        return left.time.isValid() && (!right.time.isValid() || left.time < right.time);
    });
    for (const Event &event : events)
        report << ReportLine{event.text};
    return report;
}
