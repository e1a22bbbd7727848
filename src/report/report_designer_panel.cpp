#include "report_designer_panel.h"
#include "ui_report_designer_panel.h"

#include "colours.h"
#include "filled_objects.h"
#include "report_designer_sample.h"
#include "template_elements.h"

#include <QColorDialog>
#include <QFontDatabase>
#include <QMenu>

#include <algorithm>
#include <cmath>

namespace
{
using Kind = ReportObject::Kind;

constexpr int allSides =
    ReportObject::Left | ReportObject::Right | ReportObject::Top | ReportObject::Bottom;
constexpr int frames[] = {
    0, allSides, ReportObject::Top, ReportObject::Bottom, ReportObject::Left, ReportObject::Right};
constexpr int otherFrame = -1;

struct Paper {
    QString name;
    QSizeF size;
};
const Paper papers[] = {
    {"58 × 40 мм", {58, 40}},
    {"58 × 30 мм", {58, 30}},
    {"43 × 25 мм", {43, 25}},
    {"40 × 58 мм", {40, 58}},
    {"100 × 150 мм", {100, 150}},
    {"A4 (210 × 297 мм)", {210, 297}},
    {"A4 лёжа (297 × 210 мм)", {297, 210}},
};

const std::pair<QString, QString> barcodeTypes[] = {
    {"EAN-13", "bcCodeEAN13"}, {"EAN-8", "bcCodeEAN8"},
    {"Code 128", "bcCode128"}, {"GS1-128", "bcCodeEAN128"},
    {"Code 39", "bcCode39"},   {"ITF (2 из 5)", "bcCode_2_5_interleaved"},
    {"UPC-A", "bcCodeUPC_A"},
};

QString shortened(QString text)
{
    constexpr int most = 40;
    text = text.simplified();
    return text.size() > most ? text.left(most - 1) + "…" : text;
}

QString nameOf(const ReportObject &object)
{
    switch (object.kind) {
    case Kind::Text:
        return "Текст: " + shortened(object.text);
    case Kind::Picture:
        if (object.name == FilledObjects::symbol)
            return "Код маркировки";
        return object.name == FilledObjects::logo ? "Логотип «Честный знак»"
                                                  : "Картинка " + object.name;
    case Kind::Barcode:
        return "Штрих-код " + object.name;
    case Kind::Symbol:
        return "Двумерный код " + object.name;
    case Kind::Shape:
        return "Рамка " + object.name;
    case Kind::Line:
        break;
    }
    return "Линия " + object.name;
}

/// Leaves alone what the user is typing, and the odd fractions that files have.
void showNumber(QDoubleSpinBox *field, double value)
{
    const double shown = std::pow(10, -field->decimals()) / 2;
    if (std::abs(field->value() - value) > shown)
        field->setValue(value);
}

/// Selects the entry of the value, or adds one for it.
void showChoice(QComboBox *choices, const QVariant &value, const QString &title)
{
    int index = choices->findData(value);
    if (index < 0) {
        choices->addItem(title, value);
        index = choices->count() - 1;
    }
    choices->setCurrentIndex(index);
}

QIcon colourIcon(const QColor &colour)
{
    QPixmap swatch(18, 18);
    swatch.fill(colour);
    return swatch;
}
} // namespace

ReportDesignerPanel::ReportDesignerPanel(DesignerModel &model, DesignerSample &sample,
                                         QWidget *parent)
    : QWidget(parent)
    , ui(std::make_unique<Ui::ReportDesignerPanel>())
    , m_model(model)
    , m_sample(sample)
{
    ui->setupUi(this);
    setTone(ui->lbUnanswered, Tone::Bad);
    listChoices();
    setMinimumWidth(minimumSizeHint().width()); // for all parts, of which only some are shown
    connectText();
    connectPicture();
    connectFrame();
    connectPlace();
    connectPage();
    connect(&model, &DesignerModel::changed, this, &ReportDesignerPanel::showAll);
    connect(&model, &DesignerModel::selectionChanged, this, &ReportDesignerPanel::showAll);
    showAll();
}

ReportDesignerPanel::~ReportDesignerPanel() = default;

