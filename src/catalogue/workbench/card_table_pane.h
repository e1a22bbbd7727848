#pragma once

#include "card_table.h"
#include "sorted_view.h"
#include "string_grid.h"

#include <QWidget>

#include <memory>

/// Sorted as the user likes, but for sets, whose pieces stand below them.
class CardTableView : public SortedView
{
public:
    explicit CardTableView(CardTable &table)
        : SortedView(table)
        , m_table(table)
    {
    }
    void sort(int column, Qt::SortOrder order = Qt::AscendingOrder) override
    {
        SortedView::sort(m_table.hasPieces() ? -1 : column, order);
    }

private:
    const CardTable &m_table;
};

class QAction;
struct ProgramState;

namespace Ui
{
class CardTablePane;
}

/// The cards of the workbench with all that concerns only them: workbooks, search, filter and
/// colours. What needs the editor or the catalogue is asked for by signals.
class CardTablePane : public QWidget
{
    Q_OBJECT

public:
    CardTablePane(ProgramState &state, const WorkbenchGroup &group, QWidget *parent = nullptr);
    ~CardTablePane() override;

    CardTable &table() { return m_table; }
    int currentCard() const; ///< its place in the table; -1 for none
    void setCurrentCard(int card);
    QVector<ListedCard> shownCards() const; ///< those of the catalogue that the filter leaves

    void showListed(const QVector<ListedCard> &cards);
    void showComposed(const QVector<CatalogueCard> &cards);
    /// Other values for the same composed cards.
    void changeCards(const QVector<CatalogueCard> &cards);
    /// Shows what fits the cards that the table has now.
    void refresh();
    void fitColumns();

    void filterBy(const QString &status);
    void showProtocol(const QString &text); ///< "" hides it
    void setSearchText(const QString &text);

    /// What the moderator wants changed, by GTIN.
    void setRefusals(const QHash<QString, QString> &reasons);
    /// What became of listed cards that were to be signed: without a reason they are published.
    void showSigned(const QVector<ListedCard> &cards);
    void setStatuses(const QHash<QString, QString> &byGtin);
    /// Which composed cards can't be sent and why, a line each; "" when all can.
    QString faults() const;

    /// Whether the composed cards may go: those that stand nowhere else can be saved first. Whoever
    /// replaces, empties or closes the table asks here.
    bool mayLoseCards();
    /// The beginning of a workbook of sets, which users fill in and open here.
    void saveSetTemplate(const CatalogueCard &set);

    /// A set is being made that listed cards can be added to.
    void setTakesPieces(bool takes) { m_takesPieces = takes; }

signals:
    void changed();    ///< other cards are shown
    void cardChosen(); ///< the user came to a row
    void cardWanted(); ///< to be read from the catalogue
    void moderationWanted();
    void signatureWanted();
    void workbookUsed(); ///< the composed cards stand in one
    void attributesWanted();
    void pieceWanted(); ///< the card is to be added to the set
    void checkWanted();
    void matchWanted();

private:
    std::optional<StringGrid::RowColours> coloursOf(int card) const;
    void placeColumns();
    bool saveCards();
    void showMenu(const QPoint &position);
    void sbOpenXLSXClick();
    void sbSaveXlsxClick();
    void sbDelOneClick();
    void cbClearNKClick();
    void sbSearchClick();
    void cbStatOtborSelect();

    std::unique_ptr<Ui::CardTablePane> ui;
    ProgramState &m_state;
    const WorkbenchGroup &m_group;
    CardTable m_table;
    CardTableView m_view;
    int m_nextFound = 0; ///< the row where the next search begins
    QAction *N1;         ///< "Просмотр"
    QAction *N2;         ///< "На модерацию"
    QAction *N3;         ///< "Удалить"
    QAction *N4;         ///< "Подписать"
    QAction *nAddNabor;  ///< "Добавить в набор"
    bool m_takesPieces = false;
};
