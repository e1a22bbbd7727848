#include "order_entry_panel.h"
#include "ui_order_entry_panel.h"

#include "busy.h"
#include "check_digits.h"
#include "data_matrix.h"
#include "dates.h"
#include "dialogs.h"
#include "fields.h"
#include "goods_request.h"
#include "hosts.h"
#include "journal.h"
#include "order_creation.h"
#include "order_files.h"
#include "order_group.h"
#include "order_rules.h"
#include "product_card.h"
#include "product_window.h"
#include "program_state.h"
#include "set_contents.h"
#include "station_check.h"
#include "typed_number.h"

#include <QAbstractItemView>
#include <QAction>
#include <QCompleter>
#include <QDesktopServices>
#include <QFileInfo>
#include <QItemEditorFactory>
#include <QStyledItemDelegate>
#include <QUrl>

namespace
{
enum Payment { OnEmission, OnUtilisation };

constexpr int quantityDigits = 6;

class QuantityEditor : public QLineEdit
{
public:
    explicit QuantityEditor(QWidget *parent)
        : QLineEdit(parent)
    {
        setFrame(false);
        keepCount(this, quantityDigits);
    }
};

QItemEditorFactory *quantityEditors()
{
    static QItemEditorFactory factory;
    static const bool made = [] {
        factory.registerEditor(QMetaType::QString, new QStandardItemEditorCreator<QuantityEditor>);
        return true;
    }();
    Q_UNUSED(made)
    return &factory;
}

void choose(QComboBox *box, const QString &caption)
{
    if (const int index = box->findText(caption); index >= 0)
        box->setCurrentIndex(index);
}

void fill(QComboBox *box, const QStringList &captions)
{
    box->clear();
    box->addItems(captions);
}

bool listsGoods(const Journal &journal)
{
    return journal.mode() == ZakazGridMode::GTIN || journal.mode() == ZakazGridMode::EXCEL;
}

/// The row's number and the local time in seconds.
QString newSetId(int row)
{
    const QDateTime time = now();
    return "Nabor" + QString::number(row) +
           QString::number(time.toSecsSinceEpoch() + time.offsetFromUtc());
}
} // namespace

OrderEntryPanel::OrderEntryPanel(const OperatorParts &parts, QWidget *parent)
    : OperatorPanel(parts, parent)
    , ui(std::make_unique<Ui::OrderEntryPanel>())
    , m_creation(new OrderCreation(exchange(), orders(), this))
{
    ui->setupUi(this);
    connectEntry();
    connectTable();
    connect(m_creation, &OrderCreation::errorText, this, &OrderEntryPanel::errorText);
    connect(m_creation, &OrderCreation::doneText, this, &OrderEntryPanel::doneText);
    connect(m_creation, &OrderCreation::ordersChanged, this, &OrderEntryPanel::ordersChanged);
    connect(&state().group, &CurrentGroup::changed, this, &OrderEntryPanel::startAnew);
    connect(&state().participant, &Participant::anotherCompany, this,
            [this](const QString &before) {
                showPayment();
                if (!before.isEmpty())
                    startAnew();
            });

    showPayment();
    SetZakazLists();
    takeCards();
    showOrder();
}

OrderEntryPanel::~OrderEntryPanel() = default;

void OrderEntryPanel::connectEntry()
{
    ui->cbGtin->setMatch(AutoCompleteBox::Match::Anywhere);
    keepDigits(ui->cbGtin->lineEdit(), 14);
    keepCount(ui->edQuantity, quantityDigits);
    keepDigits(ui->edProdInn, 12);
    connect(ui->cbMetod, &QComboBox::currentIndexChanged, this, &OrderEntryPanel::cbMetodChange);
    connect(ui->cbTipKM, &QComboBox::currentTextChanged, this, [this](const QString &type) {
        ui->edID->setEnabled(type != CodeType::SetWithContents);
    });
    connect(ui->cbTipKM, &QComboBox::activated, this, &OrderEntryPanel::cbTipKMSelect);
    connect(ui->edQuantity, &QLineEdit::editingFinished, this, &OrderEntryPanel::edQuantityExit);
    connect(ui->sbSearchGtin, &QToolButton::clicked, this, &OrderEntryPanel::sbSearchGtinClick);
    connect(ui->edProdInn, &QLineEdit::textChanged, this, [this](const QString &inn) {
        showValid(ui->edProdInn, inn.isEmpty() || CheckINN(inn));
    });

    // Heard only while this panel is on the screen.
    auto *add = new QAction(this);
    add->setObjectName("actionAddGtinZakaz");
    add->setShortcut(Qt::Key_F2);
    add->setAutoRepeat(false); // each time more codes are ordered
    addAction(add);
    connect(add, &QAction::triggered, this, &OrderEntryPanel::actionAddGtinZakazExecute);
    const auto awaitNextQuantity = [this] {
        if (ui->edQuantity->hasFocus())
            ui->edQuantity->selectAll();
    };
    connect(add, &QAction::triggered, this, awaitNextQuantity);
    connect(ui->edQuantity, &QLineEdit::returnPressed, this, awaitNextQuantity);
    connect(ui->AddGtinZakaz, &QPushButton::clicked, add, &QAction::trigger);
    connect(ui->sbOpenXls, &QToolButton::clicked, this, &OrderEntryPanel::sbOpenXlsClick);
    connect(ui->btnZakasCreate, &QPushButton::clicked, this, &OrderEntryPanel::btnZakasCreateClick);
    connect(ui->SpeedButton1, &QToolButton::clicked, this, [this] {
        QDesktopServices::openUrl(
            QUrl(serviceUrl(state().settings, Service::Monitoring, "/login-kep")));
    });
}

