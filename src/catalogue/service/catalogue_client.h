#pragma once

#include "http_client.h"

#include <QDate>

#include <chrono>

class OperatorExchange;

/// All that the workbench asks of the national catalogue. Some requests go with the producer's own
/// API key, when he has one, in place of the operator token.
class CatalogueClient
{
public:
    explicit CatalogueClient(OperatorExchange &exchange)
        : m_exchange(exchange)
    {
    }

    OperatorExchange &exchange() { return m_exchange; }

    /// The producer's key; blanks count as none.
    void setApiKey(const QString &key) { m_apiKey = key.trimmed(); }
    /// Some groups send feeds with both, and sign with the token only.
    void setKeyBesideToken(bool beside) { m_keyBesideToken = beside; }

    HttpReply generateGtins(int quantity);
    HttpReply freeGtins(); ///< given earlier and not used yet

    /// A whole table may go with the key, a single card goes with the token.
    enum class Cards { One, Many };
    HttpReply sendFeed(const QByteArray &body, Cards cards);
    HttpReply moderate(const QString &goodId);
    HttpReply feedStatus(const QString &feedId);

    /// A page of the participant's cards, changed in the period.
    struct CardListQuery {
        QDate from;
        QDate to;
        QString status; ///< "draft"; "" for any
    };
    HttpReply cardList(const CardListQuery &query, int offset);
    HttpReply attributes(const QStringList &gtins);
    HttpReply ownCard(const QString &gtin);
    HttpReply anyCard(const QString &gtin);

    HttpReply documentsToSign(const QStringList &gtins, Cards cards);
    HttpReply sendSignatures(const QByteArray &body);
    /// What the state's register has of a declaration of conformity.
    HttpReply declarationInfo(const QString &number, const QDate &date);
    HttpReply certificateInfo(const QString &number, const QDate &date);

    /// The catalogue wants to be left alone for a while between some requests. Tests don't wait.
    void pause(std::chrono::milliseconds duration) const;
    void waitForNothing() { m_pauses = false; }

private:
    enum class Authorization { KeyOrToken, TokenAndKey, Token };
    HttpReply ask(const QString &path, Authorization authorization, HttpRequest request);
    HttpReply ask(const QString &path, Authorization authorization);
    HttpReply askForCards(const QString &path);

    OperatorExchange &m_exchange;
    QString m_apiKey;
    bool m_keyBesideToken = false;
    bool m_pauses = true;
};

/// What a code means where whole tables are exchanged; single cards have the operator's words.
QString catalogueStatusText(int code);

/// "Ошибка (404)", the words, and what the code means; other words when nothing came back.
QString catalogueFailure(const HttpReply &reply, const QString &words, const QString &unanswered);
