#pragma once

#include <QObject>

/// A double click presses a button with a caption once, as its user meant: twice would order twice
/// the codes, or answer the question that has just come up under the mouse. Buttons with a picture
/// alone, such as those that delete a row, may be clicked fast. app/ installs one for the run.
class DoubleClickGuard : public QObject
{
    Q_OBJECT

public:
    explicit DoubleClickGuard(QObject *parent = nullptr);

    bool eventFilter(QObject *watched, QEvent *event) override;
};
