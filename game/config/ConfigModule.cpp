/*
 * Loads the game's tables, from downloaded encrypted files where these can be read and else from
 * the copies built into the game. CheckAndSaveFile tests a fresh download and moves it to the path
 * that LoadTable reads. Init then fills tables_, and does so again only when ifFileChanged is set.
 * Both read with jsonSecretKey, so the key has to be there before they are called.
 */
#include "game/config/ConfigModule.h"

#include "engine/core/Cipher.h"
#include "engine/core/Files.h"
#include "engine/core/Hash.h"
#include "engine/core/Log.h"

namespace game {

namespace {

constexpr std::string_view kBackup = "_backup.json";

// Downloaded tables are Base64 of AES-encrypted JSON. Throws when there is none, or not for this key.
std::string ReadEncrypted(const std::string& path, std::string_view key) {
  const std::optional<std::string> text = Files::Read(path);
  if (!text) throw std::runtime_error(fmt::format("File does not exist: {}", path));
  const std::optional<std::string> bytes = FromBase64(*text);
  const std::optional<std::string> json = bytes ? DecryptAesBlocks(*bytes, key) : std::nullopt;
  // Text that isn't Base64 and bytes that don't decrypt end in the same error.
  if (!json) throw std::runtime_error(fmt::format("{} can't be decrypted with the server's key", path));
  return *json;
}

template <class T>
T BuiltInTable(std::string_view name) {
  const std::string file = fmt::format("Conf/{}.json", name);
  // A missing built-in file reaches the table's constructor as empty text.
  return T(Files::BuiltIn(file).value_or(""), file);
}

}  // namespace

std::string ConfigModule::Folder() { return Files::DataFolder() + "/conf"; }

void ConfigModule::Init() {
  if (isLoaded_ && !ifFileChanged) return;
  tables_.careerMaster = LoadTable<CareerMaster>("cfg_careermaster");
  tables_.careerMasterConditions = LoadTable<CareerMasterConditions>("cfg_careermasterconditions");
  newConfigTable.Load();
  isLoaded_ = true;
  ifFileChanged = false;
}

// A missing file, a wrong key or JSON that the table refuses all lead to useBuiltIn, so one bad
// download costs only its own table.
template <class T>
T ConfigModule::LoadTable(std::string_view name) const {
  const std::string path = fmt::format("{}/{}.json", Folder(), name);
  T table;
  const auto useBuiltIn = [&](const Failure& failure) {
    LogError("the built-in copy of {} serves: {}", name, failure.message);
    table = BuiltInTable<T>(name);
  };
  Guard([&] { table = T(ReadEncrypted(path, jsonSecretKey), path); }, useBuiltIn);
  return table;
}

void ConfigModule::CheckAndSaveFile(const std::string& savePath) {
  if (!savePath.ends_with(kBackup)) return;
  // From "conf/cfg_careermaster_backup.json" the 12 characters of the ending are cut, which leaves
  // "conf/cfg_careermaster" and the name "cfg_careermaster". The file ends up as
  // "conf/cfg_careermaster.json".
  const std::string live = savePath.substr(0, savePath.size() - kBackup.size());
  const std::string name = live.substr(live.rfind('/') + 1);
  const auto replace = [&] {
    const std::string json = ReadEncrypted(savePath, jsonSecretKey);
    // The tables built here are thrown away. They are made only because bad content throws, which
    // skips the move and leaves the live file as it was.
    if (name == "cfg_careermaster")
      CareerMaster(json, savePath);
    else if (name == "cfg_careermasterconditions")
      CareerMasterConditions(json, savePath);
    else
      return LogError("No mapping found for: {}", name);
    Files::Move(savePath, live + ".json");
  };
  Guard(replace, [](const Failure& failure) { LogError("Error parsing JSON: {}", failure.message); });
}

// Takes the built-in tables without looking at downloads. isLoaded_ isn't touched, so a first Init
// afterwards still loads as usual.
void ConfigModule::EditInit() {
  tables_ = {BuiltInTable<CareerMaster>("cfg_careermaster"),
             BuiltInTable<CareerMasterConditions>("cfg_careermasterconditions")};
}

// Has no built-in copy to fall back on: a file that can't be read or decrypted throws to the
// caller.
std::string ConfigModule::GetTextForStreaming(std::string_view name, std::string_view key) {
  return ReadEncrypted(Files::Inside(Folder(), name).value_or(""), key);
}

void ConfigModule::TestDecrypt() {
  // AES takes keys of 16, 24 or 32 bytes, and this text has exactly 16.
  constexpr std::string_view kTestKey = "sixteen letters!";
  const std::string sample = EncryptAesBlocks("a sample", kTestKey).value_or("");
  // Encrypted bytes aren't readable text, so the log gets them as Base64.
  LogInfo("encryptStr:{}", ToBase64(sample));
  LogInfo("decryptStr:{}", DecryptAesBlocks(sample, kTestKey).value_or(""));
}

}  // namespace game
