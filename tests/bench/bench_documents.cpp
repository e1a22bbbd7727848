#include "bench_documents.h"

#include "correction_document.h"
#include "eaeu_shipment.h"
#include "introduction_document.h"
#include "json.h"
#include "measure.h"
#include "package_documents.h"
#include "remark_document.h"
#include "return_document.h"
#include "withdrawal_document.h"
#include "write_off_document.h"

namespace
{
constexpr int codesInDocument = 30000;

const QDate day(2025, 3, 4);
const PrimaryDocument paper = {.kind = "Прочее", .number = "7", .date = day, .name = "Опись"};
const PermitDocument permit = {"Декларация о соответствии", "ЕАЭС N RU Д-CN.РА01.В.12345/25", day};

QStringList makeCodes()
{
    QStringList codes;
    for (int i = 0; i < codesInDocument; ++i)
        codes << "010460123456789021" + QString::number(i).rightJustified(13, 'a');
    return codes;
}

template <typename Product, typename Make>
QList<Product> productsOf(const QStringList &codes, const Make &make)
{
    QList<Product> products;
    for (const QString &code : codes)
        products << make(code);
    return products;
}

template <typename Document>
bool building(const QString &name, const Document &document)
{
    const Json ready = *parseJson(turnoverDocument(document).bytes);
    return compare(
        name + " / writing its JSON", 4,
        [&] { return milliseconds([&] { turnoverDocument(document); }); },
        [&] { return milliseconds([&] { toBytes(ready); }); });
}
} // namespace

int benchDocuments()
{
    const QString inn = "7700000016";
    const QStringList codes = makeCodes();
    int broken = 0;
    for (const TurnoverDocument::Type type :
         {TurnoverDocument::LP_INTRODUCE_GOODS, TurnoverDocument::LK_CONTRACT_COMMISSIONING,
          TurnoverDocument::LK_INDI_COMMISSIONING, TurnoverDocument::CROSSBORDER,
          TurnoverDocument::LP_GOODS_IMPORT, TurnoverDocument::LP_FTS_INTRODUCE,
          TurnoverDocument::LP_INTRODUCE_OST}) {
        broken += !building(
            typeCode(type),
            Introduction{.documentType = type,
                         .participantInn = inn,
                         .date = day.startOfDay(),
                         .goods = productsOf<IntroducedGoods>(codes, [](const QString &code) {
                             return IntroducedGoods{code, "4011100009", permit};
                         })});
    }
    broken += !building(
        "LK_REMARK", Remark{.participantInn = inn,
                            .date = day,
                            .causeCode = "KM_SPOILED",
                            .permit = permit,
                            .products = productsOf<Remark::Product>(codes, [](const QString &code) {
                                return Remark::Product{code, code, "4011100009"};
                            })});
    broken += !building("LK_RECEIPT", Withdrawal{.inn = inn,
                                                 .reason = "Розничная реализация",
                                                 .date = day,
                                                 .document = paper,
                                                 .products = productsOf<Withdrawal::Product>(
                                                     codes, [](const QString &code) {
                                                         return Withdrawal::Product{code, 125000};
                                                     })});
    broken += !building("LP_RETURN", GoodsReturn{.inn = inn, .document = paper, .codes = codes});
    broken +=
        !building("LK_KM_CANCELLATION", WriteOff{.inn = inn, .document = paper, .codes = codes});
    broken += !building("CIS_INFORMATION_CHANGE",
                        Correction{.participantInn = inn, .codes = codes, .emissionType = 1});
    broken += !building("EAS_CROSSBORDER_EXPORT", EaeuShipment{.senderInn = inn,
                                                               .receiverId = "190000001",
                                                               .number = "7",
                                                               .date = day,
                                                               .transferDate = day,
                                                               .codes = codes});
    QList<Package> packages;
    for (int i = 0; i < codesInDocument; i += 10)
        packages << Package{"00146000000000000012", codes.mid(i, 10)};
    broken += !building("AGGREGATION_DOCUMENT", Aggregation{inn, false, packages});
    broken += !building(
        "REAGGREGATION_DOCUMENT",
        Reaggregation{.participantInn = inn, .package = "00146000000000000012", .codes = codes});
    broken += !building("DISAGGREGATION_DOCUMENT", Disaggregation{inn, codes});
    return broken;
}
