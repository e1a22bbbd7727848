#include "link_label.h"

#include <QLabel>

void showLink(QLabel *label, const QString &text, const QString &address)
{
    const auto link = [text, address](const QString &decoration) {
        return QString("<a href=\"%1\" style=\"text-decoration: %2\">%3</a>")
            .arg(address.toHtmlEscaped(), decoration, text.toHtmlEscaped());
    };
    label->setTextFormat(Qt::RichText);
    label->setTextInteractionFlags(Qt::TextBrowserInteraction);
    label->setOpenExternalLinks(true);
    label->setToolTip(address);
    label->setText(link("none"));
    // Queued: the label is still at work on its text when it tells.
    QObject::connect(
        label, &QLabel::linkHovered, label, [label, link] { label->setText(link("underline")); },
        Qt::ConnectionType(Qt::QueuedConnection | Qt::SingleShotConnection));
}
