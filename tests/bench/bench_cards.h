#pragma once

/// Product cards on their way into the catalogue. Returns how many limits are broken.
int benchCards();
