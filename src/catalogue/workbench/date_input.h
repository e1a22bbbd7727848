#pragma once

#include <QLineEdit>

/// A date "dd.mm.yyyy" that may be missing, which QDateEdit can't show. What is no date stays as it
/// was written, in a pink field.
class DateInput : public QLineEdit
{
    Q_OBJECT

public:
    explicit DateInput(QWidget *parent = nullptr);

private:
    void chooseDate();
};
