// The face and the name of one user of the social client. Both follow that user's record.
#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/socialsdk/users/LocalUser.h"

namespace game {

class UserHeadFrame : public View {
 public:
  Part<Image> headImg, frameImg;
  FIELDS(headImg, frameImg)

  void Setup(const LocalUser& user);
  // Opens the profile of anybody but the player.
  void OnClickAvatarBoxEvent() const;
  void Awake() override;

 private:
  LocalUser user_;
};

// In gold while the user has a season pass.
class UserNameText : public Text {
 public:
  FIELDS_OF(Text)

  void Setup(const LocalUser& user);
  void Awake() override;

 private:
  void UpdateName();

  LocalUser user_;
  Subscriptions changes_;
};

}  // namespace game
