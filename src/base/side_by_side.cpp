/*
 * Threads draw piece numbers from one shared counter, and the calling thread waits for their
 * signals and passes the count to `follow`.
 */
#include "side_by_side.h"

#include <QSemaphore>

#include <thread>
#include <vector>

bool doSideBySide(int pieces, const std::function<PieceWork()> &makeWork,
                  const std::function<bool(int done)> &follow)
{
    std::atomic_int next = 0;
    std::atomic_bool stop = false;
    QSemaphore finished;
    const auto run = [&] {
        const PieceWork work = makeWork();
        // After a stop the remaining pieces are still drawn and signalled, just without work, or
        // the loop below would wait for them forever.
        for (int piece = next++; piece < pieces; piece = next++) {
            if (!stop)
                work(piece, stop);
            finished.release();
        }
    };
    std::vector<std::jthread> threads;
    const int count = qBound(1, int(std::thread::hardware_concurrency()), qMax(1, pieces));
    for (int i = 0; i < count; ++i)
        threads.emplace_back(run);
    for (int done = 0; done < pieces;) {
        constexpr int pause = 30; // ms
        if (finished.tryAcquire(1, pause))
            ++done;
        if (follow && !stop && !follow(done))
            stop = true;
    }
    return !stop;
}
