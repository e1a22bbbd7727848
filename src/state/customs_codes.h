#pragma once

#include <QList>
#include <QString>

struct ProductGroup;

inline constexpr int CustomsCodeLength = 10; ///< of a full one

/// The customs codes of goods that are marked: chapters and headings, and below them codes of ten
/// digits.
struct CustomsNode {
    int level;    ///< 0 at the top
    QString text; ///< the code, a colon and what it stands for

    /// The ten digits; "" for a heading.
    QString code() const;
};
struct CustomsTree {
    QString heading;  ///< what the window tells above the tree
    QString fileName; ///< proposed when the tree is saved
    QList<CustomsNode> nodes;
};

/// Empty for a group whose codes the program doesn't list.
const CustomsTree &customsTree(const ProductGroup &group);

/// Whether the group's tree has the code, or a heading that begins so.
bool isMarkedCustomsCode(const ProductGroup &group, const QString &code);
