#pragma once

class PartyFields;
class QWidget;
class Settings;

// Only EDO Lite takes a document from here, so the seller needs an id there.

/// Fills in the seller's id; false when he has none there. Tells the user.
bool askForEdoLiteId(QWidget *asking, PartyFields &seller);

/// Before a document is sent: false when the id is another operator's and stays so.
bool needsEdoLiteId(QWidget *asking, PartyFields &seller);

/// Before a document is saved for another operator; false when it is not to be saved.
bool offerEdoLiteId(QWidget *asking, PartyFields &seller, Settings &settings);
