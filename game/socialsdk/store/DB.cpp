/*
 * Opens and closes the user's encrypted file, derives its path and password from the user id, and
 * groups changes into transactions.
 */
#include "game/socialsdk/store/DB.h"

#include "engine/core/Cipher.h"
#include "engine/core/Files.h"
#include "engine/core/Hash.h"
#include "engine/core/Run.h"
#include "engine/core/SettingsStore.h"

namespace game {

void DB::New(const std::string& userId) {
  Close();
  // Close has already run, so if opening throws, the store stays closed.
  connection_ = std::make_unique<Database>(FileOf(userId), PasswordOf(userId));
}

void DB::Close() {
  // The tables were built on the connection, so they are dropped before it.
  tables_.clear();
  connection_ = nullptr;
}

std::string DB::FileOf(const std::string& userId) {
  return Files::Inside(Files::DataFolder(), "mp4" + userId).value();
}

std::string DB::PasswordOf(const std::string& userId) {
  const auto& settings = Run::Get<ProtectedStore>();
  return DesEncode(userId, settings.GetString("PasswordDesKey", "Rw8Tb62h"),
                   settings.GetString("PasswordDesIv", "%Hm7kXe3"));
}

std::string DB::DesEncode(const std::string& text, std::string_view key, std::string_view iv) {
  const std::optional<std::string> hidden = EncryptDes(text + '\n', key, iv);
  if (!hidden) throw std::invalid_argument("the key and the vector of the store have eight characters each");
  return ToBase64(*hidden);
}

void DB::Transaction(const std::function<void()>& changes) {
  // Without a file the changes still run, so their other effects, such as signals, take place
  // while the writes do nothing.
  if (!IsOpen()) return changes();
  try {
    connection_->Transaction(changes);
  } catch (...) {
    tables_.clear();  // those that it made are gone again
    throw;
  }
}

}  // namespace game
