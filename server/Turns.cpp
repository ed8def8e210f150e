/*
 * Runs waiting requests one at a time, first those whose asker has lately used the least time.
 * Of() finds or makes the asker for a name, Add() queues a request with it, and Next() runs one
 * and charges its time, which counts in the next choice.
 */
#include "server/Turns.h"

#include <cmath>

#include "engine/core/Clock.h"
#include "engine/core/LogStream.h"
#include "engine/core/Run.h"

namespace server {

namespace {

double Watch() { return engine::Run::Get<engine::Clock>().Watch(); }

}  // namespace

double Turns::Asker::Taken(double now) const {
  constexpr double kHalfLife = 10;
  // 4 seconds charged at time 100 count as 2 at 110 and as 1 at 120.
  return taken_ * std::exp2((at_ - now) / kHalfLife);
}

std::shared_ptr<Turns::Asker> Turns::Of(const std::string& name) {
  constexpr size_t kMany = 10'000;
  const double now = Watch();
  if (askers_.size() > kMany)
    std::erase_if(askers_, [&](const auto& known) {
      // Whoever has more than a stranger's 0.1 stays, or they would come back with less.
      return known.second.use_count() == 1 && known.second->Taken(now) < kOfStrangers;
    });
  std::shared_ptr<Asker>& asker = askers_[name];
  if (!asker) {
    asker = std::make_shared<Asker>();
    asker->at_ = now;
  }
  return asker;
}

void Turns::Add(std::shared_ptr<Asker> asker, std::function<void()> request) {
  waiting_.push_back({std::move(asker), std::move(request)});
}

bool Turns::Next() {
  constexpr Allowance kLines{.atOnce = 50, .seconds = 60};
  if (waiting_.empty()) return false;
  const double start = Watch();
  // Among equals the first is taken, so the requests of one asker keep their order.
  const auto next = std::ranges::min_element(
      waiting_, {}, [&](const Waiting& waiting) { return waiting.asker->Taken(start); });
  // Out of the list before it runs, as a request may add others.
  const Waiting turn = std::move(*next);
  waiting_.erase(next);

  Asker& asker = *turn.asker;
  auto& mayLog = engine::Run::Get<engine::LogStream>().mayWrite;
  mayLog = [&] { return asker.lines_.Take(kLines); };
  turn.request();
  mayLog = nullptr;
  const double end = Watch();
  asker.taken_ = asker.Taken(end) + end - start;
  asker.at_ = end;
  return true;
}

}  // namespace server
