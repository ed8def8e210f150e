/*
 * Turns the text of an emblem id into three layer numbers and paints them as a coloured ring, a
 * coloured ground and a sign sprite. SetGuildAvatar has GetGuildAvatarIdAnalyze split the id, then
 * wraps each number round its palette, so that no id can reach past the end of a table. The order
 * and length of the three tables are therefore part of what an id means: moving or adding an entry
 * changes emblems already in use.
 */
#include "game/guild/clan/GuildAvatarBox.h"

#include "engine/core/Numbers.h"

namespace game {

VIEW(GuildAvatarBox, View)

namespace {

constexpr std::array kRings = {0xE9A93A, 0xB9794A, 0x8E9BB0, 0x3F8F6B, 0xC9566B, 0x2F7FA8,
                               0xD9739B, 0xE8873A, 0xA8683C, 0x7A62B8, 0x5E9E3C, 0xC8503F};
constexpr std::array kGrounds = {0x8FD3E8, 0xFFE2A0, 0xF7B8A8, 0xBFE39A, 0xD8C4F2,
                                 0xA8E6CF, 0xFFF0CC, 0xFBD5E3, 0xD9EFA6, 0xFFD08A,
                                 0xB5E3F5, 0xA5DDE6, 0xFCE7B8, 0xE5D3BA, 0xC8EBD0};
constexpr std::array kSigns = {"star",  "trophy", "crystal", "wheat", "heart", "hammer", "ship",
                               "music", "basket", "bell",    "key",   "moon",  "book",   "farmhouse"};

// The number wraps round the palette: with 12 rings, 14 gives entry 2. The colour is packed as
// 0xRRGGBB, so 0xE9A93A becomes 233, 169 and 58, each divided by 255, and is opaque. The number
// must not be negative, because of the cast to size_t.
Color Layer(std::span<const int> colors, int number) {
  const int rgb = colors[size_t(number) % colors.size()];
  return {float(rgb >> 16) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, 1};
}

}  // namespace

GuildAvatar GuildAvatar::GetGuildAvatarIdAnalyze(std::string_view avatarId) {
  constexpr std::string_view kBadge = "local://clan_1_";
  const bool isBadge = avatarId.starts_with(kBadge);
  // Text without a number and negative numbers end as 0, and the remainder keeps the last six
  // digits, so each layer below stays between 0 and 99.
  const int id = int(
      std::max<int64_t>(0, ParseNumber<int64_t>(avatarId.substr(isBadge ? kBadge.size() : 0)).value_or(0)) %
      1'000'000);
  // A badge has one running number, from which all three layers are derived: 7 gives ring 35 % 12
  // = 11, ground 7 and sign 7. As 5 and 12 share no factor, successive badges go through all the
  // rings before one comes again.
  if (isBadge) return {id * 5 % int(kRings.size()), id % int(kGrounds.size()), id % int(kSigns.size())};
  // Leading zeros may be absent: 81200 is read as 08, 12 and 00.
  return {id / 10'000, id / 100 % 100, id % 100};
}

void GuildAvatarBox::SetGuildAvatar(std::string_view avatarId) {
  const GuildAvatar avatar = GuildAvatar::GetGuildAvatarIdAnalyze(avatarId);
  circleImage->color = Layer(kRings, avatar.circle);
  backgroundImage->color = Layer(kGrounds, avatar.background);
  iconImage->sprite = kSigns[size_t(avatar.icon) % kSigns.size()];
  // Half the width makes a square box round. The size is read at this moment, so a later change of
  // the box needs another call.
  for (Image* disc : {circleImage.Get(), backgroundImage.Get()}) disc->radius = disc->GetBox().Size().x / 2;
}

}  // namespace game
