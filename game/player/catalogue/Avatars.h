// All faces that players choose from. ItemArt has the picture of one, and whether it is theirs yet.
#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace game {

struct AvatarUtils {
  struct Avatar {
    std::string id, sprite;
  };
  // By their numbers, the usual one first.
  static std::vector<Avatar> GetUserAvatarDic();
  static bool IsEqualsDefaultAvatarId(std::string_view avatarId);
  // 0 for what is no number.
  static int ConvertToNumber(std::string_view avatarId);
  static bool SortBySpriteName(const Avatar& a, const Avatar& b) {
    return ConvertToNumber(a.id) < ConvertToNumber(b.id);
  }
};

}  // namespace game
