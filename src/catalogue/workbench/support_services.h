#pragma once

#include <QWidget>

class CardTablePane;
struct ProgramState;
struct WorkbenchGroup;
struct WorkbenchSettings;

/// What support staff do with a client's order; the buttons for it are hidden.
class SupportServices
{
public:
    SupportServices(QWidget &window, ProgramState &state, const WorkbenchGroup &group,
                    CardTablePane &pane, const WorkbenchSettings &settings);

    void sbCheckClick();
    void sbXlsClick();

private:
    QWidget &m_window;
    ProgramState &m_state;
    const WorkbenchGroup &m_group;
    CardTablePane &m_pane;
    const WorkbenchSettings &m_settings;
};