void OrderEntryPanel::connectTable()
{
    ui->sgNew->setGrid(&orders());
    static_cast<QStyledItemDelegate *>(ui->sgNew->itemDelegate())
        ->setItemEditorFactory(quantityEditors());
    const auto deleteLine = [this] { orders().deleteLine(ui->sgNew->currentRow()); };
    auto *menuItem = new QAction("Удалить", ui->sgNew);
    menuItem->setObjectName("MenuItem1");
    menuItem->setShortcut(Qt::Key_Delete);
    menuItem->setShortcutContext(Qt::WidgetShortcut);
    ui->sgNew->addAction(menuItem);
    connect(menuItem, &QAction::triggered, this, deleteLine);
    connect(ui->sbDelString, &QToolButton::clicked, this, deleteLine);
    connect(ui->sbClearZ, &QToolButton::clicked, &orders(), &OrderTable::clearLines);
    connect(&orders(), &OrderTable::contentChanged, this, &OrderEntryPanel::showOrder);

    connect(&journal(), &Journal::listChanged, this, &OrderEntryPanel::takeCards);
    connect(&journal(), &Journal::rowChosen, this, [this](int row) {
        if (row >= 0 && listsGoods(journal()))
            ui->cbGtin->setEditText(journal().list().text(row, OrderCards::Gtin));
    });
}

void OrderEntryPanel::shown()
{
    if (m_cards.isEmpty())
        ui->cbGtin->setEntries(
            state().settings.ReadSection("GTINGondavel_" + state().participant.inn()));
}

QWidget *OrderEntryPanel::pSgNew() const
{
    return ui->pSgNew;
}

const OrderGroup &OrderEntryPanel::group()
{
    return orderGroup(state().group.group());
}

void OrderEntryPanel::SetZakazLists()
{
    fill(ui->cbMetod, group().releaseMethods);
    ui->cbMetod->setCurrentIndex(group().usualMethod);
    fill(ui->cbTipKM, group().codeTypes);
    ui->cbTipKM->setEnabled(group().choosesCodeType);
    ui->cbOplata->setEnabled(group().choosesPayment);
    if (group().choosesPayment)
        ui->cbOplata->setCurrentIndex(OnUtilisation);
    orders().showTitles(group());
}

/// Goods of another group or company can't be in the same order.
void OrderEntryPanel::startAnew()
{
    orders().clearLines();
    m_cards = {};
    ui->cbGtin->setEntries({});
    ui->cbGtin->clearEditText();
    ui->edID->clear();
    ui->edProdInn->clear();
    SetZakazLists();
}

/// As the company has paid last.
void OrderEntryPanel::showPayment()
{
    const int last = state().settings.ReadInteger(state().participant.company(), "PaymentType");
    ui->cbOplata->setCurrentIndex(last == OnUtilisation ? OnUtilisation : OnEmission);
}

void OrderEntryPanel::cbMetodChange()
{
    ui->pProdInn->setVisible(group().asksOwner && isMarkedAgain(ui->cbMetod->currentText()));
}

/// Looks for cards of that kind.
void OrderEntryPanel::cbTipKMSelect()
{
    if (!listsGoods(journal()) || journal().listRows() == 0)
        return;
    const QString type = ui->cbTipKM->currentText();
    const bool isSet = type == CodeType::Set || type == CodeType::SetWithContents;
    const QString kind = isSet ? CodeType::Set : type == CodeType::Bundle ? type : QString("ни");
    journal().search(kind, "Тип карточки");
    if (!journal().shownRows().empty())
        journal().setCurrentRow(journal().shownRows().front());
}

