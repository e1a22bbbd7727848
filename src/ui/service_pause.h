#pragma once

class Busy;

/// The pause that the operator has asked for, two minutes at most. False when the user has had
/// enough of it.
bool waitForService(Busy &busy, int seconds, int done, int total);