void ReportDesignerPanel::listChoices()
{
    ui->cbFont->addItems(QFontDatabase::families(QFontDatabase::Cyrillic));
    for (const auto &[title, type] : barcodeTypes)
        ui->cbBarcodeType->addItem(title, type);
    for (int i = 0; i < int(std::size(frames)); ++i)
        ui->cbFrame->setItemData(i, frames[i]);
    for (const Paper &paper : papers)
        ui->cbPaper->addItem(paper.name, paper.size);
    ui->cbPaper->addItem("Другой размер");

    auto *menu = new QMenu(ui->tbField);
    ui->tbField->setMenu(menu);
    connect(menu, &QMenu::aboutToShow, this, &ReportDesignerPanel::fillFields);
}

void ReportDesignerPanel::fillFields()
{
    QMenu *menu = ui->tbField->menu();
    menu->clear();
    for (const ReportVariable &variable : m_sample.variables()) {
        QString title = variable.title;
        if (const QString value = m_sample.recordValue(variable.name); !value.trimmed().isEmpty())
            title += ":  " + shortened(value);
        menu->addAction(title.replace("&", "&&"), this, [this, name = variable.name] {
            ui->teText->insertPlainText("[" + name + "]");
            ui->teText->setFocus();
        });
    }
}

void ReportDesignerPanel::edit()
{
    const auto take = [](auto *field) {
        field->setFocus();
        field->selectAll();
    };
    if (ui->pText->isVisible())
        take(ui->teText);
    else if (ui->pBarcode->isVisible() && ui->leBarcode->isEnabled())
        take(ui->leBarcode);
    else if (ui->pPage->isVisible())
        take(ui->sbPaperWidth);
}

void ReportDesignerPanel::change(const QString &step,
                                 const std::function<void(ReportObject &)> &change)
{
    if (!m_isShowing)
        m_model.changeSelected(step, change);
}

void ReportDesignerPanel::changePage(const QString &step,
                                     const std::function<void(ReportPage &)> &change)
{
    if (!m_isShowing)
        m_model.changePage(step, change);
}

void ReportDesignerPanel::connectFlag(QAbstractButton *button, bool ReportObject::*member)
{
    connect(button, &QAbstractButton::clicked, this, [this, member](bool on) {
        change({}, [&](ReportObject &object) { object.*member = on; });
    });
}

void ReportDesignerPanel::connectText()
{
    connect(ui->teText, &QPlainTextEdit::textChanged, this, [this] {
        change("text", [this](ReportObject &object) { object.text = ui->teText->toPlainText(); });
    });
    connect(ui->cbFont, &QComboBox::currentTextChanged, this, [this](const QString &name) {
        change("font", [&](ReportObject &object) { object.fontName = name; });
    });
    connect(ui->sbFontSize, &QDoubleSpinBox::valueChanged, this, [this](double size) {
        change("size", [&](ReportObject &object) { object.fontSize = savedFontSize(size); });
    });
    connectFlag(ui->tbBold, &ReportObject::bold);
    connectFlag(ui->tbItalic, &ReportObject::italic);
    connectFlag(ui->tbUnderlined, &ReportObject::underlined);
    connectFlag(ui->chWordWrap, &ReportObject::wordWrap);

    const auto alignment = [this](QToolButton *button, Qt::Alignment which, Qt::Alignment to) {
        connect(button, &QToolButton::clicked, this, [=, this] { align(which, to); });
    };
    alignment(ui->tbLeft, Qt::AlignHorizontal_Mask, Qt::AlignLeft);
    alignment(ui->tbCentre, Qt::AlignHorizontal_Mask, Qt::AlignHCenter);
    alignment(ui->tbRight, Qt::AlignHorizontal_Mask, Qt::AlignRight);
    alignment(ui->tbTop, Qt::AlignVertical_Mask, Qt::AlignTop);
    alignment(ui->tbMiddle, Qt::AlignVertical_Mask, Qt::AlignVCenter);
    alignment(ui->tbBottom, Qt::AlignVertical_Mask, Qt::AlignBottom);
}

void ReportDesignerPanel::connectPicture()
{
    connect(ui->pbPicture, &QPushButton::clicked, this, &ReportDesignerPanel::pictureWanted);
    connectFlag(ui->chStretched, &ReportObject::stretched);
    connectFlag(ui->chKeepsRatio, &ReportObject::keepsRatio);
    connectFlag(ui->chCentred, &ReportObject::centred);

    connect(ui->cbBarcodeType, &QComboBox::activated, this, [this] {
        const QString type = ui->cbBarcodeType->currentData().toString();
        change({}, [&](ReportObject &object) { object.barcodeType = type; });
    });
    connect(ui->leBarcode, &QLineEdit::textEdited, this, [this](const QString &text) {
        change("text", [&](ReportObject &object) { object.text = text; });
    });
    connectFlag(ui->chShowsText, &ReportObject::showsText);
    connectFlag(ui->chFitsItsPlace, &ReportObject::fitsItsPlace);
}

