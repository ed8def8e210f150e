// Friends' presents in gift boxes, thank-you letters, and the chests that their clovers open.
#pragma once
#include "engine/core/StopScope.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/IslandPlaces.h"
#include "game/shell/BaseModule.h"
#include "game/social/gifts/GiftBubbles.h"

namespace game {

// The chests or the letters have changed. Published on the event bus.
struct CloverRefreshDataEvent {
  int CloverId = 0;  // the chest that was just bought, if that is why
};

class SendGiftModule : public BaseModule {
 public:
  using Gifts = std::map<int64_t, ws::SendGiftInfo>;  // by id
  enum class MailBoxBubbleType { Gift, MsgBoard };

  SendGiftModule() : BaseModule(ModuleType::Farm) {}
  void Init() override;
  void Destroy() override;
  void ModuleUpdate() override;  // boxes move aside for what the player builds

  // --- Boxes. Six stand on the island, and the others wait for a free spot ---
  // All that there are: any other box goes.
  void AddGiftInfos(const Repeated<ws::SendGiftInfo>& gifts);
  void OnPushSendFriendGiftInfo(const ws::SendFriendGiftInfo& push);
  void OnGetUserSendGiftResp(const ws::GetUserSendGiftResp& reply);
  const Gifts& GiftInfos() const { return gifts_; }
  // Null while it waits.
  Object* GetGiftBox(int64_t giftId) const;
  // Counts what is in them, and tells the server. It flies out of the cells that have shown it. Nothing
  // happens the second time.
  void ClaimGifts(const std::vector<int64_t>& ids, Ref<Object> cells = nullptr);

  // --- Giving; FriendsDataManager::GiveGift is the way there ---
  int FriendGiftCounts = 0;  // left for today
  static int GiftsADay();
  int GivenToday() const { return std::max(0, GiftsADay() - FriendGiftCounts); }
  void OnPushSendFriendGiftCount(const ws::SendFriendGiftCount& push) {
    FriendGiftCounts = push.sendfriendgiftremaincount();
  }
  static void SendFriendSendGiftReqToSever(int friendId);

  // --- Letters ---
  std::vector<ws::SendGiftInfo> FriendHelpGiftInfos;
  int cloverMax = 0;  // letters fill the player's clovers up to this
  void OnPushSendHelperGiftInfo(const ws::PushSendHelperGiftInfo& push) {
    SetLetters(push.sendgiftinfolist());
  }
  void OnGetUserHelpGift(const ws::GetUserHelpGiftResp& reply, int errCode);
  void OnPushSendFriendHelpGiftInfo(const ws::SendFriendHelpGiftInfo& push);
  // As many as there is room for. False when there is none.
  bool CollectLetters();
  // Over the letter box, as soon as that stands: letters wait, else unread posts do.
  void RefreshMailBoxBubble();

  // --- Chests ---
  std::vector<ws::CloverExchangeBox> CloverBoxInfos;
  int64_t CloverBoxRefreshTime = 0;  // of the mysterious ones
  void OnPushCloverBox(const ws::PushCloverChestInfo& push);
  // The caller has taken the price. The chest opens when the server has answered.
  void SendCloverBoxReqToSever(int chestId);
  void OnGetCloverRewards(const ws::CloverExchangeBoxResp& reply, int errCode);

 private:
  struct Spot {
    int64_t giftId = 0;
    Ref<Object> box;  // null: it is free
  };

  void PlaceWaitingGifts(double delay);
  Task<> PlaceOneByOne(double delay, std::stop_token stop);
  bool PlaceNextGift();
  std::vector<IVec3> BoxCells() const;
  void BringBoxesIntoSight();  // those behind what the player has built
  void RemoveBoxesWithoutGift();
  void Take(const Gifts& gifts, Ref<Object> cells);
  void SetLetters(const Repeated<ws::SendGiftInfo>& letters);
  void TellOfLetter() const;  // the newest
  void OnLettersChanged();
  Task<> CheckIfInstantiateGiftBoxAsync(MailBoxBubbleType type, std::stop_token stop);

  Gifts gifts_;
  std::array<Spot, std::size(places::kGiftSpots)> spots_;
  Ref<BubbleEmailTip> bubble_;
  std::string currentOpenChestIconPath_;
  StopScope placing_, announcing_;
};

}  // namespace game
