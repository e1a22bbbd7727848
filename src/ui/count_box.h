#pragma once

#include <QSpinBox>

/// How many there are: "10,000", as accounting programs write ten, is ten. What is no count here
/// gives way to the one before when the user goes on, and he is told.
class CountBox : public QSpinBox
{
    Q_OBJECT

public:
    explicit CountBox(QWidget *parent = nullptr);

    QValidator::State validate(QString &text, int &position) const override;
    int valueFromText(const QString &text) const override;
    void fixup(QString &text) const override;

private:
    int m_before = 0; ///< its value until somebody began to type
};
