#pragma once

#include "report_template.h"

#include <QDateTime>
#include <QHash>
#include <QStringList>

class QWidget;
struct ProgramState;
class ReportSource;

/// The layouts that labels can be printed with: the user's templates in the folder "Шаблоны", and
/// the built-in ones. The last of these, "Пользовательская", is a template from anywhere else.
class LabelLayouts
{
public:
    enum BuiltIn { Label58x40, Label58x30, Label43x25, Upright43x25, Sheet36, WithEan13, User };

    explicit LabelLayouts(ProgramState &state);

    const QStringList &names() const { return m_names; }
    bool hasTemplates() const { return !m_templates.isEmpty(); }
    /// Which built-in layout stands there; none for a user's template.
    std::optional<int> builtIn(int index) const;
    /// What settings keep of a layout: the path of a template, else its name.
    QString key(int index) const;
    /// Where the layout with this key stands now; -1 when it is gone.
    int find(const QString &key) const;

    /// Looks into the folder again. Returns the files that turned out to be no templates since the
    /// last time.
    QStringList refresh();

    /// Whether there is a layout to load without asking the user.
    bool isThere(int index) const;

    /// The layout to print with. Asks for the user's own template where none is known; nothing when
    /// there is none to print with, and the user knows why.
    std::optional<ReportTemplate> load(QWidget *asking, int index);

    /// Opens the designer. Returns the key of the layout to go on with, after refresh().
    QString design(QWidget *asking, int index, ReportSource &sample);

private:
    void listNames();
    void rememberUserTemplate(const QString &fileName);

    struct KnownFile {
        QDateTime changed;
        bool isTemplate = false;
    };

    ProgramState &m_state;
    QStringList m_names;
    QStringList m_templates; // their paths
    QHash<QString, KnownFile> m_known;
    QList<ReportTemplate> m_builtIn; // with what the designer has changed
    QString m_userTemplate;          // `LabelTemplatePath`
};
