// The game's static data: items, buildings, recipes, levels.
#pragma once
#include <string>

#include "game/config/NewConfigTable.h"
#include "game/config/records/Tables.h"
#include "game/shell/BaseModule.h"

namespace game {

class ConfigModule : public BaseModule {
 public:
  static constexpr bool kRenewed = false;  // tables are read again only when their files have changed

  ConfigModule() : BaseModule(ModuleType::Common) {}

  // Both are empty until the first Init.
  const Tables& GetTables() const { return tables_; }
  NewConfigTable newConfigTable;

  // The key of the downloaded tables, from the server's configuration message.
  std::string jsonSecretKey;
  // A file was downloaded: the next Init loads everything anew.
  bool ifFileChanged = false;

  // Where the downloaded files are.
  static std::string Folder();

  void Init() override;

  // Puts a downloaded replacement, such as ".../cfg_careermaster_backup.json", in the place of the table's
  // file, when it can be read.
  void CheckAndSaveFile(const std::string& savePath);

  // --- For developers ---
  // The tables that ship with the game, in place of the downloaded ones.
  void EditInit();
  // A file of the folder, decrypted with another key than the server's. Throws when it is missing or not for
  // it.
  static std::string GetTextForStreaming(std::string_view name, std::string_view key);
  // Logs a sample, encrypted and decrypted again.
  static void TestDecrypt();

 private:
  template <class T>
  T LoadTable(std::string_view name) const;

  Tables tables_;
  bool isLoaded_ = false;
};

}  // namespace game
