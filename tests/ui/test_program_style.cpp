#include "program_style.h"
#include "test_registry.h"

#include <QLabel>
#include <QPainter>
#include <QStyleOption>
#include <QToolTip>

/// Icons on light and dark desktops.
class TestProgramStyle : public QObject
{
    Q_OBJECT

private slots:
    void iconsStandOutFromTheirGround_data()
    {
        QTest::addColumn<QColor>("ground");
        QTest::addColumn<QColor>("text");
        QTest::newRow("light") << QColor("#efefef") << QColor(Qt::black);
        QTest::newRow("dark") << QColor("#31363b") << QColor("#fcfcfc");
    }
    void iconsStandOutFromTheirGround()
    {
        QFETCH(const QColor, ground);
        QFETCH(const QColor, text);
        const QImage icon = drawn(QIcon(":/icons/delete_row.svg"), ground, text);
        float most = 0;
        for (int y = 0; y < icon.height(); ++y) {
            for (int x = 0; x < icon.width(); ++x)
                most = std::max(most,
                                std::abs(icon.pixelColor(x, y).lightnessF() - ground.lightnessF()));
        }
        // The mid-tone of the file itself would stay below.
        QVERIFY2(most > 0.45F, qPrintable(QString::number(most)));
    }

    void colourToChooseStaysAsItIs()
    {
        QPixmap swatch(32, 32);
        swatch.fill(QColor("#6b8299"));
        const QImage icon = drawn(swatch, QColor("#31363b"), Qt::white);
        QCOMPARE(icon.pixelColor(icon.rect().center()), QColor("#6b8299"));
    }

    void hintsInDarkFieldsCanBeRead()
    {
        QPalette palette(QColor("#31363b"));
        palette.setColor(QPalette::Base, QColor("#1b1e20"));
        palette.setColor(QPalette::Text, Qt::white);
        palette.setColor(QPalette::PlaceholderText, QColor(0, 0, 0, 128));
        ProgramStyle().polish(palette);
        QCOMPARE(palette.color(QPalette::PlaceholderText), QColor(255, 255, 255, 128));
    }

    /// Themes bring a style of this kind, which draws the captions with the usual margins.
    void tabsAreNarrowOnlyWhereTheirCaptionsFit()
    {
        const auto margins = [](const QStyle &style) {
            return style.pixelMetric(QStyle::PM_TabBarTabHSpace);
        };
        const int usual = margins(QProxyStyle("fusion"));
        QVERIFY(margins(ProgramStyle("fusion")) < usual);
        QCOMPARE(margins(ProgramStyle(new QProxyStyle("fusion"))), usual);
    }

    void onlyLabelsThatMeanHtmlShowIt()
    {
        const QString usualStyle = QApplication::style()->name();
        QApplication::setStyle(new ProgramStyle);
        const QString name = "ООО <img src='/dev/null'>";
        QLabel link(name);
        link.setTextFormat(Qt::RichText);
        link.ensurePolished();
        QToolTip::showText({}, name);
        const QWidgetList windows = QApplication::topLevelWidgets();
        const auto tip = std::find_if(windows.begin(), windows.end(), [](const QWidget *window) {
            return window->windowType() == Qt::ToolTip;
        });
        QApplication::setStyle(usualStyle);
        QVERIFY(tip != windows.end());
        QCOMPARE(qobject_cast<QLabel *>(*tip)->textFormat(), Qt::PlainText);
        QCOMPARE(link.textFormat(), Qt::RichText);
    }

private:
    static QImage drawn(const QIcon &icon, const QColor &ground, const QColor &text)
    {
        const ProgramStyle style;
        QStyleOptionButton button;
        button.rect = {0, 0, 48, 48};
        button.state = QStyle::State_Enabled;
        button.icon = icon;
        button.iconSize = {32, 32};
        button.palette.setColor(QPalette::Button, ground);
        button.palette.setColor(QPalette::ButtonText, text);
        QImage image(48, 48, QImage::Format_RGB32);
        image.fill(ground);
        QPainter painter(&image);
        style.drawControl(QStyle::CE_PushButtonLabel, &button, &painter, nullptr);
        return image;
    }
};

REGISTER_TEST(TestProgramStyle)
#include "test_program_style.moc"
