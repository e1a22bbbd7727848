/*
 * Holds the status texts of marking codes twice: in Russian for the code table and in the
 * operator's words. The constants of both namespaces pair up by name, apart from Withdrawn, which
 * only the operator has, and the program's own findings, which only the table has. Nothing here
 * converts one into the other.
 */
#pragma once

#include <QString>

/// The statuses of marking codes as the code table shows them.
namespace CodeStatus
{
inline const QString Emitted = "ЭМИТИРОВАН";
inline const QString Applied = "НАНЕСЕН";
inline const QString Introduced = "В ОБОРОТЕ";
inline const QString Recycled = "УТИЛИЗИРОВАН";
inline const QString Retired = "ВЫБЫЛ";
inline const QString WrittenOff = "СПИСАН";
// Not to be confused with Disaggregated below, which has a text of its own in both namespaces.
inline const QString Disaggregation = "РАСФОРМИРОВАН";
inline const QString ReservedNotUsed = "ЗАРЕЗЕРВИРОВАН";
inline const QString IntroducedReturned = "ВОЗВРАЩЕН В ОБОРОТ";
inline const QString Disaggregated = "ДЕЗАГРЕГИРОВАН";
// Unlike its neighbours this is not in capitals, so a case-sensitive comparison needs exactly this
// spelling.
inline const QString WaitShipment = "Ожидает приемку"; ///< an extended status too
inline const QString Exported = "ЭКСПОРТ";
inline const QString LoanRetired = "РАССРОЧКА";
inline const QString RemarkRetired = "ПЕРЕМАРКИРОВАН";
inline const QString AppliedNotPaid = "НЕ ОПЛАЧЕН";
inline const QString CustomsRefused = "ОТКЛОНЕН ФТС";
inline const QString CustomsWaiting = "ОЖИДАНИЕ ФТС";
inline const QString CustomsControl = "НА КОНТРОЛЕ ФТС";

// What the program itself finds.
inline const QString NotFound = "НЕ НАЙДЕН"; ///< the operator knows no such code
inline const QString Error = "ERROR";        ///< the extended status says more
inline const QString WrongLength = "ОШИБКА ДЛИНЫ КОДА";
// "GS" is two plain letters here, not the separator character itself.
inline const QString WrongSeparator = "ОШИБКА GS";
} // namespace CodeStatus

/// The same in the operator's own words.
namespace OperatorStatus
{
inline const QString Emitted = "EMITTED";
inline const QString Applied = "APPLIED";
inline const QString Introduced = "INTRODUCED";
inline const QString Recycled = "RECYCLED";
inline const QString Retired = "RETIRED";
// Has no namesake in CodeStatus, so code that pairs the two by name must choose a text for it.
inline const QString Withdrawn = "WITHDRAWN";
inline const QString WrittenOff = "WRITTEN_OFF";
inline const QString Disaggregation = "DISAGGREGATION";
inline const QString ReservedNotUsed = "RESERVED_NOT_USED";
inline const QString IntroducedReturned = "INTRODUCED_RETURNED";
inline const QString Disaggregated = "DISAGGREGATED";
inline const QString WaitShipment = "WAIT_SHIPMENT";
inline const QString Exported = "EXPORTED";
inline const QString LoanRetired = "LOAN_RETIRED";
inline const QString RemarkRetired = "REMARK_RETIRED";
inline const QString AppliedNotPaid = "APPLIED_NOT_PAID";
// For the three customs statuses the constant's name differs from the operator's text, so the text
// cannot be derived from the name.
inline const QString CustomsRefused = "FTS_RESPOND_NOT_OK";
inline const QString CustomsWaiting = "FTS_RESPOND_WAITING";
inline const QString CustomsControl = "FTS_CONTROL";
} // namespace OperatorStatus
