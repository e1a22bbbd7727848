#pragma once

#include "json.h"
#include "practice_server.h"

#include <QString>
#include <QStringList>

class SignInService;

// How the station receives requests and refuses them, alike for orders and reports.

/// The station's id of a participant, the same in every run.
QString stationId(const QString &inn);

/// Refusals name their errors as objects or, in some answers, as bare texts.
PracticeReply stationRefusal(int code, const QString &globalError);
PracticeReply stationRefusalInTexts(int code, const QString &globalError);
PracticeReply stationFieldRefusal(const QString &fieldName, const QString &fieldError);

enum class SignatureRule { None, IfAny, Must };

/// Who asks, by client token and "omsId"; when he may not, the refusal is filled and the INN empty.
QString admitToStation(const SignInService &signIn, const PracticeRequest &request,
                       SignatureRule rule, PracticeReply &refusal);
