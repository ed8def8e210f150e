/*
 * Offers a name made from the user id and enables the button only while IsName accepts the text; a
 * press moves the tutorial on and hands the name to the social SDK and the player's own record.
 */
#include "game/tasks/tutorial/OtherGuide.h"

#include "engine/core/Utf8.h"
#include "game/protocol/SocialFwd.h"
#include "game/shell/GameManager.h"
#include "game/social/FriendsDataManager.h"
#include "game/socialsdk/SocialSdk.h"
#include "game/socialsdk/users/User.h"
#include "game/tasks/tutorial/GuideModule.h"

namespace game {

VIEW(OtherGuide, View)

bool OtherGuide::IsName(std::string_view text) {
  const int length = CountCharacters(text);
  return length >= 1 && length <= 20 && text.find_first_of("\r\n") == text.npos;
}

void OtherGuide::Start() {
  okButton->onClick.Add([this] { NextGuide(); });
  tmpInput->Suggest("Player_" + FriendsDataManager::MyInfo().userid());
  tmpInput->Focus();
}

void OtherGuide::NextGuide() {
  // A copy, taken first, so that nothing below reads the field again once the tutorial has moved
  // on.
  const std::string name = tmpInput->text;
  GameManager::GuideModule().PlayNextGuide();
  SocialSdk::UserMod().ModifyUserName(name);
  FriendsDataManager::MyInfo().set_nickname(name);
}

}  // namespace game
