#pragma once

#include <QColor>

class QPalette;
class QWidget;

// Colours that tell something and can be read whatever colours the desktop has.

enum class Tone { Usual, Good, Bad };
/// The colour of a label's text.
void setTone(QWidget *label, Tone tone);

/// A dark text colour, made light where the background is dark.
QColor readable(const QColor &colour, const QPalette &palette);

/// Fills a field with a light colour under black text; an invalid colour gives it back its own.
void fillField(QWidget *field, const QColor &colour);
