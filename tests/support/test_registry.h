#pragma once

#include <QTest>

#include <functional>

/// All test classes of one room run in one program. A class joins by standing in its .cpp file as
///     REGISTER_TEST(TestIniFile)
namespace TestRegistry
{
bool add(std::function<QObject *()> make);
}

#define REGISTER_TEST(Class)                                                                       \
    [[maybe_unused]] static const bool registered##Class =                                         \
        TestRegistry::add([]() -> QObject * { return new Class; });
