// The program with another product group than tyres, whose selector users don't see.

#include "program.h"
#include "program_state.h"

#include <algorithm>
#include <cstdio>

// Runs the program on the given folder with the named product group selected through a callback on
// its state. Arguments other than one known group name and a folder print the usage and the group
// names instead.
int main(int argc, char **argv)
{
    // Without arguments this reads argv[0]; the count check below then refuses.
    const QString name = QString::fromLocal8Bit(argv[std::min(1, argc - 1)]);
    const QList<ProductGroup> &groups = productGroups();
    if (argc != 3 || std::none_of(groups.begin(), groups.end(),
                                  [&](const ProductGroup &group) { return group.name == name; })) {
        std::puts("gondavel-group GROUP FOLDER\n\nFOLDER has the program's settings and files. "
                  "GROUP is one of:");
        for (const ProductGroup &group : groups)
            std::puts(group.name.toUtf8().constData());
        return 1;
    }
    char data[] = "--data";
    char *arguments[] = {argv[0], data, argv[2], nullptr};
    return runProgram(3, arguments, [&](ProgramState &state) { state.group.select(name); });
}
