#include "upd_check.h"

#include "check_digits.h"
#include "marketplace_buyers.h"
#include "money.h"
#include "text.h"
#include "upd_lines.h"

#include <algorithm>
#include <functional>

namespace
{
const QString UsesOtherOperator = "УОТ использует другого оператора ЭДО";
const QString Unregistered = "Организация не зарегистрирована";

/// The first line that lacks a text; -1 when all have it.
int lineWithout(QString UpdLine::*text, const QVector<UpdLine> &lines)
{
    const auto found = std::find_if(lines.begin(), lines.end(), [text](const UpdLine &line) {
        return trimmedView(line.*text).isEmpty();
    });
    return found == lines.end() ? -1 : int(found - lines.begin());
}

QString faultText(RequiredField field, const QString &whose)
{
    switch (field) {
    case RequiredField::Inn:
        return "ИНН " + whose + " не заполнен или указан с ошибкой";
    case RequiredField::Kpp:
        return "КПП " + whose + " должен состоять из 9 цифр";
    case RequiredField::Name:
        return "Не указано название " + whose;
    case RequiredField::EdoId:
        return "Не заполнен идентификатор ЭДО " + whose + ". Создание УПД не возможно!";
    }
    return {};
}

std::optional<UpdFault> partyFault(const UpdDocument &document, QList<RequiredField> fields)
{
    for (const RequiredField field : fields) {
        if (!isRight(document.seller, field, PartyRole::Seller))
            return UpdFault{.place = UpdFault::Place::Seller,
                            .text = faultText(field, "продавца"),
                            .field = field};
        if (!isRight(document.buyer, field, PartyRole::Buyer))
            return UpdFault{.place = UpdFault::Place::Buyer,
                            .text = faultText(field, "покупателя"),
                            .field = field};
    }
    return {};
}

/// What rounding may add up to in kopecks: programs round each piece, the line or both.
qint64 roundingOf(const UpdLine &line)
{
    return 1 + (line.quantity.value_or(0) + 1999) / 2000;
}

bool isClose(qint64 amount, double expected, const UpdLine &line)
{
    return qAbs(double(amount) - expected) <= double(roundingOf(line));
}

bool hasNoPrice(const UpdLine &line)
{
    return line.price.value_or(0) == 0 || line.sum.value_or(0) == 0;
}

bool addsUp(const UpdLine &line)
{
    const qint64 cost = line.cost.value_or(0);
    const double priced = double(line.quantity.value_or(0)) * double(line.price.value_or(0)) / 1000;
    return isClose(cost, priced, line) && cost + line.vat.value_or(0) == line.sum.value_or(0);
}

bool fitsRate(const UpdLine &line)
{
    const std::optional<int> percent = vatPercent(line.vatRate);
    return !percent ||
           isClose(line.vat.value_or(0), double(line.cost.value_or(0)) * *percent / 100, line);
}

bool isItem(const UpdCode &code)
{
    return code.kind == UpdCode::Item;
}

/// Nobody here knows how much a package holds, but each holds something.
bool hasAsManyAsCodes(const UpdLine &line)
{
    const qint64 listed = line.codes.size() * 1000;
    return std::all_of(line.codes.begin(), line.codes.end(), isItem)
               ? line.codes.isEmpty() || line.quantity == listed
               : line.quantity.value_or(0) >= listed;
}

bool countsPackagesAsPieces(const UpdLine &line)
{
    return line.quantity == line.codes.size() * 1000 &&
           !std::all_of(line.codes.begin(), line.codes.end(), isItem);
}
} // namespace

bool isRight(const UpdParty &party, RequiredField field, PartyRole role)
{
    switch (field) {
    case RequiredField::Inn:
        return CheckINN(trimmedView(party.inn));
    case RequiredField::Kpp: {
        const QStringView kpp = trimmedView(party.kpp);
        return party.isPerson() || (kpp.size() == 9 && IsDigits(kpp));
    }
    case RequiredField::Name:
        return !trimmedView(party.name).isEmpty() ||
               (party.isPerson() && !trimmedView(party.person.surname).isEmpty());
    case RequiredField::EdoId: {
        const QStringView id = trimmedView(party.edoId);
        return !id.isEmpty() && id != UsesOtherOperator &&
               (role == PartyRole::Seller || id != Unregistered);
    }
    }
    return false;
}

