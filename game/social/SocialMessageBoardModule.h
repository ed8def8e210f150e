// The message boards: the player's own, and those of the islands that they visit. All lists have the newest
// post first.
#pragma once
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/SocialRules.h"
#include "game/shell/BaseModule.h"

namespace game {

// A board has changed. Published on the event bus.
struct RefreshMsgBoardList {
  bool IsNewInfo = false;  // by a post that was just written
};

class SocialMessageBoardModule : public BaseModule {
 public:
  SocialMessageBoardModule() : BaseModule(ModuleType::Farm) {}
  void Init() override;

  // The first page of somebody else's; the next page of the player's own.
  void RequestGetUserMessageInfo(const std::string& ownerId) const;
  void GetUserMessageInfo(const ws::GetUserMessageInfoResp& reply);
  // On another's board it stands at once; on the own one when the server has told of it.
  void SendUserMessage(const std::string& ownerId, const std::string& text);
  void OnPosted(const ws::Resp& resp);
  void OnChanged(const ws::Resp& resp);
  // What the player is writing there. Neither a closed window nor a refusal takes it away.
  std::string& Draft(const std::string& ownerId) { return drafts_[ownerId]; }

  // --- The player's own ---
  const std::vector<ws::MsgInfo>& MsgList() const { return own_; }
  void GetUserMessageChange(const ws::PushUserMessageChange& push);
  void DeleteMsg(int id);
  bool IfHaveUnReadMessage() const;
  bool HasUnreadPostOf(const ws::UserInfo& visitor) const;
  void PanelNotifyInfoAllRead();

  // Empty until it has come.
  const std::vector<ws::MsgInfo>& GetVisitMsgOrDefault(const std::string& ownerId) {
    return visited_[ownerId];
  }

 private:
  static void RequestPage(const std::string& ownerId, int offset);
  static void ChangeUserMessage(int id, MsgBoardOpType operation, bool all);
  static void RefreshMarks();
  void PushRefreshPanelAndRedPointEvent(bool isNewInfo) const;

  std::vector<ws::MsgInfo> own_;
  // These two by owner.
  std::map<std::string, std::vector<ws::MsgInfo>> visited_;
  std::map<std::string, std::string> drafts_;
};

}  // namespace game
