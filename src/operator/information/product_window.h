#pragma once

#include <QString>

class OperatorExchange;
class QWidget;
class TInfoKM;
struct DataMatrix;
struct ProductInformation;

// Where the user sees the national catalogue's card of some goods.

/// Puts the card below what the dialog already shows, or tells the user why there is none. False
/// when nothing was added.
bool addProduct(QWidget *window, TInfoKM &dialog, const ProductInformation &product);

/// "Полная информация о товаре в ГС1 РУС". The symbol is that of the code by which the user asks.
void showProductCard(QWidget *window, OperatorExchange &exchange, const QString &gtin,
                     const DataMatrix &symbol);

/// Only the picture of goods, whose card the user has before him.
void showProductPicture(QWidget *window, OperatorExchange &exchange, const QString &productName,
                        const QString &address);

/// "Проверить в ГС1 РУС": the same for a code of the table.
void showCardOfCode(QWidget *window, OperatorExchange &exchange, const QString &identifier,
                    const DataMatrix &symbol);
