#pragma once

#include "report_template.h"

#include <QDateTime>
#include <QHash>
#include <QStringList>

class QWidget;
struct ProgramState;
class ReportSource;

/// The layouts that labels can be printed with: the user's templates in the folder "Шаблоны" if it
/// has any, else the built-in ones.
class LabelLayouts
{
public:
    enum BuiltIn { Label58x40, Label58x30, Label43x25, Upright43x25, Sheet36, WithEan13, User };

    explicit LabelLayouts(ProgramState &state);

    /// "Шины 58x40" of "C:\\Gondavel\\Шаблоны\\Шины 58x40.fr3"
    static QString templateName(QString path);

    const QStringList &names() const { return m_names; }
    bool areTemplates() const { return m_areTemplates; }

    /// Looks into the folder again. Returns the files that turned out to be no templates since the
    /// last time.
    QStringList refresh();

    /// Whether there is a layout to load without asking the user.
    bool isThere(int index) const;

    /// The layout to print with. Asks for the user's own template where none is known; nothing when
    /// there is none to print with, and the user knows why.
    std::optional<ReportTemplate> load(QWidget *asking, int index);

    /// Opens the designer. Returns the template to go on with, when that is another one now.
    QString design(QWidget *asking, int index, ReportSource &sample);

private:
    QString templatePath(int index) const;
    void rememberUserTemplate(const QString &fileName);

    struct KnownFile {
        QDateTime changed;
        bool isTemplate = false;
    };

    ProgramState &m_state;
    QStringList m_names;
    bool m_areTemplates = false;
    QHash<QString, KnownFile> m_known;
    QList<ReportTemplate> m_builtIn; // with what the designer has changed
    QString m_userTemplate;          // `LabelTemplatePath`
};
