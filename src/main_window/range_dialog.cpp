#include "range_dialog.h"
#include "ui_range_dialog.h"

#include "fields.h"
#include "typed_number.h"

TDiapazon_frm::TDiapazon_frm(int lowest, int first, int last, QWidget *parent)
    : QDialog(parent)
    , ui(std::make_unique<Ui::TDiapazon_frm>())
    , m_lowest(lowest)
    , m_first(first)
    , m_last(last)
{
    ui->setupUi(this);
    for (QLineEdit *number : {ui->Edit1, ui->Edit2})
        keepCount(number, 10); // labels may be numbered from 999999999 on
    ui->Edit1->setText(QString::number(first));
    ui->Edit2->setText(QString::number(last));
    ui->Edit1->selectAll();
    connect(ui->BitBtn2, &QPushButton::clicked, this, &TDiapazon_frm::BitBtn2Click);
    connect(ui->BitBtn1, &QPushButton::clicked, this, &QDialog::reject);
}

TDiapazon_frm::~TDiapazon_frm() = default;

void TDiapazon_frm::takeRange()
{
    const int first = toCount(ui->Edit1->text()).value_or(0);
    const int last = toCount(ui->Edit2->text()).value_or(0);
    if (m_lowest <= first && first <= last && last <= m_last) {
        m_first = first;
        m_last = last;
        accept();
        return;
    }
    ui->Edit1->setText(QString::number(m_lowest));
    ui->Edit2->setText(QString::number(m_last));
    ui->Edit1->setFocus();
    ui->Edit1->selectAll();
    ui->lbHint->setText(QString("Укажите номера от %1 до %2").arg(m_lowest).arg(m_last));
}
