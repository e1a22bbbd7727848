/*
 * Turns the service's answers about one marking code into coloured report lines: one report of
 * what is known of it, another of its history. The first reads the answer into a KnownCode and
 * lets helper functions append sections in turn, so the order of their calls is the order on the
 * page. The second makes an Event of each result, sorts them by time and then prints them. Both
 * give a report with a red message when the answer holds nothing usable.
 */
#include "code_report.h"

#include "code_information.h"
#include "code_statuses.h"
#include "escaping.h"
#include "known_codes.h"
#include "operator_dictionaries.h"
#include "text.h"

#include <QDateTime>

#include <algorithm>

namespace
{
// Values start at character 41. The rulers and indents of the contents use the same width, so they
// move along with it.
constexpr int labelWidth = 40;
const QColor green = Qt::darkGreen; // light green can't be read on white

QString dateOrAsItIs(const QString &serviceDate)
{
    // A text too short for a date gives an empty result; the reader then sees what the service
    // sent instead of a gap.
    const QString date = ApiDateToText(serviceDate);
    return date.isEmpty() ? serviceDate : date;
}

/// The results in an answer; null when there are none.
Json resultsIn(const QByteArray &answer)
{
    // Unreadable JSON, an answer that isn't an array and an empty array all become null, so
    // callers have one case to test.
    Json results = parseJson(answer).value_or(Json());
    return results.is_array() && !results.empty() ? results : Json();
}

/// Adds the lines about one code, leaving out what the service doesn't tell.
class InfoLines
{
public:
    // Keeps a reference and appends straight to the report, so the report must outlive this
    // object, and lines added to it directly fall in between in the order of the calls.
    explicit InfoLines(TextReport &report)
        : m_report(report)
    {
    }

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
    void addTime(const QString &title, const QString &serviceTime)
    {
        add(title, ApiTimeToText(serviceTime, "  "));
    }
    /// The text of a code, which stands in brackets behind it.
    void addWithCode(const QString &title, const QString &meaning, const QString &code,
                     std::optional<QColor> colour = {})
    {
        // The test has to be on the code: with the brackets added the value is never empty, so
        // add() would print " ()" for a missing one. A code without a known meaning still shows in
        // its brackets.
        if (!code.isEmpty())
            add(title, meaning + " (" + code + ")", colour);
    }

private:
    TextReport &m_report;
};

void addGoods(InfoLines &lines, const KnownCode &code)
{
    lines.add("Код идентификации (cis):", code.identifier);
    // Only a package code of exactly 25 characters gets the "ATK=" in front. Without a package the
    // value is empty and add() drops the line.
    lines.add("АГРЕГИРОВАН В УПАКОВКУ:",
              code.package.size() == 25 ? "ATK=" + code.package : code.package, ReportText::Maroon);
    lines.add("Код товара (GTIN):", code.gtin);
    lines.addWrapped("Наименование товара:", code.productName);
    lines.addWrapped("Брэнд:", code.brand);

    // Introduced is the one status shown in green; any other that the service names is red.
    lines.addWithCode("Статус товара/КИ:", StatusKM(code.status), code.status,
                      code.status == OperatorStatus::Introduced ? green : ReportText::Red);
    // The service's "EMPTY" is treated like a missing extended status and gives no line.
    if (!code.extendedStatus.isEmpty() && code.extendedStatus != "EMPTY")
        lines.add("Расширенный статус КИ:",
                  "(" + code.extendedStatus + ") " + StatusExKM(code.extendedStatus));
    lines.addWrapped("Причина выбытия:", LK_Prichina(code.withdrawReason));

    lines.addWithCode("Товарная группа:", TovarGruppa(code.productGroup), code.productGroup);
    lines.add("ТН ВЭД:", code.customsCode);
    if (!code.packageType.isEmpty())
        lines.add("Тип упаковки:", PackageTypeKM(code.packageType));
}

void addOwners(InfoLines &lines, const KnownCode &code)
{
    lines.addWrapped("Производитель товара:", code.producerName);
    lines.add("ИНН производителя товара:", code.producerInn);
    lines.addWrapped("Cобственник товара:", code.ownerName);
    lines.add("ИНН собственника товара:", code.ownerInn);
    lines.addWrapped("Текущий владелец товара (агент):", code.agentName);
    lines.add("ИНН агента:", code.agentInn);
    lines.addWrapped("Экспортер:", code.exporterName);
}

void addDates(InfoLines &lines, const KnownCode &code)
{
    lines.addTime("Дата эмиссии КИ:", code.emitted);
    lines.add("Тип эмиссии:", EmissionType(code.emissionType));
    lines.addTime("Дата производства:", code.produced);
    lines.addTime("Дата нанесения:", code.applied);
    lines.addTime("Дата ввода в оборот:", code.introduced);
    lines.addTime("Дата окончания срока годности:", code.expires);
    // Trimmed first, so that a document of mere blanks leaves no line.
    lines.add("Ветеринарно-сопроводительный документ:", trimmedText(code.veterinaryDocument));
}

void addContents(TextReport &report, const QStringList &contents)
{
    // Left before the ruler and heading are written, so a code without contents gets no empty
    // section.
    if (contents.isEmpty())
        return;
    report << ReportLine{ReportText::Blank}
           << ReportLine{QString(labelWidth, '-') + ReportText::Blank}
           << ReportLine{reportLabel("Дочерние коды в упаковке:") + ReportText::Blank};
    for (const QString &code : contents)
        report << ReportLine{QString(labelWidth, ' ') + code};
}

void addPermits(TextReport &report, const QList<KnownCode::Permit> &permits)
{
    if (permits.isEmpty())
        return;
    report << ReportLine{"               СВЕДЕНИЯ О РАЗРЕШИТЕЛЬНОЙ ДОКУМЕНТАЦИИ   ",
                         ReportText::Maroon};
    for (const KnownCode::Permit &permit : permits) {
        // A permit whose type has a name is shown by number and date. Otherwise its well numbers
        // are shown if it has them, and with neither it gives no line. Wells of a permit with a
        // named type aren't printed.
        const QString type = CertDocType(permit.type);
        if (!type.isEmpty())
            report << ReportLine{reportLabel(type) + permit.number + " от " +
                                 dateOrAsItIs(permit.date)};
        else if (!permit.wells.isEmpty())
            report << ReportLine{reportLabel("Номера скважин: ") + permit.wells};
    }
}

void addLicences(TextReport &report, const QList<KnownCode::Licence> &licences)
{
    if (licences.isEmpty())
        return;
    report << ReportLine{"             СВЕДЕНИЯ О ЛИЦЕНЗИЯХ НА ПОЛЬЗОВАНИЕ НЕДРАМИ  ",
                         ReportText::Maroon};
    for (const KnownCode::Licence &licence : licences)
        report << ReportLine{reportLabel("Лицензия на пользование недрами:") + licence.number +
                             " от " + dateOrAsItIs(licence.date)};
}

struct Event {
    QDateTime time; ///< invalid when the service's can't be read
    QString text;
};

Event describeEvent(const Json &result, const QString &paid,
                    const std::function<QString(const QString &id)> &documentKind)
{
    // The single space between date and time must match the format by which the text is read back
    // below. Seconds are lost on the way: 10:15:05 and 10:15:40 both become 10:15.
    const QString when = ApiTimeToText(textOf(result, "operationDate"), " ");
    Event event{QDateTime::fromString(when, "dd.MM.yyyy HH:mm"),
                when + "  Статус:               " + StatusKM(textOf(result, "status")) + paid};
    const QString id = trimmedText(textOf(result, "docId"));
    // An event without a document ends here, and documentKind isn't called for it. For the others
    // it must hold a function, since calling an empty std::function throws.
    if (id.isEmpty())
        return event;
    const QString kind = documentKind(id);
    // An empty kind only drops this line; the id is still printed.
    if (!kind.isEmpty())
        event.text += "\r\n                  Документ:             " + kind;
    event.text += "\r\n" + WrapInfoLine("                  ID документа:         " + id);
    return event;
}
} // namespace

