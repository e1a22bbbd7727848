#include "customs_codes.h"

#include "check_digits.h"
#include "product_group.h"
#include "text.h"
#include "whole_file.h"

#include <algorithm>
#include <map>

// Resources of a library have to be asked for, and this may only be done outside of all namespaces.
static void initTrees()
{
    Q_INIT_RESOURCE(state_data);
}

namespace
{
/// Stands in trees with codes that are there for information only, in singular or plural.
const QString NotMarked = "(НЕ МАРКИРУ";

/// The group's file has the name to save the tree by, the text above it, a line "---", and the
/// nodes with a tab for each level.
CustomsTree readTree(const QString &groupKey)
{
    initTrees();
    const QString fileName = ":/state/customs/" + groupKey + ".txt";
    const QString text = QString::fromUtf8(readWholeFile(fileName).value_or(QByteArray()));
    const qsizetype end = text.indexOf("\n---\n");
    if (end < 0)
        return {};
    const QStringList head = text.left(end).split(u'\n');
    CustomsTree tree{.heading = head.mid(1).join("\r\n"), .fileName = head.first(), .nodes = {}};
    for (const QString &line : text.mid(end + 5).split(u'\n', Qt::SkipEmptyParts)) {
        const int level = int(line.lastIndexOf(u'\t')) + 1;
        tree.nodes << CustomsNode{level, line.mid(level)};
    }
    return tree;
}
} // namespace

QString CustomsNode::code() const
{
    const QString code = text.left(CustomsCodeLength);
    return code.size() == CustomsCodeLength && IsDigits(code) ? code : QString();
}

const CustomsTree &customsTree(const ProductGroup &group)
{
    static std::map<QString, CustomsTree> trees; // its entries stay in place for the callers
    auto tree = trees.find(group.key);
    if (tree == trees.end())
        tree = trees.emplace(group.key, readTree(group.key)).first;
    return tree->second;
}

bool isMarkedCustomsCode(const ProductGroup &group, const QString &code)
{
    // The chapter's own node, the first one, is no code.
    const QList<CustomsNode> &nodes = customsTree(group).nodes;
    return std::any_of(nodes.begin() + std::min<qsizetype>(1, nodes.size()), nodes.end(),
                       [&](const CustomsNode &node) {
                           return containsText(node.text, code) && !node.text.contains(NotMarked);
                       });
}
