#include "catalogue_lists.h"

#include "whole_file.h"

#include <QHash>

// Resources of a library have to be asked for, and this may only be done outside of all namespaces.
static void initLists()
{
    Q_INIT_RESOURCE(catalogue_lists);
}

const QStringList &catalogueList(const QString &name)
{
    static QHash<QString, QStringList> lists;
    const auto known = lists.constFind(name);
    if (known != lists.constEnd())
        return *known;
    initLists();
    const std::optional<QByteArray> text = readWholeFile(":/catalogue/" + name + ".txt");
    Q_ASSERT(text);
    return *lists.insert(
        name, QString::fromUtf8(text.value_or(QByteArray())).split(u'\n', Qt::SkipEmptyParts));
}
