#pragma once

#include <QByteArray>

#include <random>

/// The bytes with a few of the faults that files have: cut off, changed, repeated or lost in parts,
/// numbers out of all bounds, brackets without end.
QByteArray damaged(QByteArray bytes, std::mt19937 &random);
