// Countdowns by key, in seconds of the server's time, for labels that show how much is left:
//
//   CountDownCenter::StartCountdownWithMonoListener(DateUtil::OneHour, "Sale", this, [this](int left) {
//     time->Set(DateUtil::Duration(left));
//   });
//
// A listener hears how many seconds are left when it begins to listen, whenever another listener joins, and
// at every new second. At the end it hears 0, and the countdown and its listeners are gone.
#pragma once
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"

namespace game {

class CountDownCenter : public Component {
 public:
  using Listener = std::function<void(int secondsLeft)>;

  // In place of the one that runs under the key, whose listeners hear nothing more.
  static void StartCountdown(int seconds, std::string_view key);
  // With a first listener: for a component's, which ends with the component, or for that of anything else.
  static void StartCountdownWithMonoListener(int seconds, std::string_view key, Component* owner,
                                             Listener listener);
  static void StartCountdownWithListener(int seconds, std::string_view key, const void* owner,
                                         Listener listener);
  static void StopCountdown(std::string_view key);
  static void StopAllCountdown();
  static bool IsCountDownRunning(std::string_view key);
  // Its listeners hear what is left now.
  static void ForceRefresh(std::string_view key) { Tell(key); }
  // Goes on with so many seconds.
  static void ResetCountDownSeconds(int seconds, std::string_view key);

  // An owner has one listener to a key. Only where a countdown runs.
  static void AddMonoListener(std::string_view key, Component* owner, Listener listener);
  static void AddListener(std::string_view key, const void* owner, Listener listener);
  static void RemoveListener(std::string_view key, const void* owner);

  // One that all who join it share: the first starts it, and the last to leave stops it.
  static void JoinCountDown(int seconds, std::string_view key, Component* owner, Listener listener);
  static void ExitCountDown(std::string_view key, const void* owner);
  // The one to the end of the server's day.
  static void JoinDayCountDownMono(Component* owner, Listener listener);
  static void ExitDayCountDown(const void* owner) { RemoveListener(kDay, owner); }

  // A component isn't sure to live as long as its countdown: it takes the form for components.
  static void StartCountdownWithListener(int, std::string_view, const Component*, Listener) = delete;
  static void AddListener(std::string_view, const Component*, Listener) = delete;

  void LateUpdate() override;

 private:
  static constexpr std::string_view kDay = "one_day_count_down";

  struct Owned {
    const void* owner;
    Ref<Component> component;  // when the owner is one
    bool isComponent;
    Listener listener;
  };
  struct Countdown {
    int end;   // server seconds
    int told;  // the second in which the listeners were told last
    std::vector<Owned> listeners;
  };
  using Countdowns = std::map<std::string, Countdown, std::less<>>;

  static Countdowns& All();
  static void Add(std::string_view key, Owned owned);
  static void Tell(std::string_view key);

  Countdowns countdowns_;
};

}  // namespace game
