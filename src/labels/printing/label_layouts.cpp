/*
 * Keeps the list of label layouts that can be printed or edited: first the templates from the
 * folder, then the built-in ones, the last of which stands for a file of the user's own. An index
 * into this list is turned into a built-in layout by builtIn(), and all other methods rely on that
 * order. refresh() reads the folder, and listNames() has to follow every change of m_templates or
 * m_userTemplate. Settings remember a layout by its key, which find() turns back into an index.
 */
#include "label_layouts.h"

#include "program_state.h"
#include "report_designer.h"
#include "template_dialogs.h"

#include <QDir>
#include <QFile>

namespace
{
struct BuiltInLayout {
    // Shown in the list and also stored by load() as the key, so after a change of the name find()
    // no longer recognises the old setting.
    QString name;
    QString file;
};
// m_builtIn has the same order. The user's entry has to stay last and at the index User, because
// listNames() adds the file name to the last entry while load() and design() go by User.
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
    // Where assertions are compiled out, a resource that can't be read gives an empty template.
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
    // Has to come before readBuiltIn(), which opens files from these resources.
    initLayoutFiles();
    for (const BuiltInLayout &layout : builtInLayouts)
        m_builtIn << readBuiltIn(layout.file);
    // Older versions kept those of the folder here, too.
    if (QFileInfo(m_userTemplate).dir() == templateFolder(state))
        m_userTemplate.clear();
    listNames();
}

std::optional<int> LabelLayouts::builtIn(int index) const
{
    // With three templates in the folder, index 2 gives -1 and so no built-in layout, and index 3
    // gives the first one.
    const int layout = index - int(m_templates.size());
    return layout < 0 ? std::nullopt : std::optional(layout);
}

QString LabelLayouts::key(int index) const
{
    const std::optional<int> layout = builtIn(index);
    return layout ? builtInLayouts.value(*layout).name : m_templates.value(index);
}

// Compares base names without folder and extension, so C:\Labels\big.fr3 finds big.fr3 in the
// present folder. Templates of the folder come first and win over a built-in layout of the same
// name. An empty key finds nothing.
int LabelLayouts::find(const QString &key) const
{
    // Older settings may have the path of another folder or system.
    const auto nameOf = [](QString path) {
        return QFileInfo(path.replace(u'\\', u'/')).completeBaseName();
    };
    for (int index = 0; !key.isEmpty() && index < m_names.size(); ++index) {
        if (nameOf(this->key(index)) == nameOf(key))
            return index;
    }
    return -1;
}

void LabelLayouts::listNames()
{
    m_names.clear();
    for (const QString &path : std::as_const(m_templates))
        m_names << QFileInfo(path).completeBaseName();
    for (const BuiltInLayout &layout : builtInLayouts)
        m_names << layout.name;
    if (QFileInfo(m_userTemplate).isFile())
        m_names.last() += ": " + QFileInfo(m_userTemplate).fileName();
}

// Loads just those files whose modification time differs from the last call. An unreadable file is
// therefore reported once, and again after it has changed. Building the new table from scratch
// forgets files that are gone.
QStringList LabelLayouts::refresh()
{
    const QFileInfoList files = templateFolder(m_state).entryInfoList(
        {"*.fr3"}, QDir::Files, QDir::Name | QDir::IgnoreCase);
    QStringList unreadable;
    QHash<QString, KnownFile> known;
    m_templates.clear();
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
            m_templates << path;
    }
    m_known = known;
    listNames();
    return unreadable;
}

void LabelLayouts::rememberUserTemplate(const QString &fileName)
{
    m_userTemplate = fileName;
    m_state.settings.WriteString("Sticker", "PathMaket", fileName);
    m_state.settings.WriteString("Sticker", "PathDIR", QFileInfo(fileName).absolutePath());
    listNames();
}

// Only the user's entry can lack its file here; templates of the folder count as present as of the
// last refresh().
bool LabelLayouts::isThere(int index) const
{
    return builtIn(index) != User || QFileInfo(m_userTemplate).isFile();
}

std::optional<ReportTemplate> LabelLayouts::load(QWidget *asking, int index)
{
    const std::optional<int> layout = builtIn(index);
    m_state.settings.WriteString("Sticker", "Path", key(index)); // the next start goes on with it
    if (!layout)
        return loadLabelTemplate(asking, m_templates.value(index));
    if (*layout != User)
        return m_builtIn.value(*layout);

    QString fileName = m_userTemplate;
    // Without a usable file the user is asked, starting in the folder of the last one; an empty
    // answer ends the load with no layout.
    if (!QFileInfo(fileName).isFile()) {
        fileName = askForLabelTemplate(asking, m_state.settings.ReadString("Sticker", "PathDIR"));
        if (fileName.isEmpty())
            return std::nullopt;
    }
    std::optional<ReportTemplate> own = loadLabelTemplate(asking, fileName);
    if (own) {
        rememberUserTemplate(fileName);
    } else {
        m_userTemplate.clear(); // the next print asks for another one
        listNames();
    }
    return own;
}

// Returns the key of the layout to go on with, or an empty text when no template was chosen or it
// couldn't be loaded. For the user's entry it asks for a file each time, even if one is
// remembered.
QString LabelLayouts::design(QWidget *asking, int index, ReportSource &sample)
{
    const std::optional<int> layout = builtIn(index);
    DesignedReport start;
    if (!layout || *layout == User) {
        start.fileName =
            layout ? askForLabelTemplate(asking, m_state.settings.ReadString("Sticker", "PathDIR"))
                   : m_templates.value(index);
        if (start.fileName.isEmpty())
            return {};
        const std::optional<ReportTemplate> own = loadLabelTemplate(asking, start.fileName);
        if (!own)
            return {};
        start.layout = *own;
    } else {
        start.layout = m_builtIn.at(*layout);
    }
    start.folder = templateFolder(m_state).path();
    const DesignedReport designed = designReport(asking, start, sample);
    // What was saved to a file goes on there, and the built-in layout is as before.
    if (designed.fileName.isEmpty()) {
        // An empty file name has to mean that the work began with a built-in layout, as layout has
        // a value only then. The change is kept in memory and written to no file here.
        m_builtIn[*layout] = designed.layout;
        return key(index);
    }
    if (QFileInfo(designed.fileName).dir() == templateFolder(m_state))
        return designed.fileName;
    // A file saved outside the template folder isn't found by refresh(), so it becomes the user's
    // own template.
    rememberUserTemplate(designed.fileName);
    return builtInLayouts.at(User).name;
}
