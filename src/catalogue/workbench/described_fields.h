#pragma once

#include "workbench_group.h"

#include <QObject>

#include <memory>

class QBoxLayout;
class QFormLayout;
class QLayout;
class QWidget;

/// The controls that a group describes for its cards, with their labels, lists and boxes. They show
/// a card and tell what the user changes; the card itself belongs to the editor.
class DescribedFields : public QObject
{
    Q_OBJECT

public:
    /// What stands in no box comes into `main`; the boxes come onto the other page, above its last
    /// item.
    DescribedFields(const QVector<EditorField> &fields, QWidget *main, QBoxLayout &boxes,
                    QObject *parent);
    ~DescribedFields() override;

    /// The keyboard comes to them after these two, not after all that the form has.
    void orderTabs(QWidget *before, QWidget *beforeBoxes);

    /// Gives a new card its first values.
    void preset(CatalogueCard &card);
    /// The same for fields that come into view, where the card has nothing to show there.
    void presetNewlyShown(const CatalogueCard &before, CatalogueCard &card);
    /// Refills the lists until nothing changes: one may depend on what another one offers. Only
    /// when the user changed the card does a value that was chosen of a list, and isn't offered any
    /// more, give way. What a card came with, or the user wrote himself, stays.
    void followLists(CatalogueCard &card, bool byUser);
    void show(const CatalogueCard &card);
    void clear();

    /// The values of those that cards like this one have; empty ones for the others.
    void copyShown(const CatalogueCard &from, CatalogueCard &to, bool withBoxes) const;
    /// Whether the card has a value in one of the boxes.
    bool fillsBoxes(const CatalogueCard &card) const;

    struct Place {
        QWidget *control = nullptr; ///< none: cards like this one don't have it
        QWidget *button = nullptr;
        bool isInBox = false;
        QString text = {}; ///< as it is shown, which may be no value of the card
    };
    Place placeOf(CardField field, const CatalogueCard &card) const;

signals:
    void changed(CardField field, const QString &value); ///< by the user
    void buttonPressed(const EditorField &field);

private:
    struct Control;

    void makeField(const EditorField &field, QFormLayout &form);
    void addButton(const EditorField &field, QLayout &row);
    QFormLayout &boxFor(const QString &title, QBoxLayout &boxes);
    bool refillLists(CatalogueCard &card, bool byUser);

    std::vector<Control> m_controls;
    QMap<QString, QFormLayout *> m_boxes; ///< by their titles
    bool m_showing = false;               ///< a card is shown: it isn't the user who changes them
};
