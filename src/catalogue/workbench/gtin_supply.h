#pragma once

#include <QObject>

class CardTablePane;
class CatalogueClient;
class RowEditing;
class CardEditor;
class SentCards;
class QWidget;
struct ProgramState;

/// Gets GTINs of the company for the card in the fields and for those of the table.
class GtinSupply : public QObject
{
    Q_OBJECT

public:
    GtinSupply(QWidget &window, ProgramState &state, CatalogueClient &client, CardEditor &editor,
               RowEditing &rows, CardTablePane &pane, const SentCards &sent);

private:
    /// For a new card, or for the one in the fields.
    enum class GtinFor { Another, This };
    void sbGenerateGTINClick(GtinFor card);
    void sbMyGtinClick();

    QWidget &m_window;
    ProgramState &m_state;
    CatalogueClient &m_client;
    CardEditor &m_editor;
    RowEditing &m_rows;
    CardTablePane &m_pane;
    const SentCards &m_sentCards;
};
