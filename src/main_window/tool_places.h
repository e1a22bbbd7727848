#pragma once

class QToolBar;

/// Gives each tool of the bar a place of its own. One that is hidden leaves a gap, so that no other
/// slides under the mouse.
void keepPlaces(QToolBar &bar);
