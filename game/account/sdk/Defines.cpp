/*
 * Writes account records as JSON, for the device and the account service, and reads developers'
 * identities from a file.
 */
#include "game/account/sdk/Defines.h"

#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "game/account/sdk/AccountSettings.h"

namespace game {

std::string LoginUserInfo::Json() const { return ToJson(*this); }
std::string BindUserInfo::Json() const { return TypedJson("BindUserInfo", ToJson(*this)); }

std::string LoginUserInfo::JsonWithoutToken() const {
  // Only the base record is copied, so for a BindUserInfo the text lacks thirdStatus as well as
  // the token.
  LoginUserInfo shown = *this;
  shown.token.clear();
  return ToJson(shown);
}

void LoginUserInfo::SetAuthType(int kind) {
  authType = kind;
  if (std::ranges::find(login_auth_types, kind) == login_auth_types.end()) login_auth_types.push_back(kind);
}

std::string TypedJson(std::string_view type, std::string json) {
  // Position 1 is just behind the opening brace: {"token":"x"} becomes
  // {"$type":"...","token":"x"}. The comma needs at least one field after it, and an empty text
  // would throw.
  return json.insert(1, fmt::format(R"("$type":"velq.Framework.Account.Core.Defines.{}",)", type));
}

void TestUsers::Read(const std::string& file) {
  std::vector<ThirdBindInfo> identities;
  const std::string error = FromJson(Files::Read(file).value_or(""), identities, file);
  if (!error.empty()) throw std::runtime_error(error);
  // Reached only when the whole list could be read. Of two identities of one kind, the later
  // stays.
  for (ThirdBindInfo& identity : identities) byKind[identity.authType] = std::move(identity);
}

}  // namespace game
