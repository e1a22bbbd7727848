#include "label_layouts.h"

#include "program_state.h"
#include "report_designer.h"
#include "template_dialogs.h"

#include <QDir>
#include <QFile>

namespace
{
struct BuiltInLayout {
    QString name;
    QString file;
};
const QList<BuiltInLayout> builtInLayouts = {
    {"58х40 принтер этикеток", "label_58x40"},
    {"58х30 принтер этикеток", "label_58x30"},
    {"43х25 принтер этикеток", "label_43x25"},
    {"43x25 этикетка вертикально", "label_43x25_upright"},
    {"А4-36 штук лист (47х30)", "label_a4_36"},
    {"58х40 + ШК EAN13", "label_58x40_ean13"},
    {"Пользовательская", "label_user"},
};

ReportTemplate readBuiltIn(const QString &name)
{
    QFile file(":/labels/" + name + ".fr3");
    const bool opened = file.open(QFile::ReadOnly);
    const std::optional<ReportTemplate> layout = readTemplate(file.readAll());
    Q_ASSERT(opened && layout);
    return layout.value_or(ReportTemplate());
}

QDir templateFolder(const ProgramState &state)
{
    return QDir(state.folder.subfolder("Шаблоны"));
}
} // namespace

// Resources of a library have to be asked for, and this may only be done outside of all namespaces.
static void initLayoutFiles()
{
    Q_INIT_RESOURCE(layouts);
}

LabelLayouts::LabelLayouts(ProgramState &state)
    : m_state(state)
    , m_userTemplate(state.settings.ReadString("Sticker", "PathMaket"))
{
    initLayoutFiles();
    for (const BuiltInLayout &layout : builtInLayouts) {
        m_names << layout.name;
        m_builtIn << readBuiltIn(layout.file);
    }
}

QString LabelLayouts::templateName(QString path)
{
    return QFileInfo(path.replace(u'\\', u'/')).completeBaseName();
}

QStringList LabelLayouts::refresh()
{
    const QFileInfoList files = templateFolder(m_state).entryInfoList(
        {"*.fr3"}, QDir::Files, QDir::Name | QDir::IgnoreCase);
    QStringList templates;
    QStringList unreadable;
    QHash<QString, KnownFile> known;
    for (const QFileInfo &file : files) {
        const QString path = file.filePath();
        KnownFile state = m_known.value(path);
        if (state.changed != file.lastModified()) {
            state = {file.lastModified(), loadTemplate(path).has_value()};
            if (!state.isTemplate)
                unreadable << path;
        }
        known.insert(path, state);
        if (state.isTemplate)
            templates << file.fileName().chopped(4);
    }
    m_known = known;
    m_areTemplates = !templates.isEmpty();
    if (!m_areTemplates) {
        for (const BuiltInLayout &layout : builtInLayouts)
            templates << layout.name;
    }
    m_names = templates;
    return unreadable;
}

QString LabelLayouts::templatePath(int index) const
{
    return templateFolder(m_state).filePath(m_names.value(index) + ".fr3");
}

void LabelLayouts::rememberUserTemplate(const QString &fileName)
{
    m_userTemplate = fileName;
    m_state.settings.WriteString("Sticker", "PathMaket", fileName);
    m_state.settings.WriteString("Sticker", "PathDIR", QFileInfo(fileName).absolutePath());
}

bool LabelLayouts::isThere(int index) const
{
    return m_areTemplates || index != User || QFileInfo(m_userTemplate).isFile();
}

std::optional<ReportTemplate> LabelLayouts::load(QWidget *asking, int index)
{
    if (!m_areTemplates && index != User)
        return m_builtIn.value(index);

    QString fileName = m_userTemplate;
    if (m_areTemplates) {
        fileName = templatePath(index);
        m_state.settings.WriteString("Sticker", "Path", fileName);
    } else if (!QFileInfo(fileName).isFile()) {
        fileName = askForLabelTemplate(asking, m_state.settings.ReadString("Sticker", "PathDIR"));
        if (fileName.isEmpty())
            return std::nullopt;
    }
    std::optional<ReportTemplate> layout = loadLabelTemplate(asking, fileName);
    if (layout)
        rememberUserTemplate(fileName);
    else
        m_userTemplate.clear(); // the next print asks for another one
    return layout;
}

QString LabelLayouts::design(QWidget *asking, int index, ReportSource &sample)
{
    if (!m_areTemplates && index != User) {
        const DesignedReport designed = designReport(asking, {m_builtIn.at(index), {}}, sample);
        // Another template may have been opened there, which must not be printed under this name.
        if (designed.layout.source == m_builtIn.at(index).source)
            m_builtIn[index] = designed.layout;
        if (!designed.fileName.isEmpty() && !isThere(User))
            rememberUserTemplate(designed.fileName);
        return designed.fileName;
    }
    const QString fileName =
        m_areTemplates
            ? templatePath(index)
            : askForLabelTemplate(asking, m_state.settings.ReadString("Sticker", "PathDIR"));
    if (fileName.isEmpty())
        return {};
    const std::optional<ReportTemplate> layout = loadLabelTemplate(asking, fileName);
    if (!layout)
        return {};
    const DesignedReport designed = designReport(asking, {*layout, fileName}, sample);
    rememberUserTemplate(designed.fileName);
    return designed.fileName;
}
