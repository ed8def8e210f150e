/*
 * Lists the faces to choose from: the default one, and those people models whose names are `face_`
 * and a positive number.
 */
#include "game/player/catalogue/Avatars.h"

#include <algorithm>

#include "engine/core/Numbers.h"
#include "game/art/Catalogue.h"
#include "game/player/catalogue/ItemArt.h"

namespace game {

std::vector<AvatarUtils::Avatar> AvatarUtils::GetUserAvatarDic() {
  constexpr std::string_view kFace = "face_";
  std::vector<Avatar> avatars;
  const auto add = [&](std::string_view id) {
    avatars.push_back({std::string(id), ItemArt::GetAvatarSprite(id)});
  };
  add(ItemArt::kDefaultAvatarId);
  for (const ModelEntry& model : People()) {
    if (!model.name.starts_with(kFace)) continue;
    // `face_12` adds the id 12. Where no number follows, ConvertToNumber gives 0 and the model is
    // left out.
    if (const std::string_view id = model.name.substr(kFace.size()); ConvertToNumber(id) > 0) add(id);
  }
  // By value, so 9 comes before 10.
  std::ranges::sort(avatars, SortBySpriteName);
  return avatars;
}

bool AvatarUtils::IsEqualsDefaultAvatarId(std::string_view avatarId) {
  return avatarId == ItemArt::kDefaultAvatarId;
}

int AvatarUtils::ConvertToNumber(std::string_view avatarId) { return ParseNumber<int>(avatarId).value_or(0); }

}  // namespace game
