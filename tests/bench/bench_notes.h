#pragma once

class QString;

/// How long it takes to know what has been sent; returns how many limits were broken.
int benchNotes(const QString &folder);
