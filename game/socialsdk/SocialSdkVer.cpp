#include "game/socialsdk/SocialSdkVer.h"

#include "engine/core/Hash.h"
#include "engine/core/Json.h"
#include "engine/core/Numbers.h"

namespace game {

int SocialSdkVer::VersionCode(std::string_view version) {
  int code = 0;
  for (const int weight : {1000, 100, 1}) {
    const size_t dot = version.find('.');
    const std::optional<int64_t> part = ParseNumber<int64_t>(version.substr(0, dot));
    if (!part) throw std::invalid_argument("a version consists of numbers");
    code += int(*part) * weight;
    if (dot == version.npos) break;
    version.remove_prefix(dot + 1);
  }
  return code;
}

std::string SocialSdkVer::InsertVerInHeader(std::string_view header) {
  JsonValue members = SocialSdkHelper::DecodeHttpHeader(header);
  if (members[HeaderSdk].IsNull()) members.Set(HeaderSdk, {}).Set(HeaderSocialSdk, VersionCode(Version));
  return SocialSdkHelper::EncodeHttpHeader(members);
}

JsonValue SocialSdkHelper::DecodeHttpHeader(std::string_view header) {
  const std::optional<std::string> json = FromBase64(header);
  JsonValue members;
  if (!json || (!json->empty() && !FromJson(*json, members).empty()) ||
      !(members.IsObject() || members.IsNull()))
    throw std::invalid_argument("the header is no Base64 of a JSON object");
  return members;
}

std::string SocialSdkHelper::EncodeHttpHeader(const JsonValue& members) { return ToBase64(ToJson(members)); }

}  // namespace game