void OrderEntryPanel::edQuantityExit()
{
    const QString typed = ui->edQuantity->text();
    const bool isTooLarge = orderedQuantity(typed) > OrderTable::MostCodes;
    if (toCount(typed) && !isTooLarge)
        return;
    if (isTooLarge || typed.isEmpty()) // else what can't be read stays to be put right
        ui->edQuantity->setText(QString::number(isTooLarge ? OrderTable::MostCodes : 0));
    showMessage(this, isTooLarge ? QString("Одна товарная позиция (КТ, GTIN) в одном заказе не "
                                           "должна превышать 150000 ")
                                 : "Введите количество кодов для заказа");
    ui->edQuantity->setFocus();
}

void OrderEntryPanel::sbSearchGtinClick()
{
    const QString gtin = ui->cbGtin->currentText().trimmed();
    if (gtin.size() == 13 || gtin.size() == 14) {
        showProductCard(this, exchange(), gtin, {});
        return;
    }
    showMessage(this, "Введите ГТИН или EAN-13 для просмотра реквизитов");
    ui->cbGtin->setFocus();
}

void OrderEntryPanel::actionAddGtinZakazExecute()
{
    ui->cbGtin->lineEdit()->completer()->popup()->hide(); // F2 leaves the proposals open
    ui->cbGtin->setEditText(wholeGtin(ui->cbGtin->currentText()));
    const QString typed = ui->edQuantity->text();
    const int quantity = orderedQuantity(typed);
    if (quantity == 0 && !typed.isEmpty() && !toCount(typed)) {
        edQuantityExit();
        return;
    }
    OrderLine line{.gtin = ui->cbGtin->currentText(),
                   .releaseMethod = ui->cbMetod->currentText(),
                   .quantity = quantity > 0 ? QString::number(quantity) : typed,
                   .codeType = ui->cbTipKM->currentText()};
    if (const auto fault = faultOfLine(line, group(), orders())) {
        showFault(*fault);
        return;
    }
    const QString tooMany = "Количество GTIN в одном заказе не должно превышать 150000!";
    if (orderedQuantity(line.quantity) > OrderTable::MostCodes) {
        showMessage(this, tooMany);
        line.quantity = QString::number(OrderTable::MostCodes);
        ui->edQuantity->setText(line.quantity);
    }

    const bool isSet = line.codeType == CodeType::SetWithContents;
    const OrderTable::Merged merged = isSet ? OrderTable::Merged::No : orders().merge(line);
    if (merged == OrderTable::Merged::TooMany)
        showMessage(this, tooMany);
    if (merged != OrderTable::Merged::No)
        return;
    if (orders().rows() >= OrderTable::MostLines) {
        showMessage(this, "Одновременно можно создать не более 100 заказов\r\n"
                          "Создайте заказы, получите и продолжите создание оставшихся");
        return;
    }
    if (isSet)
        line.setId = newSetId(orders().rows() + 1);
    m_cards.describe(line, group());
    orders().append(line);
    if (isSet)
        addContents(line);
}

void OrderEntryPanel::addContents(const OrderLine &set)
{
    SetContents contents;
    {
        const Busy busy(this);
        contents =
            readSetContents(GetProductNK(exchange(), set.gtin), orderedQuantity(set.quantity));
    }
    if (contents.isWrongCard)
        showError(this, contents.error);
    else if (!contents.error.isEmpty())
        showMessage(this, contents.error);

    const GridModel::OneChange change(orders());
    for (OrderLine &part : contents.lines) {
        part.releaseMethod = set.releaseMethod;
        part.codeType = CodeType::Unit;
        part.setId = set.setId;
        m_cards.describe(part, group());
        orders().append(part);
    }
}

void OrderEntryPanel::sbOpenXlsClick()
{
    const Dialogs::ChosenFiles chosen =
        askForFile(this, state().settings, "PathSuz",
                   {.title = "Выбор файла для заказа кодов",
                    .filters = {"Файл для заказа кодов маркировки(*.xlsx)",
                                "Файл для заказа кодов маркировки (*.csv)"}});
    if (chosen.names.isEmpty())
        return;
    const QFileInfo chosenFile(chosen.names.first());

    emit errorText({});
    OrderFile file;
    {
        const Busy busy(this);
        const bool isText = chosenFile.suffix().compare("csv", Qt::CaseInsensitive) == 0;
        file = isText ? readOrderText(chosenFile.filePath())
                      : readOrderWorkbook(chosenFile.filePath(), group());
    }
    if (!file.error.isEmpty())
        showMessage(this, file.error);
    else
        loadOrder(file.lines);
}

