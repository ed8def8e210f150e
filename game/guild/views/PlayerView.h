// A player's face, and where there is room their name and whether they are online. A tap opens their profile.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/guild/views/UserWidgets.h"

namespace game {

class PlayerView : public View {
 public:
  Part<Button> cell;
  Part<UserHeadFrame> head;
  OptPart<UserNameText> nickname;
  OptPart<Text> state;
  FIELDS(cell, head, nickname, state)

  void Setup(const LocalUser& user);
  void Awake() override {
    cell->onClick.Add([this] { OnClickEvent(); });
  }

 protected:
  virtual void OnClickEvent();
  LocalUser user_;
};

// One to choose: a tap does only that.
class DropDownPlayerView : public PlayerView {
 public:
  FIELDS_OF(PlayerView)
  std::function<void(const LocalUser&)> onSelected;

 private:
  void OnClickEvent() override;
};

}  // namespace game
