#pragma once

#include <functional>

struct ProgramState;

/// The whole program, from the command line to the last window. `beforeWindow` may set up the state
/// that the main window is made with.
int runProgram(int argc, char **argv, const std::function<void(ProgramState &)> &beforeWindow = {});
