// The actions of those who work on the game, for the buttons of DebugViewDialog. They all take the one text
// that is typed there. Bad input changes nothing, and says so on the screen.
#pragma once
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/Task.h"
#include "game/shell/BaseModule.h"

namespace game {

enum class DebugConst { Common };

struct IADebugItemParent {
  std::string_view Name;
  std::string_view input;  // what it expects; "" when it takes none
  void (*OnClickItem)(const std::string& input);
  DebugConst Type = DebugConst::Common;
};

class DebugViewModule : public BaseModule {
 public:
  static constexpr bool kRenewed = false;  // accounts come and go under it

  DebugViewModule() : BaseModule(ModuleType::Common) {}
  void Init() override;

  std::span<const IADebugItemParent> list = Actions();

  // --- Accounts for tests ---
  struct UserInfo {
    std::string userId, token;
    FIELDS(userId, token)
  };
  struct MyJsonData {
    std::vector<UserInfo> userInfos;
    FIELDS(userInfos)
  };
  std::string userInfosUrl;                // of their list; without one nothing is fetched
  std::optional<MyJsonData> UserJsonData;  // once it was fetched
  Task<> FetchUserInfos();
  std::vector<int> userIdList;  // those that were made in this run

  // The next answer to a change of a mini-game's values is told on the screen.
  void AwaitPlayDataAnswer() { ++awaitedAnswers_; }

 private:
  static std::span<const IADebugItemParent> Actions();

  int awaitedAnswers_ = 0;
};

}  // namespace game
