#pragma once

#include <QString>

// Passwords as they may be stored: "scrypt:" with salt and hash, slow to guess.

/// Empty when it can't be made.
QString passwordHash(const QString &password);
bool isPasswordHash(const QString &stored);
bool fitsPasswordHash(const QString &password, const QString &hash);
