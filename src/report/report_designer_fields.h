#pragma once

#include <QList>
#include <QString>

class DesignerSample;

/// A variable that a text can show.
struct LabelField {
    QString variable;
    QString title;
    QString value; ///< of the first label
};

/// What texts can show on the labels that are being designed.
QList<LabelField> labelFields(DesignerSample &sample);
