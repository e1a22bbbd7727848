#pragma once

#include <QString>
#include <QVector>

class HttpClient;
class Settings;

/// What the health ministry's registry of medical devices has under a registration certificate.
struct MedicalModel {
    QString name;
    QString russianStatus;
    QString status;
    QString producer;
    QString excludedOn; ///< as the registry writes it; empty while the model is valid
};

struct MedicalModels {
    QVector<MedicalModel> models = {};
    int total = 0;   ///< may be more than the registry tells at once
    QString failure = {}; ///< why there are none
};

/// The registry's host and the key that it knows the program's user by are settings.
MedicalModels findMedicalModels(HttpClient &http, Settings &settings, const QString &certificate);
