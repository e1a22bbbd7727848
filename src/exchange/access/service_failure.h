#pragma once

#include "hosts.h"
#include "json.h"

#include <QString>

#include <optional>

struct HttpReply;

// Why a service has not done what it was asked, for the user: what happened, and what he can do.
// Whoever asks a service words no failure of his own; where his users know one by other words, he
// hands them on.

/// As the subject of a sentence: "Честный знак".
QString serviceName(Service service);

struct FailureWords {
    QString unanswered = {};             ///< instead of the service's unanswered()
    QString refused = "Ошибка (%1). %2"; ///< %1 is the code, %2 the reason
};

/// The text for a reply that was not what the caller needed: none at all, a refusal, or a success
/// without the members that make it one.
QString failureText(Service service, const HttpReply &reply, const FailureWords &words = {});

/// Nothing came back from the service.
QString unanswered(Service service);
/// The other words for it that users of the monitoring API know, from documents and code checks.
inline const QString monitoringUnavailable =
    "Сервер Честного знака не доступен или отсутствует интернет";
/// And those of the operator form's pages.
inline const QString operatorUnavailable =
    "Сервер \"Честного знака\" не доступен или отсутствует интернет";
/// Where orders are listed and closed.
inline const QString stationUnavailable =
    "Станция управления заказами не доступна. Попробуйте позже";

/// An answer came that can't be taken apart, or lacks what it is for.
QString unreadable(Service service);

// What to say below a list that is not whole.

/// It ends where the service stops listing.
QString onlyNewest(qsizetype shown);
/// Something has gone wrong, if there is a failure, or the user has stopped it.
QString onlyPart(qsizetype shown, const QString &failure = {});

/// For how many seconds the service answers no more such questions; nothing when it doesn't say.
std::optional<int> retryAfter(const HttpReply &reply);

/// Why the service refused: its own words in whichever member it puts them, else what the code
/// means. Never JSON or a page of HTML.
QString refusalReason(const HttpReply &reply);
