/*
 * Keeps one state per user in memory and as a JSON file named after the user. LoadUserData chooses
 * the current one, and SaveUserData writes that one back. The pointer to it stays valid when other
 * users are added, since a std::map doesn't move its entries.
 */
#include "game/minigames/tilematch/config/UserData.h"

#include <fmt/chrono.h>

#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "engine/core/Run.h"

namespace game::AnimalMatch {

void UserData::FirstInit(const std::string& userName) {
  *this = {};
  name = userName;
  currentlevel = frontDeskLevel = 1;
  musicState = soundState = true;
  const auto now = fmt::localtime(Run::Get<Clock>().Utc() > 0 ? std::time_t(Run::Get<Clock>().Utc()) : 0);
  const std::string offset = fmt::format("{:%z}", now);  // "+0100"
  // The offset is split to put a colon in: "+0100" becomes "+01:00".
  timeStampLeave = fmt::format("{:%Y-%m-%dT%H:%M:%S}.000{}:{}", now, offset.substr(0, 3), offset.substr(3));
  lostHeartTimeStamp = timeStampLeave;
}

std::string SaveSystem::UserPath() { return Files::DataFolder() + "/Island Farm/users/"; }

UserData& SaveSystem::LoadUserData(const std::string& userName) {
  if (auto* known = FindValue(usersData_, userName)) {
    instance_ = known;
    return *instance_;
  }
  instance_ = &usersData_[userName];
  const std::string path = UserPath() + userName + ".json";
  if (const std::optional<std::string> text = Files::Read(path)) {
    const std::string error = FromJson(*text, *instance_, path);
    if (error.empty()) return *instance_;
    LogWarning("The tile-match game begins anew: {}", error);
    // The broken file has to move away first, because SaveUserData below writes to the same path.
    Files::Move(path, path + ".broken");
  }
  // FirstInit resets the whole object, so nothing that a failed FromJson left in it survives.
  instance_->FirstInit(userName);
  SaveUserData();
  return *instance_;
}

void SaveSystem::SaveUserData() {
  // The name is empty until a user is loaded; without this test a file called ".json" would be
  // written.
  if (isCanSave && !instance_->name.empty())
    Files::Write(UserPath() + instance_->name + ".json", ToJson(*instance_));
}

}  // namespace game::AnimalMatch
