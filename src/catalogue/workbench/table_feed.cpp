#include "table_feed.h"

#include "busy.h"
#include "card_json.h"
#include "card_table_pane.h"
#include "card_workbooks.h"
#include "dialogs.h"
#include "gtin_generation.h"

#include <algorithm>

using namespace CardFields;

namespace
{
constexpr int ShownLines = 12;
constexpr int MostSets = 100; ///< in one feed

/// Without the zero that makes 14 digits of 13, as the catalogue knows the GTINs of goods.
QString shortGtin(const QString &text)
{
    const QString gtin = text.trimmed();
    return gtin.size() == 14 && gtin.startsWith(u'0') ? gtin.mid(1) : gtin;
}

bool isSet(const CatalogueCard &card)
{
    return card.kind() == CardKind::Set;
}
} // namespace

TableFeed::TableFeed(QWidget &window, CatalogueClient &client, const WorkbenchGroup &group,
                     CardTablePane &pane)
    : m_window(window)
    , m_client(client)
    , m_group(group)
    , m_pane(pane)
    , m_table(pane.table())
{
}

bool takesGtin(const CatalogueCard &card)
{
    const std::optional<CardKind> kind = card.kind();
    return kind && *kind != CardKind::Technical && card[Gtin].trimmed().isEmpty() &&
           card[GoodId].isEmpty();
}

bool TableFeed::putRight(QVector<CatalogueCard> &cards)
{
    for (CatalogueCard &card : cards) {
        for (QString &value : card.values) {
            value.replace(u'\\', u'/');
            value.replace(u'\n', u' ').replace(u'\r', u' ');
        }
        if (isSet(card))
            card.set(Gtin, shortGtin(card[Gtin]));
        for (SetComponent &piece : card.components)
            piece.gtin = shortGtin(piece.gtin);
    }
    const QStringList questions = m_group.prepare ? m_group.prepare(cards) : QStringList();
    for (const QString &question : questions) {
        if (!confirmed(&m_window, question))
            return false;
    }
    m_table.changeCards(cards);
    return true;
}

QVector<CatalogueCard> TableFeed::PrepareFeed()
{
    QVector<CatalogueCard> cards = m_table.cards();
    const bool isOrder = std::any_of(cards.begin(), cards.end(), [](const CatalogueCard &card) {
        return !card[Quantity].isEmpty() && card[Name].trimmed().isEmpty();
    });
    if (isOrder) {
        showMessage(&m_window, PaidOrderRefusal);
        return {};
    }
    if (cards.size() > m_group.mostCards) {
        showMessage(&m_window,
                    QString("Количество карточек в одном пакете не может превышать %1\r\n"
                            "Разделите таблицу на части и попробуйте снова")
                        .arg(m_group.mostCards));
        return {};
    }
    if (std::count_if(cards.begin(), cards.end(), isSet) > MostSets) {
        showMessage(&m_window, "Количество карточек наборов в одном пакете не может превышать 100"
                               "\r\nРазделите таблицу на части и попробуйте снова");
        return {};
    }
    if (!putRight(cards))
        return {};

    if (const QString list = m_pane.faults(); !list.isEmpty()) {
        const qsizetype sound = soundCards().size();
        const QString told = "В таблице есть карточки с ошибками:\r\n" + list;
        if (sound == 0) {
            showError(&m_window, told);
            return {};
        }
        if (!confirmed(&m_window, told + QString("\r\n\r\nПродолжить без них? Остальных карточек: "
                                                 "%1")
                                             .arg(sound)))
            return {};
    }
    // GTINs are not given for cards that can't be sent.
    const QString fault = cardFeed(soundCards(), m_group, FeedSource::Table, false).fault;
    if (!fault.isEmpty()) {
        showError(&m_window, fault);
        return {};
    }
    return getGtins() ? soundCards() : QVector<CatalogueCard>();
}

QVector<CatalogueCard> TableFeed::soundCards() const
{
    QVector<CatalogueCard> cards;
    for (int row = 0; row < m_table.count(); ++row) {
        if (m_table.fault(row).isEmpty())
            cards << m_table.cards().at(row);
    }
    return cards;
}

bool TableFeed::getGtins()
{
    QVector<CatalogueCard> cards = m_table.cards();
    QVector<CatalogueCard *> lacking;
    for (int row = 0; row < m_table.count(); ++row) {
        if (takesGtin(cards.at(row)) && m_table.fault(row).isEmpty())
            lacking << &cards[row];
    }
    const int missing = int(lacking.size());
    if (missing == 0)
        return true;
    if (!confirmed(&m_window, QString("Не для всех товаров в таблице заполнен ГТИН\r\n"
                                      "Сгенерировать новые для отсутствующих %1?")
                                  .arg(missing)))
        return false;
    GivenGtins given;
    {
        Busy busy(&m_window);
        busy.allowStop("ПРЕРВАТЬ");
        given = generateGtins(m_client, missing, [&](int done) {
            busy.progress("Генерация GTIN", done, missing);
            return !busy.stopRequested();
        });
        for (const QString &gtin : std::as_const(given.gtins)) {
            if (!lacking.isEmpty())
                lacking.takeFirst()->set(Gtin, gtin);
        }
        m_table.changeCards(cards);
    }
    if (lacking.isEmpty())
        return true;
    if (given.technicalOnly)
        given.message += isSet(*lacking.first())
                             ? QString("\r\nВы можете создавать только технические карточки, но "
                                       "для наборов они не допустимы")
                             : QString("\r\nВы можете создавать технические карточки для "
                                       "перемаркировки");
    QString names;
    for (const CatalogueCard *card : lacking.first(std::min<qsizetype>(ShownLines, lacking.size())))
        names += "\r\n" + (*card)[Name];
    showMessage(&m_window, given.message + "\r\nКарточки без ГТИН не отправлены:" + names);
    return false;
}