void ReportDesignerPanel::connectFrame()
{
    connect(ui->tbColour, &QToolButton::clicked, this, [this] {
        const Kind kind = m_model.object(m_model.selection().last()).kind;
        chooseColour("Цвет",
                     kind == Kind::Text ? &ReportObject::colour : &ReportObject::frameColour);
    });
    connect(ui->cbFrame, &QComboBox::activated, this, [this] {
        const int sides = ui->cbFrame->currentData().toInt();
        if (sides != otherFrame)
            change({}, [&](ReportObject &object) { object.frame = sides; });
    });
    connect(ui->sbFrameWidth, &QDoubleSpinBox::valueChanged, this, [this](double width) {
        change("frame", [&](ReportObject &object) { object.frameWidth = width; });
    });
    connect(ui->cbBackground, &QComboBox::activated, this, [this](int index) {
        if (index == ui->cbBackground->count() - 1) {
            chooseColour("Фон", &ReportObject::background);
            showAll();
            return;
        }
        const QColor colours[] = {{}, Qt::white, Qt::black};
        change({}, [&](ReportObject &object) { object.background = colours[index]; });
    });
}

void ReportDesignerPanel::connectPlace()
{
    connect(ui->cbObject, &QComboBox::activated, this, [this](int index) {
        const QList<ObjectRef> objects = m_model.objects();
        m_model.select(index > 0 ? QList{objects.at(index - 1)} : QList<ObjectRef>());
    });
    const auto place = [this](QDoubleSpinBox *field, const QString &step, auto set) {
        connect(field, &QDoubleSpinBox::valueChanged, this, [=, this](double value) {
            change(step, [&](ReportObject &object) { set(object.place, value); });
        });
    };
    place(ui->sbLeft, "left", [](QRectF &rect, double value) { rect.moveLeft(value); });
    place(ui->sbTop, "top", [](QRectF &rect, double value) { rect.moveTop(value); });
    place(ui->sbWidth, "width", [](QRectF &rect, double value) { rect.setWidth(value); });
    place(ui->sbHeight, "height", [](QRectF &rect, double value) { rect.setHeight(value); });
    connect(ui->cbRotation, &QComboBox::activated, this, [this](int index) {
        change({}, [&](ReportObject &object) { object.rotation = index * 90; });
    });
    connectFlag(ui->chVisible, &ReportObject::visible);
    connectFlag(ui->chPrintable, &ReportObject::printable);
}

void ReportDesignerPanel::align(Qt::Alignment which, Qt::Alignment to)
{
    change({}, [&](ReportObject &object) { object.alignment = (object.alignment & ~which) | to; });
    showAll(); // the button pressed a second time stays down
}

void ReportDesignerPanel::chooseColour(const QString &title, QColor ReportObject::*colour)
{
    const QColor before = m_model.object(m_model.selection().last()).*colour;
    const QColor chosen =
        QColorDialog::getColor(before.isValid() ? before : QColor(Qt::white), this, title);
    if (chosen.isValid())
        change({}, [&](ReportObject &object) { object.*colour = chosen; });
}

void ReportDesignerPanel::connectPage()
{
    connect(ui->cbPaper, &QComboBox::activated, this, [this] {
        const QSizeF paper = ui->cbPaper->currentData().toSizeF();
        if (paper.isValid())
            resizePaper(paper);
        else
            ui->sbPaperWidth->setFocus();
    });
    connect(ui->sbPaperWidth, &QDoubleSpinBox::valueChanged, this, [this](double width) {
        resizePaper({width, m_model.page().paper.height()});
    });
    connect(ui->sbPaperHeight, &QDoubleSpinBox::valueChanged, this, [this](double height) {
        resizePaper({m_model.page().paper.width(), height});
    });

    const auto margin = [this](QDoubleSpinBox *field, double ReportPage::*member) {
        connect(field, &QDoubleSpinBox::valueChanged, this, [=, this](double value) {
            changePage(field->objectName(),
                       [&](ReportPage &page) { setMargin(page, member, value); });
        });
    };
    margin(ui->sbMarginLeft, &ReportPage::left);
    margin(ui->sbMarginRight, &ReportPage::right);
    margin(ui->sbMarginTop, &ReportPage::top);
    margin(ui->sbMarginBottom, &ReportPage::bottom);

    connect(ui->sbColumns, &QSpinBox::valueChanged, this, [this](int columns) {
        changePage("columns", [&](ReportPage &page) { setLabelColumns(page, columns); });
    });
    connect(ui->sbColumnWidth, &QDoubleSpinBox::valueChanged, this, [this](double width) {
        changePage("column width", [&](ReportPage &page) { setLabelWidth(page, width); });
    });
    connect(ui->sbBandHeight, &QDoubleSpinBox::valueChanged, this, [this](double height) {
        changePage("label height", [&](ReportPage &page) { setLabelHeight(page, height); });
    });
}

