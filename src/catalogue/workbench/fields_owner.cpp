#include "fields_owner.h"

using namespace CardFields;

namespace
{
constexpr qsizetype LongestCaption = 40;

/// For a button, where "&" would underline a letter.
QString caption(QString name)
{
    if (name.size() > LongestCaption)
        name = name.first(LongestCaption - 1) + u'…';
    return name.replace(u'&', "&&");
}
} // namespace

bool FieldsOwner::isChangedBy(CatalogueCard fields) const
{
    for (const CardField field : {Gtin, GoodId})
        fields.set(field, card[field]);
    return fields != card;
}

QString FieldsOwner::title(CardKind fields) const
{
    const QHash<CardKind, QString> titles = {{CardKind::Unit, "Карточка товара: "},
                                             {CardKind::Kit, "Карточка комплекта: "},
                                             {CardKind::Set, "Карточка набора: "},
                                             {CardKind::Technical, "Техническая карточка: "}};
    if (kind == NewCard)
        return titles.value(fields) + "новая";
    QStringList known{card[Gtin], card[Name]};
    known.removeAll(QString());
    return titles.value(fields) + (known.isEmpty() ? QString("без названия") : known.join(", "));
}

OwnerAnswer askWhose(QWidget *asking, const OwnerQuestion &question)
{
    const QString again =
        "Эта техническая карточка уже отправлялась и появится в каталоге ещё раз.";
    if (!question.isCorrected) {
        const QString text = question.repeats
                                 ? again + "\r\n\r\nОтправить её снова?"
                                 : "Техническая карточка \"" + question.name +
                                       "\" уже отправлена и останется такой, а эта появится в "
                                       "каталоге как ещё одна.\r\n\r\nОтправить её?";
        if (!confirmed(asking, text))
            return OwnerAnswer::Cancel;
        return question.name.isEmpty() ? OwnerAnswer::Same : OwnerAnswer::Another;
    }
    const QString gtin = question.gtin.isEmpty() ? QString() : "ГТИН " + question.gtin + "\r\n";
    QStringList text = {"Исправить эту карточку или создать новую?", gtin + question.name};
    if (question.repeats)
        text << again;
    if (question.isPartlyCorrected)
        text << "Товарный знак и категория исправленной карточки останутся прежними";
    const QMessageBox::StandardButton answer = Dialogs::instance().message(
        asking, {.icon = QMessageBox::Question,
                 .text = text.join("\r\n\r\n"),
                 .buttons = QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel,
                 .captions = {{QMessageBox::Yes, "Исправить «" + caption(question.name) + "»"},
                              {QMessageBox::No, "Новая карточка"}}});
    return answer == QMessageBox::Yes  ? OwnerAnswer::Same
           : answer == QMessageBox::No ? OwnerAnswer::Another
                                       : OwnerAnswer::Cancel;
}
