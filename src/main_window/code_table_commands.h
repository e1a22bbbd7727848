#pragma once

#include <QObject>

class StringGrid;
struct ProgramState;

/// The commands that take codes out of the table or mend them in it.
class CodeTableCommands : public QObject
{
    Q_OBJECT

public:
    /// The grid shows the code table.
    CodeTableCommands(ProgramState &state, StringGrid &grid);

    void clear();
    void deleteSelected();    ///< the rows that are selected
    void deleteChosenRange(); ///< "Удалить диапазон записей"
    void removeRepeats();     ///< "Проверить КМ на повторы"
    void replaceRussianLetters(); ///< "Заменить русские символы в кодах на английские"

private:
    QWidget *window() const;

    ProgramState &m_state;
    StringGrid &m_grid;
};
