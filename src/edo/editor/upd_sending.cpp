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

QString foreignUpd(const UpdDocument &stored, const UpdDocument &expected)
{
    return isSameUpd(stored, expected)
               ? QString()
               : "ЭДО лайт вернул другой документ: " + updSummary(stored, stored.buyer) +
                     "\r\nОн не подписан. Проверьте исходящие документы ЭДО лайт";
}

UpdSending signUploadedUpd(OperatorExchange &exchange, const QString &id,
                           const UpdDocument &uploaded)
{
    const StoredUpd stored = storedUpd(exchange, id);
    if (!stored.document)
        return {NoStoredUpd};
    if (const QString foreign = foreignUpd(*stored.document, uploaded); !foreign.isEmpty())
        return {foreign};
    return SendSignUPD(exchange, id, stored.xml);
}