std::optional<UpdFault> updFault(const UpdDocument &document, bool isSupplied)
{
    using Place = UpdFault::Place;
    if (document.lines.isEmpty())
        return UpdFault{Place::Lines, "В документе нет ни одной позиции, отгружать нечего"};
    if (trimmedView(document.number).isEmpty())
        return UpdFault{Place::Number, "Вы не указали номер первичного документа"};
    if (auto fault = partyFault(document, {RequiredField::EdoId}))
        return fault;
    if (!isSupplied) {
        if (auto fault =
                partyFault(document, {RequiredField::Inn, RequiredField::Kpp, RequiredField::Name}))
            return fault;
    }
    if (const int line = lineWithout(&UpdLine::name, document.lines); line >= 0)
        return UpdFault{Place::LineName,
                        "Не во всех строках документа указано наименование (первая  " +
                            QString::number(line + 1) + ")",
                        line};
    if (isSupplied || !isOzon(trimmedText(document.buyer.inn)))
        return {};
    if (const int line = lineWithout(&UpdLine::ozonId, document.lines); line >= 0)
        return UpdFault{Place::OzonId,
                        "ОШИБКА!\r\n"
                        "Вы отгружаете УПД на OZON и для каждого товара необходимо указать ID\r\n"
                        "Заполнить эти данные можно выгрузив xml из личного кабинета OZON",
                        line};
    return {};
}

QString lineList(const QList<int> &numbers)
{
    constexpr qsizetype mostNamed = 5;
    QStringList named;
    for (const int number : numbers.first(qMin(mostNamed, numbers.size())))
        named << QString::number(number);
    const qsizetype more = numbers.size() - named.size();
    return (numbers.size() == 1 ? u"строка "_qs : u"строки "_qs) + named.join(", ") +
           (more > 0 ? " и ещё " + QString::number(more) : QString());
}
QStringList updDoubts(const UpdDocument &document)
{
    const bool hasVat = totalsOf(document.lines).vat != 0;
    const bool hasCodes = std::any_of(document.lines.begin(), document.lines.end(),
                                      [](const UpdLine &line) { return !line.codes.isEmpty(); });
    const std::pair<QString, std::function<bool(const UpdLine &)>> doubts[] = {
        {"Нет цены", hasNoPrice},
        {"Цена, количество и суммы не сходятся",
         [](const UpdLine &line) { return !hasNoPrice(line) && !addsUp(line); }},
        {"НДС не соответствует ставке", [](const UpdLine &line) { return !fitsRate(line); }},
        {"Такой ставки НДС нет",
         [](const UpdLine &line) { return !vatRates().contains(line.vatRate); }},
        {"Без НДС, хотя в других строках он есть",
         [hasVat](const UpdLine &line) { return hasVat && line.vatRate == vatRates().first(); }},
        {"Количество не равно числу кодов",
         [](const UpdLine &line) { return !hasAsManyAsCodes(line); }},
        {"Нет кодов, хотя в других строках они есть",
         [hasCodes](const UpdLine &line) { return hasCodes && line.codes.isEmpty(); }},
        {"Упаковки посчитаны как один товар каждая", countsPackagesAsPieces}};

    QStringList found;
    const UpdParty &seller = document.seller;
    // Branches have the same INN.
    if (!seller.inn.isEmpty() && seller.inn == document.buyer.inn &&
        seller.kpp == document.buyer.kpp)
        found << "Покупатель и продавец — одна и та же компания";
    for (const auto &[text, applies] : doubts) {
        QList<int> numbers;
        for (int i = 0; i < int(document.lines.size()); ++i) {
            if (applies(document.lines.at(i)))
                numbers << i + 1;
        }
        if (!numbers.isEmpty())
            found << text + ": " + lineList(numbers);
    }
    return found;
}
