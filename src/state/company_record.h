#pragma once

#include <QString>

class Settings;

/// What is kept of each company that has worked with the program, in the section of its INN.
enum class CompanyFact {
    Name,
    Signer,       ///< surname, name and patronymic
    Certificate,  ///< thumbprint of the one that has signed in for the company
    Organisation, ///< INN of the one that has given a power of attorney; "" when it signs for
                  ///< itself
    Token,        ///< a secret
    TokenEnd,
};

/// Where a fact stands: without an INN, or as long as the settings can't be written, where older
/// versions have left it.
struct CompanyPlace {
    QString section;
    QString key;
};
CompanyPlace placeOf(const Settings &settings, const QString &inn, CompanyFact fact);

QString readCompany(const Settings &settings, const QString &inn, CompanyFact fact);
bool writeCompany(Settings &settings, const QString &inn, CompanyFact fact, const QString &value);
/// Repeats the record where older versions look for it, if the company was the last one to work.
/// They know a single company.
void tellOlderVersions(Settings &settings, const QString &inn);

/// The company works from now on, also when the program starts again. What older versions have
/// stored, or somebody who signed in without an INN, goes to its company at the first one's turn.
void enterCompany(Settings &settings, const QString &inn);
QString lastCompany(const Settings &settings);
/// Whether more than one has worked with the program.
bool haveSeveralWorked(const Settings &settings);

/// Older versions let another INN be typed beside a sign-in. The INN that the certificate bears
/// says whose that is. True when it has gone to another company's record; `inn` is the one that has
/// it.
bool isSignInUnchecked(const Settings &settings, const QString &inn);
bool settleOldSignIn(Settings &settings, const QString &inn, const QString &certificateInn);
