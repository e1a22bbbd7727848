#pragma once

#include <QList>
#include <QObject>
#include <QString>
#include <QStringList>

#include <optional>

/// A product group of the marking system. Whatever depends on the group reads its row here; nobody
/// compares group names.
struct ProductGroup {
    /// Shown, hidden, or left as the group before had it.
    using Shown = std::optional<bool>;

    QString name = {}; ///< as the selector shows it, "ШИНЫ И ПОКРЫШКИ"
    /// Names the group in all tables of the program and in the files of its cards: "tires", "lp3v".
    QString key = {};
    /// As the operator's requests, most file names and settings have it: "tires". Two groups of
    /// clothes share one.
    QString code = {};
    bool isInSelector = true;

    QStringList introductionKinds = {}; ///< "Ввод в оборот": `cbVvodVid`
    QStringList permitKinds = {};     ///< permit documents of the introduction and correction tabs
    bool permitAtIntroduction = true; ///< whether the introduction tab asks for one at all
    QStringList withdrawalReasons = {}; ///< "Вывод из оборота": `cbPrichina`
    QStringList remarkReasons = {};     ///< "Перемаркировка": `cbReasonRemark`
    bool eaeuShipment = true;           ///< "Отгрузка (ЕАЭС)": `ckbEaES`
    bool eaeuOnlyBelarus = false;       ///< the only country of that union where these goods go

    // Tabs
    Shown utilisationTab = {};
    Shown correctionTab = {};
    Shown setsTab = {};
    bool returnTab = true;
    bool remarkTab = true;

    // "Нанесение": what the tab asks for is what the station takes in the group's reports.
    bool utilisationExpiry = false;     ///< `pSrokGodn`
    bool utilisationFias = false;       ///< `pFias`: the place of activity
    bool utilisationNumbers = false;    ///< `pNambers`: of batch and series
    bool utilisationWholeCodes = false; ///< only codes with their whole check part

    // Parts of the correction tab
    Shown correctionExpiry = {}; ///< `pSrokGodnKor`
    Shown correctionVsd = {};    ///< `pVsdKor`
    Shown declaration = {};      ///< `pDeclaration`
};

/// All groups, in the selector's order; the one that it doesn't offer is the last.
const QList<ProductGroup> &productGroups();

/// The group that the program works with at the moment.
class CurrentGroup : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    const ProductGroup &group() const { return productGroups().at(m_index); }
    const QString &GruppKod() const { return group().code; }
    /// Takes the group with that name; the present one stays when there is none.
    void select(const QString &name);

signals:
    void changed();

private:
    int m_index = 4; // tyres
};
