#pragma once

#include "document_submission.h"
#include "document_summary.h"
#include "sent_documents.h"

#include <functional>

class OperatorExchange;
class QWidget;

/// Asked before each document goes.
inline const QString SendQuestion = "Вы уверены, что хотите отправить документ в ГИС МТ?";

/// Asks first when such a document with these codes has been sent, or may have been, or when they
/// have left by another one; false when the user thinks better of it. What stands in an invoice is
/// no DocumentSummary: its editor asks here itself. While `signs` asks for the rest a colleague may
/// send them: then it is asked about as well.
bool agreesToRepeat(QWidget *asking, OperatorExchange &exchange, const SentDocument &next,
                    const std::function<bool()> &signs);

/// Whether documents have taken all of these codes away from the company.
bool haveLeft(OperatorExchange &exchange, const QStringList &codes);

/// Tells the user what he is about to sign, and which codes don't fit by the statuses in the code
/// table; asks first when he has already sent it. True when he wants to.
bool agreesToSign(QWidget *asking, OperatorExchange &exchange, const DocumentSummary &summary,
                  const QString &question = SendQuestion);

/// Notes a document that is about to go; the key that it returns is for noteOutcome(). "" when it
/// can't be noted: then it doesn't go, and the user is told why.
QString noteSending(OperatorExchange &exchange, const SentDocument &document);
QString notNoted(OperatorExchange &exchange);
/// The same for documents whose notes stand in another file.
QString notNoted(const QString &file, const QString &why);
/// Notes what became of it: its id, or none. What exists, or may exist, has also changed the
/// statuses of its codes, which the code table forgets.
void noteOutcome(OperatorExchange &exchange, const QString &key, const QStringList &codes,
                 const QString &id, bool mayExist);

/// The same afterwards, for documents with notes of their own, which outlast the program.
/// CreateDocTrueApi() notes itself.
void rememberSent(OperatorExchange &exchange, const DocumentSummary &summary,
                  const DocumentOutcome &outcome);

/// Signs and sends a turnover document and tells the user what becomes of it; he can also wait for
/// the result of the processing. He has agreed to sign by now.
DocumentOutcome CreateDocTrueApi(QWidget *window, OperatorExchange &exchange,
                                 const DocumentSummary &summary, const TurnoverDocument &document);
