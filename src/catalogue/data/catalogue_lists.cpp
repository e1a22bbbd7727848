#include "catalogue_lists.h"

#include "whole_file.h"

#include <map>

// Resources of a library have to be asked for, and this may only be done outside of all namespaces.
static void initLists()
{
    Q_INIT_RESOURCE(catalogue_data);
}

const QStringList &catalogueList(const QString &name)
{
    static std::map<QString, QStringList> lists; // its entries stay in place for the callers
    const auto known = lists.find(name);
    if (known != lists.end())
        return known->second;
    initLists();
    const std::optional<QByteArray> text = readWholeFile(":/catalogue/" + name + ".txt");
    Q_ASSERT(text);
    const QString words = QString::fromUtf8(text.value_or(QByteArray()));
    return lists.emplace(name, words.split(u'\n', Qt::SkipEmptyParts)).first->second;
}
