// A label that counts down by the server's clock:
//   Part<CountdownText> timeLeft;        timeLeft top=0,-20 key=ends_in        "Ends in {0}"
//   timeLeft->Until(sale.endTime, [this] { Close(); });
#pragma once
#include "engine/ui/Text.h"

namespace game {

class CountdownText : public Text {
 public:
  std::string key;  // of a text with a place for the time; empty: the time alone
  FIELDS_OF(Text, key)

  // Writes the seconds that are left; DateUtil::Duration when there is none.
  std::function<Phrase(int seconds)> format;

  // In place of the last one. `onEnd` is called once, in the first frame at or after the deadline in which
  // the label is active; it shows 0 from then on.
  void Until(int64_t deadline, std::function<void()> onEnd = nullptr);
  // Each day anew.
  void UntilMidnight();
  // Leaves the text to whoever sets it.
  void Stop();

  void Update() override;

 private:
  void Show();

  std::optional<int64_t> deadline_;
  int shown_ = -1;
  std::function<void()> onEnd_;
};

}  // namespace game
