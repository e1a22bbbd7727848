/*
 * Sets up a practice company with its catalogue window signed in and shown, and gives tests short
 * ways to reach the window's parts by object name. The window is built first, then comes the
 * sign-in, and it is shown once the client has nothing left to wait for.
 */
#pragma once

#include "card_editor.h"
#include "card_table_pane.h"
#include "catalogue_window.h"
#include "practice_company.h"
#include "scripted_dialogs.h"
#include "string_grid.h"

#include <QAbstractButton>

/// A company in front of its workbench.
struct WorkbenchWorld : PracticeCompany {
    explicit WorkbenchWorld(const QString &group = "tires")
        : WorkbenchWorld(*workbenchOf(group))
    {
    }
    explicit WorkbenchWorld(const WorkbenchGroup &group)
        : window(state, exchange, group)
    {
        signIn();
        window.client().waitForNothing();
        window.show();
    }
    template <typename Widget>
    Widget *part(const QString &name)
    {
        // Gives null when no such part exists; click and table use the result unchecked, so their
        // names must be right.
        return window.findChild<Widget *>(name);
    }
    void click(const QString &button) { part<QAbstractButton>(button)->click(); }
    CardEditor &editor() { return *window.findChild<CardEditor *>(); }
    CardTablePane &pane() { return *window.findChild<CardTablePane *>(); }
    StringGrid &table() { return *part<StringGrid>("sgNK"); }
    QString text(int row, const QString &title)
    {
        // Finds the column by its title; "?" tells an unknown title from an empty cell.
        for (int column = 0; column < table().model()->columnCount(); ++column) {
            if (table().model()->headerData(column, Qt::Horizontal) == title)
                return table().text(row, column);
        }
        return "?";
    }
    void choose(int row) { table().chooseRow(row); }
    CatalogueWindow window;
};
