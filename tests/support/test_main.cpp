#include "test_registry.h"

#include "scripted_dialogs.h"

#include <QApplication>

#include <memory>
#include <vector>

namespace
{
std::vector<std::function<QObject *()>> &makers()
{
    static std::vector<std::function<QObject *()>> list;
    return list;
}
} // namespace

bool TestRegistry::add(std::function<QObject *()> make)
{
    makers().push_back(std::move(make));
    return true;
}

// Called with a class name, only that class runs; further arguments go to Qt Test.
int main(int argc, char **argv)
{
    QApplication application(argc, argv);
    Q_INIT_RESOURCE(icons);
    const ScriptedDialogs noDialogs; // an unexpected box fails the test instead of waiting for ever

    QStringList arguments = application.arguments();
    QString only;
    if (arguments.size() > 1 && arguments.at(1).startsWith("Test"))
        only = arguments.takeAt(1);

    int failures = 0;
    for (const auto &make : makers()) {
        const std::unique_ptr<QObject> test(make());
        if (only.isEmpty() || only == QLatin1String(test->metaObject()->className()))
            failures += QTest::qExec(test.get(), arguments);
    }
    return failures == 0 ? 0 : 1;
}
