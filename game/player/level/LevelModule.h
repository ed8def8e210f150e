// What each level of the player brings, and the celebration of a new one.
#pragma once
#include <vector>

#include "game/config/records/ItemConf.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

class LevelModule : public BaseModule {
 public:
  LevelModule() : BaseModule(ModuleType::Farm) {}
  void Init() override;

  // The server says that the player has reached a level.
  void RaiseLevel(const ws::PushUserUpgradeInfo& info);
  // The player has reached a level and is about to hear of it, though the server may be yet to say so. Until
  // then nothing else gives it away.
  bool IsAboutToTell() const;
  // What the level brings besides: it flies out of the window that is about to open. False when none is.
  bool Present(const std::vector<ItemConf>& gifts);

  // Adds the items and then the buildings that the level opens or unlocks, but for those that the list has
  // already and those without a picture.
  static void AddGridItems(std::vector<int>& list, int level);
  // The most exciting thing that the level brings: a workshop or pen that the player has never had, else
  // another such building, a recipe, a decoration, or more of what they know; 0 if it brings nothing.
  static int GreatestOf(int level);
  // The items of all levels below that one.
  static std::vector<int> GetCurLevelUnlockItemList(int level);

 private:
  // Once for each level, however the game has heard of it.
  void Celebrate();
  // As soon as what the player has just earned has been handed over and counted, the level's bar is full and
  // their hand rests, also over a window. Until then the home screen shows no buttons. Where the player is in
  // the middle of something, such as a lesson, a small game or a question, a message tells of the level, and
  // the celebration follows that.
  Task<> Congratulate(int before, std::stop_token stop);

  int64_t seq_ = 0;  // of the last message that was accepted
  int celebrated_ = 0;
  bool congratulates_ = false, isAboutToTell_ = false;
  std::vector<ItemConf> gifts_;
};

}  // namespace game