void ReportDesignerPanel::resizePaper(QSizeF paper)
{
    changePage("paper", [&](ReportPage &page) { setPaper(page, paper); });
}

void ReportDesignerPanel::showAll()
{
    if (m_isShowing)
        return;
    m_isShowing = true;
    showObjects();
    const QList<ObjectRef> &selection = m_model.selection();
    const bool hasSelection = !selection.isEmpty();
    ui->pPage->setVisible(!hasSelection);
    for (QWidget *part : {ui->pText, ui->pPicture, ui->pBarcode, ui->pFrame, ui->pPlace})
        part->setVisible(hasSelection);
    if (hasSelection)
        showObject(m_model.object(selection.last()));
    else
        showPage();
    m_isShowing = false;
}

void ReportDesignerPanel::showObjects()
{
    const QList<ObjectRef> objects = m_model.objects();
    const QList<ObjectRef> &selection = m_model.selection();
    ui->cbObject->clear();
    ui->cbObject->addItem(selection.size() > 1 ? QString("Выделено: %1").arg(selection.size())
                                               : QString("Страница"));
    for (const ObjectRef ref : objects)
        ui->cbObject->addItem(nameOf(m_model.object(ref)));
    ui->cbObject->setCurrentIndex(
        selection.size() == 1 ? int(objects.indexOf(selection.first())) + 1 : 0);
}

bool ReportDesignerPanel::areAll(std::initializer_list<ReportObject::Kind> kinds) const
{
    const QList<ObjectRef> &selection = m_model.selection();
    return std::all_of(selection.begin(), selection.end(), [&](ObjectRef ref) {
        return std::find(kinds.begin(), kinds.end(), m_model.object(ref).kind) != kinds.end();
    });
}

void ReportDesignerPanel::showObject(const ReportObject &object)
{
    showText(object);
    showPicture(object);
    showBarcode(object);
    showFrame(object);

    showNumber(ui->sbLeft, object.place.left());
    showNumber(ui->sbTop, object.place.top());
    showNumber(ui->sbWidth, object.place.width());
    showNumber(ui->sbHeight, object.place.height());
    ui->pRotation->setVisible(areAll({Kind::Text, Kind::Picture, Kind::Barcode, Kind::Symbol}));
    ui->cbRotation->setCurrentIndex(object.rotation / 90 % 4);
    ui->chVisible->setChecked(object.visible);
    ui->chPrintable->setChecked(object.printable);
}

void ReportDesignerPanel::showText(const ReportObject &object)
{
    const bool isText = areAll({Kind::Text});
    const bool isSingle = m_model.selection().size() == 1;
    ui->pText->setVisible(isText);
    ui->teText->setEnabled(isSingle); // or several texts would become one
    ui->tbField->setEnabled(isSingle);
    if (ui->teText->toPlainText() != object.text)
        ui->teText->setPlainText(object.text);
    const QStringList unanswered = isText ? m_sample.unanswered(object.text) : QStringList();
    ui->lbUnanswered->setVisible(!unanswered.isEmpty());
    ui->lbUnanswered->setText("Не напечатается: " + unanswered.join(", "));
    if (ui->cbFont->findText(object.fontName) < 0)
        ui->cbFont->insertItem(0, object.fontName);
    ui->cbFont->setCurrentText(object.fontName);
    showNumber(ui->sbFontSize, object.fontSize);
    ui->tbBold->setChecked(object.bold);
    ui->tbItalic->setChecked(object.italic);
    ui->tbUnderlined->setChecked(object.underlined);
    ui->tbColour->setIcon(colourIcon(object.colour));
    ui->tbLeft->setChecked(object.alignment & Qt::AlignLeft);
    ui->tbCentre->setChecked(object.alignment & Qt::AlignHCenter);
    ui->tbRight->setChecked(object.alignment & Qt::AlignRight);
    ui->tbTop->setChecked(object.alignment & Qt::AlignTop);
    ui->tbMiddle->setChecked(object.alignment & Qt::AlignVCenter);
    ui->tbBottom->setChecked(object.alignment & Qt::AlignBottom);
    ui->chWordWrap->setChecked(object.wordWrap);
}

