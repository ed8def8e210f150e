// The social client's version, and the header in which it tells it.
#pragma once
#include <string>
#include <string_view>

#include "engine/core/JsonValue.h"
#include "engine/core/Log.h"

namespace game {

struct SocialSdkVer {
  static constexpr auto Version = "1.2.0", HeaderSdk = "sdk", HeaderSocialSdk = "socialSdk";

  // 1200 for "1.2.0". Throws for parts that are no numbers.
  static int VersionCode(std::string_view version);
  // An entry that the header has already stays as it is.
  static std::string InsertVerInHeader(std::string_view header);

  // Revokes and quotes name their message by its sequence number: Run::Get<SocialSdkVer>().userProtocV3.
  bool userProtocV3 = false;
};

// A header is Base64 of a JSON object; decoding throws for anything else.
struct SocialSdkHelper {
  static JsonValue DecodeHttpHeader(std::string_view header);
  static std::string EncodeHttpHeader(const JsonValue& members);
};

struct SocialSdkLog {
  static void LogTest(std::string_view text) { LogInfo("[SocialSDK] {}", text); }
  static void LogErrorTest(std::string_view text) { LogError("[SocialSDK] {}", text); }
};

}  // namespace game
