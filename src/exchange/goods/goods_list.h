#pragma once

#include "grid_model.h"
#include "json.h"

struct ProductGroup;

// The participant's product cards as rows of the journal and of the saved list. The columns are
// the product group's; the first three are the same for all: number, GTIN, name.

QStringList goodsTitles(const ProductGroup &group);

enum class Cards { Published, All };

/// The rows for an answer about products: only cards of the group, and none that are archived.
std::vector<GridModel::Row> goodsRows(const Json &answer, const ProductGroup &group, Cards cards);
