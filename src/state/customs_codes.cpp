#include "customs_codes.h"

#include "check_digits.h"
#include "product_group.h"
#include "text.h"
#include "whole_file.h"

#include <QHash>

#include <algorithm>

namespace
{
constexpr int codeLength = 10;

CustomsTree tyres()
{
    return {
        .heading = "\r\nКОДЫ ТОВАРНОЙ НОМЕНКЛАТУРЫ, ПОДЛЕЖАЩИЕ МАРКИРОВКЕ ДЛЯ ШИН И ПОКРЫШЕК.\r\n"
                   "\r\n40: Каучук, резина и изделия из них.\r\n\r\nДЛЯ СПРАВКИ!!!\r\n"
                   "Классификатор ТН ВЭД ЕАЭС (Товарная Номенклатура ВнешнеЭкономической "
                   "Деятельности ЕврАзийского Экономического Союза)",
        .fileName = "ТН ВЭД tires.txt",
        .nodes = {
            {0, "4011: Шины и покрышки пневматические резиновые новые"},
            {1, "401110000:   - для легковых автомобилей  (включая грузопассажирские "
                "автомобили-фургоны и  спортивные автомобили):"},
            {2, "4011100003: – с посадочным диаметром не более 16 дюймов"},
            {2, "4011100009: - прочие"},
            {1, "401120:         - для автобусов или моторных  транспортных средств для  перевозки "
                "грузов"},
            {2, "4011201000: – с индексом нагрузки не более 121 "},
            {2, "4011209000: – с индексом нагрузки более 121 "},
            {1, "4011300000: - для использования на воздушных судах"},
            {1, "4011400000: - для мотоциклов"},
            {1, "401150000:   - для велосипедов"},
            {2, "4011500001: - для производства велосипедов"},
            {2, "4011500009: - прочие"},
            {1, "4011700000: - для сельскохозяйственных или лесохозяйственных транспортных средств "
                "и машин"},
            {1, "4011800000: - для транспортных средств и машин, используемых в строительстве, "
                "горном деле или промышленности"},
            {1, "4011900000: - прочие"},
        }};
}
} // namespace

// Resources of a library have to be asked for, and this may only be done outside of all namespaces.
static void initCodeFiles()
{
    Q_INIT_RESOURCE(customs_codes);
}

namespace
{
/// The file has a tab for each level.
CustomsTree clothing()
{
    initCodeFiles();
    CustomsTree tree;
    tree.fileName = "ТН ВЭД Quenderol.txt";
    QStringList chapters;
    const QString text =
        QString::fromUtf8(readWholeFile(":/customs/clothing_codes.txt").value_or(QByteArray()));
    for (const QString &line : text.split(u'\n', Qt::SkipEmptyParts)) {
        const int level = int(line.lastIndexOf(u'\t')) + 1;
        tree.nodes << CustomsNode{level, line.mid(level)};
        if (level == 0)
            chapters << line;
    }
    tree.heading = " \r\nКОДЫ ТОВАРНОЙ НОМЕНКЛАТУРЫ ПОДЛЕЖАЩИЕ МАРКИРОВКЕ\r\n \r\n" +
                   chapters.join("\r\n") +
                   "\r\n \r\nДЛЯ СПРАВКИ!!!\r\nКлассификатор ТН ВЭД (Товарная Номенклатура "
                   "Внешне-Экономической Деятельности)";
    return tree;
}
} // namespace

QString CustomsNode::code() const
{
    const QString code = text.left(codeLength);
    return code.size() == codeLength && IsDigits(code) ? code : QString();
}

const CustomsTree &customsTree(const ProductGroup &group)
{
    static const QHash<QString, CustomsTree> trees = {{"tires_OpisanieFRM", tyres()},
                                                      {"lp_OpisanieFRM", clothing()}};
    static const CustomsTree none;
    const auto found = trees.constFind(group.codeTreeForm);
    return found == trees.constEnd() ? none : *found;
}

bool isMarkedCustomsCode(const ProductGroup &group, const QString &code)
{
    // The chapter's own node, the first one, is no code.
    const QList<CustomsNode> &nodes = customsTree(group).nodes;
    return std::any_of(nodes.begin() + std::min<qsizetype>(1, nodes.size()), nodes.end(),
                       [&](const CustomsNode &node) { return containsText(node.text, code); });
}
