#pragma once

/// Writing an invoice as large as they come; returns how many limits were broken.
int benchUpd();
