#pragma once

class OperatorExchange;
class QWidget;

enum class CheckedFrom {
    OperatorForm, ///< the user sees the connection's fields, and is asked about odd ones
    OtherWindow,
};

/// Makes sure that the code-order station can be asked: gets the station's id and the client token
/// where they are missing, proves them and stores the connection. Whoever wants something from the
/// station calls this first, and goes on only when it returns true.
///
/// The user has been told what is missing by then. What else there is to show, the error text for
/// the operator form among it, comes as signals of the StationConnection.
bool checkStation(OperatorExchange &exchange, QWidget *asking,
                  CheckedFrom from = CheckedFrom::OperatorForm);
