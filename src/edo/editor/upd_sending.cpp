#include "upd_sending.h"

#include "dates.h"
#include "edo_lite.h"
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

QString signStoredUpd(OperatorExchange &exchange, const QString &id)
{
    const QByteArray stored = GetContentUPD(exchange, id, EdoDirection::Outgoing);
    return stored.isEmpty() ? QString("Не удалось получить документ для подписания")
                            : SendSignUPD(exchange, id, stored);
}