void ReportDesignerPanel::showPicture(const ReportObject &object)
{
    const bool isSymbol = m_sample.symbol(0, object.name).has_value();
    ui->pPicture->setVisible(areAll({Kind::Picture}));
    ui->lbSymbol->setVisible(isSymbol);
    for (QWidget *field : std::initializer_list<QWidget *>{ui->pbPicture, ui->chStretched,
                                                           ui->chKeepsRatio, ui->chCentred})
        field->setVisible(!isSymbol);
    ui->pbPicture->setEnabled(m_model.selection().size() == 1);
    ui->chStretched->setChecked(object.stretched);
    ui->chKeepsRatio->setChecked(object.keepsRatio);
    ui->chCentred->setChecked(object.centred);
}

void ReportDesignerPanel::showBarcode(const ReportObject &object)
{
    const bool isFilled = m_sample.barcode(0, object.name).has_value();
    const bool isLinear = object.kind == Kind::Barcode;
    ui->pBarcode->setVisible(areAll({Kind::Barcode, Kind::Symbol}));
    ui->lbBarcode->setVisible(isFilled);
    ui->leBarcode->setEnabled(m_model.selection().size() == 1 && !isFilled);
    if (ui->leBarcode->text() != object.text)
        ui->leBarcode->setText(object.text);
    showChoice(ui->cbBarcodeType, object.barcodeType, object.barcodeType);
    for (QWidget *field : std::initializer_list<QWidget *>{ui->lbcbBarcodeType, ui->cbBarcodeType,
                                                           ui->chShowsText, ui->chFitsItsPlace})
        field->setVisible(isLinear);
    ui->chShowsText->setChecked(object.showsText);
    ui->chFitsItsPlace->setChecked(object.fitsItsPlace);
}

void ReportDesignerPanel::showFrame(const ReportObject &object)
{
    const bool isText = areAll({Kind::Text});
    const bool isDrawn = areAll({Kind::Line, Kind::Shape});
    const bool hasBackground = isText || areAll({Kind::Shape});
    ui->pFrame->setVisible(isText || isDrawn);
    ui->lbcbFrame->setVisible(isText);
    ui->cbFrame->setVisible(isText);
    ui->lbcbBackground->setVisible(hasBackground);
    ui->cbBackground->setVisible(hasBackground);
    const bool isUsualFrame =
        std::find(std::begin(frames), std::end(frames), object.frame) != std::end(frames);
    showChoice(ui->cbFrame, isUsualFrame ? object.frame : otherFrame, "С нескольких сторон");
    showNumber(ui->sbFrameWidth, object.frameWidth);
    ui->sbFrameWidth->setEnabled(isDrawn || object.frame);
    const int other = ui->cbBackground->count() - 1;
    ui->cbBackground->setCurrentIndex(!object.background.isValid()             ? 0
                                      : object.background == QColor(Qt::white) ? 1
                                      : object.background == QColor(Qt::black) ? 2
                                                                               : other);
}

void ReportDesignerPanel::showPage()
{
    const ReportPage &page = m_model.page();
    const auto usual = std::find_if(std::begin(papers), std::end(papers), [&](const Paper &paper) {
        return std::abs(paper.size.width() - page.paper.width()) < 0.05 &&
               std::abs(paper.size.height() - page.paper.height()) < 0.05;
    });
    ui->cbPaper->setCurrentIndex(int(usual - std::begin(papers)));
    showNumber(ui->sbPaperWidth, page.paper.width());
    showNumber(ui->sbPaperHeight, page.paper.height());
    showNumber(ui->sbMarginLeft, page.left);
    showNumber(ui->sbMarginRight, page.right);
    showNumber(ui->sbMarginTop, page.top);
    showNumber(ui->sbMarginBottom, page.bottom);
    ui->sbColumns->setValue(labelColumns(page));
    showNumber(ui->sbColumnWidth, labelSize(page).width());
    showNumber(ui->sbBandHeight, labelSize(page).height());
    ui->sbColumnWidth->setEnabled(labelColumns(page) > 1);
}