void OrderEntryPanel::loadOrder(QList<OrderLine> lines)
{
    // A file does not tell what is in a set.
    if (ui->cbTipKM->currentText() == CodeType::SetWithContents)
        choose(ui->cbTipKM, CodeType::Set);
    if (journal().mode() != ZakazGridMode::GTIN || journal().listRows() == 0)
        journal().showSavedGoods();
    if (m_cards.isEmpty()) {
        GoodsList list = requestGoods(this, exchange(), Cards::Published);
        if (!list.rows.empty())
            journal().show(ZakazGridMode::GTIN, list.titles, std::move(list.rows), {},
                           list.message);
        else if (!list.message.isEmpty())
            emit errorText(list.message);
    }

    for (OrderLine &line : lines) {
        line.releaseMethod = ui->cbMetod->currentText();
        const QString told = group().cardTellsCodeType ? m_cards.codeType(line.gtin) : QString();
        line.codeType = told.isEmpty() ? ui->cbTipKM->currentText() : told;
        m_cards.describe(line, group());
    }
    const int joined = joinLines(lines);
    orders().replaceLines(lines);
    if (lines.isEmpty()) {
        emit errorText("В файле нет строк с количеством кодов");
        return;
    }
    if (joined > 0)
        showMessage(this, "В файле есть строки с одним и тем же GTIN. Их количество сложено, "
                          "объединено строк: " +
                              QString::number(joined));
    // The lines stay whatever the answer is: the user may correct or clear them.
    if (m_cards.isEmpty() &&
        Dialogs::instance().message(
            this, {.icon = QMessageBox::Question,
                   .title = "Подтверждение создания заказа",
                   .text = "Для Вашего ИНН нет доступных GTIN и заказ будет отклонен\r\n"
                           "Создаем в любом случае?",
                   .buttons = QMessageBox::Yes | QMessageBox::No}) != QMessageBox::Yes)
        return;
    if (listsGoods(journal()))
        journal().setMode(ZakazGridMode::EXCEL);
}

/// After every change of the table.
void OrderEntryPanel::showOrder()
{
    const bool hasLines = orders().rows() > 0;
    ui->pSgNew->setVisible(hasLines);
    ui->btnZakasCreate->setEnabled(hasLines);
    ui->sgNew->CorrektColumn();
    if (listsGoods(journal()))
        markOrdered(journal().list(), orders());
}

void OrderEntryPanel::takeCards()
{
    if (!listsGoods(journal()) || journal().listRows() == 0)
        return;
    m_cards.take(journal().list(), state().group.group());
    ui->cbGtin->setEntries(m_cards.gtins());
    markOrdered(journal().list(), orders());
}

void OrderEntryPanel::showFault(const OrderFault &fault)
{
    showMessage(this, fault.text);
    if (fault.row >= 0)
        ui->sgNew->setCurrentRow(fault.row);
    switch (fault.field) {
    case OrderFault::Field::None:
        break;
    case OrderFault::Field::Gtin:
        ui->cbGtin->setFocus();
        break;
    case OrderFault::Field::ReleaseMethod:
        choose(ui->cbMetod, fault.proposal);
        ui->cbMetod->setFocus();
        break;
    case OrderFault::Field::CodeType:
        choose(ui->cbTipKM, fault.proposal);
        ui->cbTipKM->setFocus();
        break;
    }
}

void OrderEntryPanel::btnZakasCreateClick()
{
    // A quantity that is still being typed into the table is taken when its cell loses the focus,
    // which a key does not take away from it.
    ui->btnZakasCreate->setFocus();
    emit errorText({});
    if (exchange().station().connectionId().isEmpty()) {
        checkStation(exchange(), this);
        return;
    }
    if (const auto fault = faultOfOrder(orders(), group(), ui->cbMetod->currentText())) {
        showFault(*fault);
        if (fault->field == OrderFault::Field::ReleaseMethod)
            orders().setReleaseMethod(fault->proposal);
        return;
    }

    const bool asksOwner = !ui->pProdInn->isHidden();
    if (!m_creation->create({.group = state().group.group(),
                             .releaseMethod = ui->cbMetod->currentText(),
                             .paidOnEmission = ui->cbOplata->currentIndex() == OnEmission,
                             .productionOrderId = ui->edID->text(),
                             .owner = asksOwner ? ui->edProdInn->text() : QString()}))
        return;
    ui->edProdInn->clear();
    const QString &inn = state().participant.inn();
    if (!inn.isEmpty())
        state().settings.WriteInteger(inn, "PaymentType", ui->cbOplata->currentIndex());
}
