#include "code_book.h"

#include "catalogue_lists.h"
#include "check_digits.h"

#include <algorithm>

using namespace CardFields;

namespace
{
constexpr qsizetype CodeLength = 10;
const QString AllOthers = "*";
const QString UsualMark = "> ";

qsizetype levelOf(const QString &line)
{
    return line.lastIndexOf(u'\t') + 1;
}

bool isCode(const QString &entry)
{
    const QString code = entry.section(u':', 0, 0);
    return code.size() == CodeLength && IsDigits(code);
}
} // namespace

CodeBook::CodeBook(const QString &folder)
{
    QStringList ofHeading; // categories of codes that have none of their own
    for (const QString &line : catalogueList(folder + "/codes")) {
        const qsizetype level = levelOf(line);
        const QString entry = line.mid(level);
        if (level == 0) {
            m_headings << entry;
            ofHeading.clear();
        } else if (level == 1 && isCode(entry)) {
            m_codes << Code{entry, ofHeading};
        } else if (level == 1) {
            ofHeading << entry;
        } else {
            Code &code = m_codes.last();
            if (code.categories == ofHeading)
                code.categories.clear();
            code.categories << entry;
        }
    }
}

QStringList CodeBook::codes(const QString &beginning) const
{
    QStringList entries;
    for (const Code &code : m_codes) {
        if (code.entry.startsWith(beginning))
            entries << code.entry;
    }
    return entries;
}

QStringList CodeBook::categories(const QString &code) const
{
    if (code.size() < CodeLength)
        return {};
    for (const Code &known : m_codes) {
        if (known.entry.startsWith(code))
            return known.categories;
    }
    return {};
}

DependentList::DependentList(const QString &name)
{
    QStringList keys;
    Entries entries;
    const auto store = [&] {
        for (const QString &key : std::as_const(keys)) {
            m_lists.insert(key, entries);
            if (IsDigits(key))
                m_longestBeginning = std::max(m_longestBeginning, key.size());
        }
        keys.clear();
        entries = {};
    };
    for (const QString &line : catalogueList(name)) {
        if (levelOf(line) == 0) {
            if (!entries.all.isEmpty())
                store();
            if (isCode(line)) {
                keys << line.left(CodeLength); // its name is for the reader of the list
                continue;
            }
            const qsizetype colon = line.indexOf(": ");
            const bool hasId = colon > 0 && IsDigits(line.left(colon));
            keys << (hasId ? line.mid(colon + 2) : line);
            if (hasId)
                m_ids.insert(keys.last(), line.left(colon));
            continue;
        }
        const QString text = line.mid(1);
        const bool isUsual = text.startsWith(UsualMark);
        entries.all << (isUsual ? text.mid(UsualMark.size()) : text);
        if (isUsual || entries.usual.isEmpty())
            entries.usual = entries.all.last();
    }
    store();
}

const DependentList::Entries &DependentList::entriesOf(const CatalogueCard &card) const
{
    const auto ofCategory = m_lists.constFind(card[Category].trimmed());
    if (ofCategory != m_lists.constEnd())
        return *ofCategory;
    const QString code = card[card[TariffCode].isEmpty() ? Heading : TariffCode];
    for (qsizetype length = std::min(code.size(), m_longestBeginning); length > 0; --length) {
        const auto ofCode = m_lists.constFind(code.left(length));
        if (ofCode != m_lists.constEnd())
            return *ofCode;
    }
    static const Entries none;
    const auto others = m_lists.constFind(AllOthers);
    return others == m_lists.constEnd() ? none : *others;
}

QStringList DependentList::operator()(const CatalogueCard &card) const
{
    return entriesOf(card).all;
}

QString DependentList::usual(const CatalogueCard &card) const
{
    return entriesOf(card).usual;
}
