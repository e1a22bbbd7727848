#pragma once

#include "edo_lite.h"
#include "outgoing_upd.h"

#include <QObject>

class OperatorExchange;
class QWidget;

/// An outgoing invoice in EDO Lite: not there yet, a draft, or signed and so with the buyer.
class StoredInvoice : public QObject
{
    Q_OBJECT

public:
    StoredInvoice(QWidget *window, OperatorExchange &exchange, const OutgoingUpd &opened);

    /// Empty as long as it isn't there.
    const QString &id() const { return m_id; }
    bool exists() const { return !m_id.isEmpty(); }
    /// It may still go to the buyer.
    bool canBeSent() const { return m_canBeSent; }

    /// Stores the file of this document as a draft.
    UploadedUpd upload(const UpdFile &file, const UpdDocument &document);
    /// Signs what has just been uploaded, and so sends it. Tells the user.
    void send();
    /// The same with a draft that he has looked at again; asks him first.
    void sendDraft(bool isChangedHere);

signals:
    /// As the buyer has it.
    void sent(const UpdDocument &document);

private:
    QVector<UpdLine> linesForCards(const UpdDocument &document) const;
    void show(const UpdSending &sending, const UpdDocument &document);

    QWidget *m_window;
    OperatorExchange &m_exchange;
    QString m_id;
    bool m_canBeSent;
    UpdDocument m_held; ///< what EDO Lite should hold
    /// What was uploaded: a document that is read back has neither GTINs nor prices with VAT.
    QVector<UpdLine> m_sentLines;
};
