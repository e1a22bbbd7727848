#include "document_effects.h"

namespace
{
struct Effect {
    QString type;
    QStringList from;
    QString to;
};

const Effect *effectOf(const QString &type)
{
    // Tyres need no report of utilisation before they are introduced.
    static const QStringList fresh = {"EMITTED", "APPLIED"};
    static const QList<Effect> effects = {
        {"LP_INTRODUCE_GOODS", fresh, "INTRODUCED"},
        {"LK_CONTRACT_COMMISSIONING", fresh, "INTRODUCED"},
        {"LK_INDI_COMMISSIONING", fresh, "INTRODUCED"},
        {"CROSSBORDER", fresh, "INTRODUCED"},
        {"LP_GOODS_IMPORT", fresh, "INTRODUCED"},
        {"LP_FTS_INTRODUCE", fresh, "INTRODUCED"},
        {"LP_INTRODUCE_OST", fresh, "INTRODUCED"},
        {"LK_RECEIPT", {"INTRODUCED"}, "RETIRED"},
        {"LP_RETURN", {"RETIRED"}, "INTRODUCED"},
        {"LK_APPLIED_KM_CANCELLATION", {"APPLIED"}, "WRITTEN_OFF"},
        {"LK_KM_CANCELLATION", {"EMITTED"}, "WRITTEN_OFF"},
        {"WRITE_OFF", {"INTRODUCED"}, "WRITTEN_OFF"},
    };
    for (const Effect &effect : effects) {
        if (effect.type == type)
            return &effect;
    }
    return nullptr;
}

/// Codes have many names in the documents, but all look alike.
void collectCodes(const Json &node, QStringList &codes)
{
    if (node.is_string()) {
        const QString text = textOf(node);
        if (text.size() >= 31 && text.startsWith("01") && text.mid(16, 2) == "21")
            codes << text;
    }
    if (!node.is_structured())
        return;
    for (const Json &inner : node)
        collectCodes(inner, codes);
}
} // namespace

QStringList applyDocument(OperatorBooks &books, const QString &type, const Json &document,
                          const QString &documentId, const QString &senderInn)
{
    const Effect *effect = effectOf(type);
    if (!effect)
        return {};
    QStringList codes;
    collectCodes(document, codes);
    QStringList faults;
    if (codes.isEmpty())
        faults << "В документе нет ни одного кода";
    for (const QString &code : std::as_const(codes)) {
        const std::optional<MarkedUnit> unit = books.unit(code);
        if (!unit)
            faults << "Код " + code + " не найден";
        else if (unit->ownerInn != senderInn)
            faults << "Код " + code + " принадлежит другому участнику";
        else if (!effect->from.contains(unit->status))
            faults << "Недопустимый статус кода " + code + ": " + unit->status;
    }
    if (!faults.isEmpty())
        return faults;
    for (const QString &code : std::as_const(codes)) {
        books.setStatus(code, effect->to, documentId, type);
        if (effect->to == "INTRODUCED")
            books.change(code,
                         [](MarkedUnit &unit) { unit.introduced = unit.history.last().time; });
    }
    return {};
}
