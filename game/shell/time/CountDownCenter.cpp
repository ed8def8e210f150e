/*
 * Keeps the countdowns in one map by key, each with its end and the second in which it last told
 * its listeners. LateUpdate looks for countdowns whose last telling lies in an earlier second and
 * passes them to Tell, which also serves new listeners and changed ends. Tell removes a countdown
 * that has reached 0 before it calls the listeners. A countdown has to be started before listeners
 * are added, since adding one to an unknown key does nothing.
 */
#include "game/shell/time/CountDownCenter.h"

#include "engine/core/Log.h"
#include "game/base/kits/TimeKit.h"
#include "game/shell/MonoSingleton.h"
#include "game/shell/time/DateUtil.h"

namespace game {

CountDownCenter::Countdowns& CountDownCenter::All() {
  return MonoSingleGenerator<CountDownCenter>::Entity().countdowns_;
}

void CountDownCenter::StartCountdown(int seconds, std::string_view key) {
  // Started at 1000 for 60 seconds, it ends at 1060 and counts as told at 1059, so LateUpdate
  // first finds it due at 1060. A listener that joins sets the told second to the present, and
  // from then on each new second is due.
  const int end = DateUtil::NewDate() + seconds;
  // Silent until the end, unless somebody listens.
  All()[std::string(key)] = {end, end - 1, {}};
}

void CountDownCenter::StartCountdownWithMonoListener(int seconds, std::string_view key, Component* owner,
                                                     Listener listener) {
  StartCountdown(seconds, key);
  AddMonoListener(key, owner, std::move(listener));
}

void CountDownCenter::StartCountdownWithListener(int seconds, std::string_view key, const void* owner,
                                                 Listener listener) {
  StartCountdown(seconds, key);
  AddListener(key, owner, std::move(listener));
}

void CountDownCenter::StopCountdown(std::string_view key) {
  Countdowns& all = All();
  if (const auto running = all.find(key); running != all.end()) all.erase(running);
}

void CountDownCenter::StopAllCountdown() { All().clear(); }

bool CountDownCenter::IsCountDownRunning(std::string_view key) { return All().contains(key); }

void CountDownCenter::ResetCountDownSeconds(int seconds, std::string_view key) {
  const auto running = All().find(key);
  if (running == All().end()) return;
  // The listeners stay, unlike with StartCountdown, which replaces the whole entry.
  running->second.end = DateUtil::NewDate() + seconds;
  Tell(key);
}

void CountDownCenter::AddMonoListener(std::string_view key, Component* owner, Listener listener) {
  // Without an owner the listener is dropped, but a countdown started just before goes on.
  if (owner) Add(key, {owner, owner, true, std::move(listener)});
}

void CountDownCenter::AddListener(std::string_view key, const void* owner, Listener listener) {
  Add(key, {owner, nullptr, false, std::move(listener)});
}

void CountDownCenter::Add(std::string_view key, Owned owned) {
  const auto running = All().find(key);
  if (running == All().end()) return;
  // An owner that joins again replaces its listener and doesn't hear twice. The iterator stays
  // valid, because this takes entries from the vector and leaves the map alone.
  RemoveListener(key, owned.owner);
  running->second.listeners.push_back(std::move(owned));
  // If no time is left, the new listener hears 0 right here and the countdown is gone on return.
  Tell(key);
}

void CountDownCenter::RemoveListener(std::string_view key, const void* owner) {
  const auto running = All().find(key);
  if (running == All().end()) return;
  std::erase_if(running->second.listeners, [owner](const Owned& owned) { return owned.owner == owner; });
}

void CountDownCenter::JoinCountDown(int seconds, std::string_view key, Component* owner, Listener listener) {
  // For a countdown that already runs, the seconds given here are ignored: the first to join has
  // set the end.
  if (!IsCountDownRunning(key)) StartCountdown(seconds, key);
  AddMonoListener(key, owner, std::move(listener));
}

void CountDownCenter::ExitCountDown(std::string_view key, const void* owner) {
  RemoveListener(key, owner);
  const auto running = All().find(key);
  if (running != All().end() && running->second.listeners.empty()) All().erase(running);
}

void CountDownCenter::JoinDayCountDownMono(Component* owner, Listener listener) {
  JoinCountDown(TimeKit::CalculateDailyRemainTime(DateUtil::NewDate()), kDay, owner, std::move(listener));
}

void CountDownCenter::Tell(std::string_view key) {
  const auto running = All().find(key);
  if (running == All().end()) return;
  const int now = DateUtil::NewDate(), left = std::max(0, running->second.end - now);
  running->second.told = now;
  // A copy, since listeners may start and stop countdowns, this one too.
  const std::vector<Owned> listeners = running->second.listeners;
  // Erased before the listeners run: one that starts the key anew on hearing 0 would otherwise
  // lose its new countdown here.
  if (left == 0) All().erase(running);
  for (const Owned& owned : listeners) {
    // An empty reference means a destroyed component only if the owner was one; for other owners
    // it is empty from the start.
    if (owned.isComponent && !owned.component) continue;
    Guard([&] { owned.listener(left); },
          [&](const Failure& failure) { LogError("a listener to the countdown failed: {}", failure); });
  }
}

void CountDownCenter::LateUpdate() {
  const int now = DateUtil::NewDate();
  // The keys are collected first, since Tell may erase entries and listeners may add some, which
  // would upset a walk through the map.
  std::vector<std::string> due;
  for (const auto& [key, countdown] : countdowns_) {
    // Several frames within a second tell once, and after a pause of five seconds the listeners
    // hear one number, not five.
    if (countdown.told < now) due.push_back(key);
  }
  for (const std::string& key : due) Tell(key);
}

}  // namespace game
