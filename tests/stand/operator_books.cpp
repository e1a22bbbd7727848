/*
 * Keeps product cards, marking codes and balances in three hashes behind one mutex, for callers on
 * different threads. The methods lock for themselves and give out copies, so a stored code changes
 * through enter(), setStatus() or change(). Codes are looked up by unit(), which knows several
 * spellings of one code; change() uses it to find the hash key before it writes. The mutex has to
 * be recursive, because emitCode(), change() and pay() call other locking methods while they hold
 * it.
 */
#include "operator_books.h"

#include <QMutexLocker>

#include <algorithm>

namespace
{
constexpr qsizetype identifierLength = 31;
constexpr qint64 firstBalance = 1'000'000;

QString randomText(QRandomGenerator &random, const QString &characters, int length)
{
    QString text;
    for (int i = 0; i < length; ++i)
        text += characters.at(random.bounded(int(characters.size())));
    return text;
}

/// The "00" of an SSCC says in its symbol what it is, and is no part of it: the package is the same
/// with it and without.
QString otherSpelling(const QString &code)
{
    constexpr qsizetype ssccLength = 18;
    if (code.size() == ssccLength)
        return "00" + code;
    // An 18-character code gains the "00", a 20-character one that begins with it loses it. Other
    // codes come back unchanged, so a second lookup with them finds nothing new.
    return code.size() == ssccLength + 2 && code.startsWith("00") ? code.sliced(2) : code;
}
} // namespace

void OperatorBooks::addCard(const ProductCard &card)
{
    const QMutexLocker lock(&m_mutex);
    m_cards.insert(card.gtin, card);
}

std::optional<ProductCard> OperatorBooks::card(const QString &gtin) const
{
    const QMutexLocker lock(&m_mutex);
    // The made-up card isn't stored, so asking for one doesn't end the state in which all goods
    // are known.
    if (m_cards.isEmpty())
        return ProductCard{.gtin = gtin, .name = "Товар " + gtin};
    const auto found = m_cards.constFind(gtin);
    return found == m_cards.constEnd() ? std::nullopt : std::optional(*found);
}

QList<ProductCard> OperatorBooks::cards(const QString &inn, const QString &productGroup) const
{
    const QMutexLocker lock(&m_mutex);
    QList<ProductCard> cards;
    for (const ProductCard &card : m_cards) {
        if (card.belongsTo(inn) && card.productGroup == productGroup)
            cards << card;
    }
    // QHash promises no order, so the list is sorted to come out the same each time.
    std::sort(cards.begin(), cards.end(),
              [](const ProductCard &a, const ProductCard &b) { return a.gtin < b.gtin; });
    return cards;
}

MarkedUnit OperatorBooks::emitCode(const QString &gtin, const QString &ownerInn,
                                   const QString &productGroup)
{
    const QMutexLocker lock(&m_mutex);
    const QString letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";
    // Serial numbers hold all of these, and each has broken a program before.
    const QString signs = R"(!"%&'()*+,-./:;<=>?_)";
    MarkedUnit unit;
    do {
        // With a GTIN of 14 digits this makes 2 + 14 + 2 + 13 = 31 characters, the
        // identifierLength at which unit() cuts a whole code. An identifier that is already in the
        // books is drawn again, as enter() would overwrite its unit.
        unit.cis = "01" + gtin + "21" + randomText(m_random, letters + signs, 13);
    } while (m_units.contains(unit.cis));
    const QString key = randomText(m_random, letters, 4);
    const QString proof = randomText(m_random, letters + "+/", 43) + '=';
    // The literals are split because a hex escape takes in all hex digits that follow: "\x1D91"
    // would be a single character, not GS and "91".
    unit.checkPart = "\x1D"
                     "91" +
                     key +
                     "\x1D"
                     "92" +
                     proof;
    unit.gtin = gtin;
    unit.productGroup = productGroup;
    unit.ownerInn = ownerInn;
    unit.producerInn = ownerInn;
    enter(unit);
    return unit;
}

void OperatorBooks::enter(const MarkedUnit &unit)
{
    const QMutexLocker lock(&m_mutex);
    // insert() replaces a unit of the same identifier, history included. The first event goes into
    // the stored copy, so the unit that emitCode() returns has an empty history.
    MarkedUnit &entered = *m_units.insert(unit.cis, unit);
    if (entered.history.isEmpty())
        entered.history.append({entered.emitted, entered.status, {}, {}});
}

std::optional<MarkedUnit> OperatorBooks::unit(const QString &code) const
{
    const QMutexLocker lock(&m_mutex);
    auto found = m_units.constFind(code);
    if (found == m_units.constEnd())
        found = m_units.constFind(otherSpelling(code));
    if (found != m_units.constEnd())
        return *found;
    // Neither spelling is a key, so this may be a whole code. Its first 31 characters find the
    // unit, and the rest must equal the stored check part; otherwise the code counts as unknown.
    found = m_units.constFind(code.left(identifierLength));
    if (found == m_units.constEnd() || code != found->wholeCode())
        return std::nullopt;
    return *found;
}

QList<MarkedUnit> OperatorBooks::unitsOf(const QString &inn) const
{
    const QMutexLocker lock(&m_mutex);
    QList<MarkedUnit> units;
    for (const MarkedUnit &unit : m_units) {
        if (unit.ownerInn == inn)
            units << unit;
    }
    std::sort(units.begin(), units.end(), [](const MarkedUnit &a, const MarkedUnit &b) {
        // The identifier decides between codes with the same time of emission.
        return std::pair(a.emitted, a.cis) < std::pair(b.emitted, b.cis);
    });
    return units;
}

bool OperatorBooks::setStatus(const QString &code, const QString &status, const QString &documentId,
                              const QString &documentType)
{
    // Status and history change in one call of change(), under one lock, so no reader sees the one
    // without the other.
    return change(code, [&](MarkedUnit &unit) {
        unit.status = status;
        unit.history.append({QDateTime::currentDateTimeUtc(), status, documentId, documentType});
    });
}

bool OperatorBooks::change(const QString &code, const std::function<void(MarkedUnit &)> &how)
{
    const QMutexLocker lock(&m_mutex);
    // The copy's cis is the hash key, whichever spelling was asked for. The check comes first
    // because operator[] below would enter an empty unit for an unknown key.
    const std::optional<MarkedUnit> known = unit(code);
    if (!known)
        return false;
    // This runs under the lock and on the stored unit itself. It must leave cis alone, since the
    // hash key would not follow.
    how(m_units[known->cis]);
    return true;
}

void OperatorBooks::setBalance(const QString &inn, qint64 kopecks)
{
    const QMutexLocker lock(&m_mutex);
    m_balances.insert(inn, kopecks);
}

qint64 OperatorBooks::balance(const QString &inn) const
{
    const QMutexLocker lock(&m_mutex);
    return m_balances.value(inn, firstBalance);
}

bool OperatorBooks::pay(const QString &inn, qint64 kopecks)
{
    const QMutexLocker lock(&m_mutex);
    // Reading and writing share one lock, so two payments can't spend the same money. From 1 000
    // 000 kopecks a payment of 1 000 000 leaves 0 and succeeds; with one kopeck more nothing is
    // written.
    const qint64 rest = balance(inn) - kopecks;
    if (rest < 0)
        return false;
    m_balances.insert(inn, rest);
    return true;
}
