#pragma once

#include <atomic>
#include <functional>

/// Does one piece of a job. A long piece looks at `stop` now and then and gives up.
using PieceWork = std::function<void(int piece, const std::atomic_bool &stop)>;

/// Does the pieces of a job on all cores and returns when none is left. Each thread makes its own
/// work, which may keep what threads can't share. Meanwhile `follow` is called in this thread every
/// few hundredths of a second with the number of finished pieces; false stops the job.
/// Returns whether the job went through to its end.
bool doSideBySide(int pieces, const std::function<PieceWork()> &makeWork,
                  const std::function<bool(int done)> &follow);
