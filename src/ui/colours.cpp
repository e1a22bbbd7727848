#include "colours.h"

#include <QApplication>
#include <QPalette>
#include <QWidget>

void setTone(QWidget *label, Tone tone)
{
    QPalette palette = QApplication::palette(label);
    if (tone != Tone::Usual) {
        const QColor colour = tone == Tone::Good ? QColor(0, 120, 0) : QColor(176, 0, 0);
        palette.setColor(QPalette::WindowText, readable(colour, palette));
    }
    label->setPalette(palette);
}

QColor readable(const QColor &colour, const QPalette &palette)
{
    constexpr float light = 0.9F;
    if (palette.color(QPalette::Base).lightnessF() > 0.5F)
        return colour;
    const QColor hsl = colour.toHsl();
    return QColor::fromHslF(std::max(0.0F, hsl.hslHueF()), hsl.hslSaturationF(),
                            std::max(light, hsl.lightnessF()));
}

void fillField(QWidget *field, const QColor &colour)
{
    QPalette palette = QApplication::palette(field);
    if (colour.isValid()) {
        palette.setColor(QPalette::Base, colour);
        palette.setColor(QPalette::Text, Qt::black);
        palette.setColor(QPalette::PlaceholderText, Qt::darkGray);
    }
    field->setPalette(palette);
}
