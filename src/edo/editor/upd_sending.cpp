#include "upd_sending.h"

#include "dates.h"
#include "upd_reader.h"
#include "upd_summary.h"
#include "upd_writer.h"

#include <QUuid>

SuppliedUpd makeUpd(const UpdDocument &document, OutgoingUpd::Source source,
                    const QByteArray &supplied)
{
    const QString guid = QUuid::createUuid().toString(QUuid::WithoutBraces);
    if (source == OutgoingUpd::Source::Wildberries)
        return wildberriesUpd(supplied, document, guid);
    if (source == OutgoingUpd::Source::Ozon)
        return ozonUpd(supplied, document, guid);
    return {writeUpd(document, guid, now()), {}};
}

StoredUpd storedUpd(OperatorExchange &exchange, const QString &id)
{
    const QByteArray xml = GetContentUPD(exchange, id, EdoDirection::Outgoing);
    return {xml, readUpd(xml)};
}

UpdSending signUploadedUpd(OperatorExchange &exchange, const QString &id,
                           const UpdDocument &uploaded)
{
    const StoredUpd stored = storedUpd(exchange, id);
    if (!stored.document)
        return {NoStoredUpd};
    if (!isSameUpd(*stored.document, uploaded))
        return {"ЭДО лайт вернул другой документ: " +
                updSummary(*stored.document, stored.document->buyer) +
                "\r\nОн не подписан. Проверьте исходящие документы ЭДО лайт"};
    return SendSignUPD(exchange, id, stored.xml);
}
