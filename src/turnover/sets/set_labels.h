#pragma once

#include "marking_code.h"

#include <QList>

class OperatorExchange;
class QWidget;
struct ProgramState;

// The code table holds what sets are made of, and in the end their labels. Codes that it is about
// to lose go into files first.

/// Saves the codes that no set has taken, and tells where. False when they could not be saved.
bool keepUnused(QWidget *asking, const ProgramState &state, const QList<MarkingCode> &codes);

/// Puts the labels into the code table: each set, followed by its goods.
void showSetLabels(QWidget *asking, OperatorExchange &exchange, const QList<MarkingCode> &codes);

/// Labels can tell which set they belong to. False when the operator doesn't say what is a set.
bool numberSets(QWidget *asking, OperatorExchange &exchange);
