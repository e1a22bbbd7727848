#pragma once

#include "document_tab.h"

#include <QSet>

#include <memory>

class PackageSending;
class SetTable;
struct SetsAggregation;

namespace Ui
{
class SetsTab;
}

/// "Наборы": puts goods together into sets.
///
/// The sets stand in a table of the tab's own. Their goods come from the code table, which in the
/// end holds the labels to print: each set, followed by its goods.
class SetsTab : public DocumentTab
{
    Q_OBJECT

public:
    explicit SetsTab(const DocumentParts &parts, QWidget *parent = nullptr);
    ~SetsTab() override;

    void showAvailability(const Availability &available) override;

    /// Takes the codes of sets from files and asks the catalogue what the sets hold.
    void openSetCodes(const QStringList &fileNames);

    /// Asks about sets that were formed but aren't sent or accepted; false when the user wants to
    /// stay.
    bool mayClose();

signals:
    void goodsCodesWanted(); ///< from files, into the code table
    void labelsWanted();
    /// The goods have to be introduced first; in which way, if only one fits.
    void introductionWanted(const QString &kind);

private:
    void sbOpenKINClick();
    void sbCreateNaborClick();
    void sbSaveGISClick();
    void sbSaveNaborXmlClick();
    void sbSaveNaborXlsxClick();
    void N18Click() { deleteSet(); }
    void deleteSet();
    void nClearNaborClick();

    bool mayLoseSets();
    bool readSetCodes(const QStringList &fileNames);
    bool sbCheckNaborClick();
    bool checkGoods();
    bool checkSets();
    SetsAggregation aggregation() const;
    bool sendSets();
    bool saveSets();
    void setsKept(const QStringList &codes);
    void setsRefused(const QStringList &codes);
    void followCodes();

    void showButtons();
    void fitColumns();
    void showMenu();
    void showCurrentRow();

    std::unique_ptr<Ui::SetsTab> ui;
    SetTable *m_sets;
    PackageSending *m_sending;
    Availability m_available;
    QSet<QString> m_unsent;   ///< sets that were formed and stand in no file
    bool m_areFormed = false; ///< the sets have their goods, and the code table their labels
};
