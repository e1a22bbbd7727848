#pragma once

#include "edo_list.h"
#include "outgoing_upd.h"

#include <QObject>

class OperatorExchange;
class QWidget;

/// Electronic documents as the journals of other rooms open them: what has come in in its viewer,
/// what goes out in the invoice editor.
class EdoDocuments : public QObject
{
    Q_OBJECT

public:
    explicit EdoDocuments(OperatorExchange &exchange, QObject *parent = nullptr);

    void run(QWidget *asking, EdoCommand command, const ListedEdoDocument &document);
    /// "Открыть xml из файла": an invoice that came by another operator of electronic documents.
    void openFile(QWidget *asking);
    /// An invoice that is at hand as text.
    void view(QWidget *asking, const QString &xml);

signals:
    void documentChanged(); ///< its status in the journal may be another one now
    void codesMoved();      ///< into the code table, where the user wants to see them
    void editorWanted(const OutgoingUpd &document);

private:
    void view(QWidget *asking, const QByteArray &xml, const ListedEdoDocument &document);
    void accept(QWidget *asking, ListedEdoDocument document);
    void edit(QWidget *asking, const ListedEdoDocument &document);
    void viewCodes(QWidget *asking, const ListedEdoDocument &document);
    QByteArray contentOf(QWidget *asking, const ListedEdoDocument &document);

    OperatorExchange &m_exchange;
};
