#pragma once

#include "json.h"

/// What is wrong with the body of a new order; empty when nothing.
QString orderFault(const Json &order);
