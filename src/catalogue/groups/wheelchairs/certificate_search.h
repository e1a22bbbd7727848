#pragma once

#include "medical_registry.h"

#include <QDialog>

class OperatorExchange;
class StringGrid;

/// The models of a registration certificate, of which the user takes one.
class ModelChoice : public QDialog
{
    Q_OBJECT

public:
    explicit ModelChoice(const MedicalModels &found, QWidget *parent = nullptr);

    /// The name of the current one.
    QString model() const;

private:
    StringGrid *m_models;
};

/// Looks the certificate up and lets the user choose a model: "РЗН 2015/3359:::Маска". Nothing when
/// he has chosen none; why there was nothing to choose he is told.
std::optional<QString> searchCertificate(QWidget &window, OperatorExchange &exchange,
                                         const QString &certificate);
