// The feed of what other players did. Every page that comes is also published on the event bus, as it is.
#pragma once
#include "engine/core/Phrase.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/Friendship.h"
#include "game/rules/SocialRules.h"
#include "game/shell/BaseModule.h"

namespace game {

// The player's own feed has changed. Published on the event bus.
struct RefreshSocialNotifyList {};

class SocialRecordModule : public BaseModule {
 public:
  static constexpr int kPageSize = 100;

  SocialRecordModule() : BaseModule(ModuleType::Farm) {}
  void Init() override;

  // --- Pages count from 1, and are asked for once the home scene is loaded ---
  void RequestNotifyList(int page) { PullIntimacyNotify(page, 0, {}); }
  // Asks for the first page that isn't there in full.
  void PanelUpdateNotifyList() { RequestNotifyList(int(entries_.size()) / kPageSize + 1); }
  // The deeds of those types between the player and that user.
  void PullIntimacyNotify(int page, int userId, const std::vector<int>& types);
  void AcceptSocialNotifyList(const ws::GetSocialNotifyListResp& reply);
  void AcceptSocialNotifyUpdate(const ws::PushNewSocialNotify& push);

  // --- The newest first ---
  // Those that this version has words for. Of several in a row that differ in nothing but time and count, one
  // stands for all.
  std::vector<ws::SocialNotifyInfo> GetSocialNotifyInfoByCanShowType() const;
  std::vector<ws::SocialNotifyInfo> GetSocialNotifyInfoByType(SocialNotifyType type) const;
  // What one of the two, the player or that user, has done for the other today, as far as PullIntimacyNotify
  // has told.
  FriendlyDay DayOf(const std::string& doer, const std::string& userId) const;

  // The player has liked that user's island this week, as far as the same tells.
  bool HasLiked(const std::string& userId) const;

  // How many of those are unread.
  int SocialRedPoint() const;
  void PanelNotifyInfoAllRead();
  void OnRead(const ws::Resp& resp);
  // Whatever is in the feed has changed, as have the marks that count it.
  void PushRefreshPanelAndRedPointEvent() const;

  // It stands for what somebody has written on the player's board, who was there to do so.
  static bool IsPost(const ws::SocialNotifyInfo& entry) { return entry.id() == 0; }

  // --- How an entry reads. Where the player is its sender, it names the selected friend ---
  static Phrase GetNotifyTypeContent(const ws::SocialNotifyInfo& entry, const std::string& selectedFriendId);
  static std::string GetNotifyTypeSprite(const ws::SocialNotifyInfo& entry);

 private:
  std::map<int, ws::SocialNotifyInfo, std::greater<>> entries_;
  std::map<int, ws::GetSocialNotifyListResp> between_;  // the newest deeds between the player and that user
};

}  // namespace game
