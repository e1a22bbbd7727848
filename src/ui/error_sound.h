#pragma once

/// For whoever scans and looks at the goods, not at the screen.
void playErrorSound();
