#pragma once

#include "json.h"

#include <QList>

#include <optional>

/// What a card of the national catalogue tells of a set.
struct SetCard {
    struct Part {
        QString gtin;
        QString quantity; ///< in one set, as the card has it
    };
    bool isSet = false;
    QString name = {};
    QList<Part> parts = {}; ///< none when it is no set
};

SetCard readSetCard(const Json &card);

/// All cards in an answer of the catalogue; nothing when it is no such answer.
std::optional<QList<SetCard>> readSetCards(const Json &answer);
