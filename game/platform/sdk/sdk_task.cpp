/*
 * Keeps one background thread, started by the first job, that takes jobs from a locked queue in
 * the order they came.
 */
#include "game/platform/sdk/sdk_task.h"

#include <deque>
#include <thread>

namespace {

class Thread {
public:
    ~Thread() {
        {
            const std::lock_guard lock(guard);
            ending = true;
        }
        changed.notify_one();
        if (thread.joinable()) thread.join();
    }

    void add(std::function<void()> job) {
        const std::lock_guard lock(guard);
        jobs.push_back(std::move(job));
        if (!thread.joinable()) thread = std::thread([this] { work(); });
        changed.notify_one();
    }

private:
    void work() {
        std::unique_lock lock(guard);
        while (true) {
            changed.wait(lock, [&] { return ending || !jobs.empty(); });
            // Leaves only on an empty queue: when the program ends, jobs still waiting are run
            // before the destructor's join returns.
            if (jobs.empty()) return;
            const std::function<void()> job = std::move(jobs.front());
            jobs.pop_front();
            // The job runs unlocked, so that it can itself ask for another without a deadlock.
            lock.unlock();
            job();
            lock.lock();
        }
    }

    std::mutex guard;
    std::condition_variable changed;
    std::deque<std::function<void()>> jobs;
    bool ending = false;
    std::thread thread;
};

}  // namespace

void Halvane::SdkWorker::Run(std::function<void()> job) {
    static Thread thread;
    thread.add(std::move(job));
}
