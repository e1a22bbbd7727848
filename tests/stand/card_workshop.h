#pragma once

#include "catalogue_service.h"

/// The part of the national catalogue where producers make their cards: GTINs, feeds, moderation,
/// documents to sign, publication.
class CardWorkshop
{
public:
    CardWorkshop(PracticeServer &server, const SignInService &signIn, CatalogueService &catalogue,
                 OperatorBooks &books);

    /// Requests may then go with this key instead of a token.
    void giveApiKey(const QString &key, const QString &inn);
    /// Moderators refuse cards whose name contains the text.
    void refuseNames(const QString &part, const QString &reason);
    /// No more GTINs: the participant may only make technical cards.
    void stopGtins();
    /// A card that is there already, as the catalogue's JSON has it.
    void enter(const QString &inn, const Json &card);
    /// By its id; null when there is none.
    Json card(const QString &goodId) const;

private:
    struct Feed {
        QString inn;
        Json errors;
    };
    using Answer = PracticeReply (CardWorkshop::*)(const QString &inn,
                                                   const PracticeRequest &request);
    void serve(const QByteArray &method, const QString &path, Answer answer, bool keyWillDo);

    PracticeReply generateGtins(const QString &inn, const PracticeRequest &request);
    PracticeReply takeFeed(const QString &inn, const PracticeRequest &request);
    PracticeReply feedStatus(const QString &inn, const PracticeRequest &request);
    PracticeReply moderate(const QString &inn, const PracticeRequest &request);
    PracticeReply list(const QString &inn, const PracticeRequest &request);
    PracticeReply describe(const QString &inn, const PracticeRequest &request);
    PracticeReply documents(const QString &inn, const PracticeRequest &request);
    PracticeReply publish(const QString &inn, const PracticeRequest &request);
    PracticeReply permits(const QString &inn, const PracticeRequest &request);

    QString refusal(const Json &card) const;
    QString nextGtin(const QString &beginning);
    Json *own(const QString &inn, const QString &member, const QString &value);

    PracticeServer &m_server;
    const SignInService &m_signIn;
    CatalogueService &m_catalogue;
    OperatorBooks &m_books;
    mutable QRecursiveMutex m_mutex;
    QHash<QString, QString> m_keys; // INN by key
    QString m_refusedPart;
    QString m_refusalReason;
    bool m_hasGtins = true;
    int m_lastGtin = 0;
    int m_lastId = 1000;
    QHash<QString, Feed> m_feeds;
    QList<std::pair<QString, Json>> m_cards; // with their owner's INN
};