QString reportLabel(const QString &text)
{
    // leftJustified() pads but doesn't cut, so a label longer than the width stays whole and
    // pushes its value to the right.
    return text.leftJustified(labelWidth);
}

TextReport PrintInfoOneCisTrueApi(const QByteArray &answer, const QString &code)
{
    TextReport report{
        {"           ИНФОРМАЦИЯ О КОДЕ МАРКИРОВКИ"}, {"         " + code}, {ReportText::Blank}};
    // Unreadable JSON is passed on as null. The code given by the caller serves the heading only
    // and isn't compared with the one in the answer.
    const QList<KnownCode> known = readKnownCodes(parseJson(answer).value_or(Json()));
    if (known.isEmpty()) {
        report << ReportLine{"КОД МАРКИРОВКИ НЕ НАЙДЕН В СИСТЕМЕ ИЛИ СОДЕРЖИТ ОШИБКУ!",
                             ReportText::Red}
               << ReportLine{ReportText::Blank};
        return report;
    }

    // first() needs a list that isn't empty, which the return above ensures. Further codes in the
    // answer aren't shown.
    const KnownCode &found = known.first();
    // An error doesn't end the report: whatever else came with it follows below.
    if (!found.error.isEmpty())
        report << ReportLine{"ОШИБКА (" + found.errorCode + ") " + found.error, ReportText::Red};

    InfoLines lines(report);
    addGoods(lines, found);
    addOwners(lines, found);
    addDates(lines, found);
    // The spaces pad the text to the label width, so that the answer stands in the column of the
    // other values.
    if (found.isSoldByOther)
        report << ReportLine{"ПРОДАН ПО ЧЕКУ НЕ ОТ ВЛАДЕЛЬЦА!         ДА", ReportText::Red};
    addContents(report, found.contents);
    addPermits(report, found.permits);
    addLicences(report, found.licences);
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
        // exchange() gives the old value and sets the flag: the first Applied event gets "
        // (ОПЛАЧЕН)", later ones " (ПОЛУЧЕН)". First means first in the service's answer, as this
        // runs before the sorting. contains() also accepts a longer status text with Applied in
        // it.
        if (StatusKM(textOf(result, "status")).contains(CodeStatus::Applied))
            paid = std::exchange(isPaid, true) ? " (ПОЛУЧЕН)" : " (ОПЛАЧЕН)";
        events.push_back(describeEvent(result, paid, documentKind));
    }
    // What has no time comes last.
    std::stable_sort(events.begin(), events.end(), [](const Event &left, const Event &right) {
        // Two events without a time compare as equal, as do two of the same minute, and the stable
        // sort then keeps them in the service's order. Testing the left time first keeps the
        // comparison consistent, which std::stable_sort requires.
        return left.time.isValid() && (!right.time.isValid() || left.time < right.time);
    });
    for (const Event &event : events)
        report << ReportLine{event.text};
    return report;
}
