/*
 * Fetches a goods card or a photograph through the exchange and shows it in a modal dialog. A
 * code's identifier is first reduced to an EAN, the card is fetched for that, and report, page and
 * photograph are added to the dialog as far as they came. The dialog opens only when a report or a
 * photograph was obtained.
 */
#include "product_window.h"

#include "busy.h"
#include "dialogs.h"
#include "ean_of_code.h"
#include "info_km.h"
#include "product_card.h"
#include "text.h"

bool addProduct(QWidget *window, TInfoKM &dialog, const ProductInformation &product)
{
    const ProductReport &report = product.report;
    // A failure alone does not end the matter: the warning is shown, and a report that came all
    // the same is still added.
    if (!product.failure.isEmpty())
        showWarning(window, product.failure);
    if (report.text.isEmpty())
        return false;
    dialog.addReport(report.text);
    if (!report.page.isEmpty())
        dialog.showPage(report.name, report.page);
    if (!product.picture.isNull())
        dialog.showPhoto(product.picture);
    return true;
}

void showProductCard(QWidget *window, OperatorExchange &exchange, const QString &gtin,
                     const DataMatrix &symbol)
{
    ProductInformation product;
    {
        // The block ends Busy before a warning or the dialog waits for the user.
        const Busy busy(window);
        product = InfoOneTovarGS1(exchange, gtin);
    }
    TInfoKM dialog(window);
    dialog.setWindowTitle("Полная информация о товаре в ГС1 РУС");
    dialog.showPictures(symbol, eanOf(gtin));
    if (addProduct(window, dialog, product))
        dialog.exec();
}

void showProductPicture(QWidget *window, OperatorExchange &exchange, const QString &productName,
                        const QString &address)
{
    QImage picture;
    {
        const Busy busy(window);
        picture = ProductPicture(exchange, address);
    }
    if (picture.isNull()) {
        showWarning(window, "Не удалось получить фотографию товара");
        return;
    }
    TInfoKM dialog(window);
    dialog.setWindowTitle(productName);
    dialog.showOnlyPhoto(picture);
    dialog.exec();
}

void showCardOfCode(QWidget *window, OperatorExchange &exchange, const QString &identifier,
                    const DataMatrix &symbol)
{
    const QString ean = eanOf(identifier);
    if (ean.isEmpty()) {
        showMessage(window, "В ГС1 РУС отсутствует информация об SSCC-упаковках\r\n"
                            "Проверка возможна только по GTIN или штрих-коду!");
        return;
    }
    showProductCard(window, exchange, ean, symbol);
}
