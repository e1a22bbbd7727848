#pragma once

class QBoxLayout;
class QScrollArea;

/// Columns of a scrolled page that stand below one another where the page is too narrow for them,
/// so that nobody has to scroll sideways.
void stackWhereNarrow(QScrollArea *page, QBoxLayout *columns);
