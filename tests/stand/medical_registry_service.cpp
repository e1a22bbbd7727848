/*
 * Answers registry questions on one route of the practice server from fixed data. A question
 * passes the user key check first, then the directory check, and gets devices only when its filter
 * names the known certificate.
 */
#include "medical_registry_service.h"

#include "json.h"

namespace
{
Json device(const QString &name, const QString &status, const QString &end)
{
    // A record is a list of column and value pairs, not an object with members.
    const auto field = [](const char *column, const QString &value) {
        return Json{{"column", column}, {"value", value}};
    };
    return Json::array({field("ID", "1"), field("Label", name), field("Status_RU", status),
                        field("Status", "1"), field("Producer", "ООО \"Практика\""),
                        field("Registration_date_end", end)});
}

PracticeReply tell(const PracticeRequest &request)
{
    if (request.parameter("userKey") != MedicalRegistryService::UserKey)
        return {401, toBytes({{"result", "ERROR"}, {"resultText", "Неверный ключ пользователя"}})};
    if (request.parameter("identifier") != "1.2.643.5.1.13.13.99.2.538")
        return {404, toBytes({{"result", "ERROR"}, {"resultText", "Справочник не найден"}})};
    // The whole text must match: "Registration_number|РЗН 2015/3359|EXACT". Another filter still
    // gets 200, with an empty list and a total of 0.
    const QString filter =
        QString("Registration_number|%1|EXACT").arg(MedicalRegistryService::Certificate);
    Json models = Json::array();
    if (request.parameter("filters") == filter) {
        models.push_back(device("Маска медицинская одноразовая трехслойная, по ТУ "
                                "9398-001-02821853-2015",
                                "Действует", {}));
        models.push_back(device("Маска медицинская детская", "Действует", {}));
        // One device is struck off and has an end date, so the same certificate gives records of
        // different status.
        models.push_back(device("Маска медицинская с экраном", "Исключена", "01.02.2023"));
    }
    return {200, toBytes({{"result", "OK"}, {"total", models.size()}, {"list", models}})};
}
} // namespace

MedicalRegistryService::MedicalRegistryService(PracticeServer &server)
{
    server.handle("GET", "/port/rest/data", tell);
}
