// The mailbox: mails of the server, their rewards and the unread count.
#pragma once
#include "game/config/records/ItemConf.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/SocialRules.h"
#include "game/shell/BaseModule.h"

namespace game {

// Mails have come or gone. Published on the event bus.
struct MailRefreshEvent {
  int Count = 0;
};

class MailModule : public BaseModule {
 public:
  MailModule() : BaseModule(ModuleType::Farm) {}
  void Init() override;

  // Adds what is new. Of a known mail the server's marks count, so that a claim that it refused is open
  // again.
  void OnPushMailBoxInfo(const ws::PushMailBoxInfo& push);
  void OnPushFailureMailId(const ws::PushFailureMailId& push);

  // In the player's language. The unclaimed first, and among equals the newest.
  const std::vector<ws::MailInfo>& GetAllMailInfo() const { return mails_; }
  // Null when it is gone.
  const ws::MailInfo* GetMailInfoById(int id) const;
  // The letter is unread, or its rewards wait.
  static bool NeedsAttention(const ws::MailInfo& mail);
  int GetUnreadMailCount() const { return int(std::ranges::count_if(mails_, NeedsAttention)); }
  bool IsHaveRedPoint() const { return GetUnreadMailCount() > 0; }
  // All that waits, each item once.
  std::vector<ItemConf> GetUnreadMailReward() const;

  // --- What the player does ---
  void SetMailRead(int id);
  void GetMailReward(int id);
  void SetMailAllRead();
  // The server pays what was left in them.
  void RemoveAllMail();

 private:
  ws::MailInfo* Find(int id) { return const_cast<ws::MailInfo*>(GetMailInfoById(id)); }
  void SetTextWithLanguage();
  void SendQuickOperation(MailQuickOptType operation) const;
  void SortAndTell();

  std::vector<ws::MailInfo> mails_;
};

}  // namespace game
