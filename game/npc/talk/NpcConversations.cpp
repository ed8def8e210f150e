/*
 * Takes in the conversations that the server pushes, keeps the latest for each speaker until it is
 * finished, and has the fairy wait at the city hall with hers. A push that passes the filters goes
 * into three maps (first line, words, single lines) and is then made known by a dialog, a tip or
 * the fairy herself. The fairy's pushes are also written to the device, from where
 * CreateTipMessageBubble reads them back. Finishing a conversation moves its words into `heard_`,
 * against which later pushes are checked.
 */
#include "game/npc/talk/NpcConversations.h"

#include <google/protobuf/util/json_util.h>

#include "engine/core/EventBus.h"
#include "engine/core/Json.h"
#include "engine/core/JsonValue.h"
#include "engine/core/Lookup.h"
#include "engine/core/Scheduler.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/UserBaseConfig.h"
#include "game/map/UserResourceManager.h"
#include "game/net/Underway.h"
#include "game/net/WebsocketClient.h"
#include "game/npc/talk/NpcInteractChatDialog.h"
#include "game/npc/talk/NpcTips.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/world/Construction.h"
#include "game/shell/GameManager.h"
#include "game/shell/LocalDataModule.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/PushUpdateTask.h"
#include "game/tasks/tutorial/BubbleGuideTip.h"
#include "game/ui/UIModule.h"

namespace game {
namespace {

constexpr std::string_view kPushNpcDialogDataKey = "PushNpcDialogData";
constexpr int kRatingLine = 110;
constexpr Vec3 kCityHallBuildOffset(-2, 0, -6);

// The device has "NpcId" where the protocol says "npcId".
JsonValue Respell(const JsonValue& json, int (*firstLetter)(int)) {
  // The copy serves plain values, which are returned as they are; lists and objects are rebuilt
  // from the inside out.
  JsonValue respelled = json;
  if (json.IsList()) {
    respelled = JsonValue::List{};
    for (const JsonValue& item : json.Items()) respelled.Add(Respell(item, firstLetter));
  } else if (json.IsObject()) {
    respelled = JsonValue::Object{};
    for (auto [name, value] : json.Members()) {
      name[0] = char(firstLetter(name[0]));
      respelled.Append(name, Respell(value, firstLetter));
    }
  }
  return respelled;
}

// Text that can't be parsed becomes "", which GetAngelDialogData takes for nothing kept.
std::string Respell(const std::string& text, int (*firstLetter)(int)) {
  JsonValue json;
  return FromJson(text, json).empty() ? ToJson(Respell(json, firstLetter)) : "";
}

void SaveAngelDialogData(const ws::PushNpcDialogData& push) {
  std::string json;
  if (google::protobuf::util::MessageToJsonString(push, &json).ok())
    GameManager::LocalDataModule().SetUserStringLocalData(kPushNpcDialogDataKey, Respell(json, std::toupper));
}

// None when nothing is kept or when it can't be read as a push any more, so callers needn't tell
// the two apart.
std::optional<ws::PushNpcDialogData> GetAngelDialogData() {
  const std::string json =
      Respell(GameManager::LocalDataModule().GetUserStringLocalData(kPushNpcDialogDataKey), std::tolower);
  ws::PushNpcDialogData push;
  if (json.empty() || !google::protobuf::util::JsonStringToMessage(json, &push).ok()) return {};
  return push;
}

// Without what changes from one offer of the same conversation to the next, such as the island's beauty.
std::string WordsOf(ws::PushNpcDialogData push) {
  // `push` is a copy, so the caller's parameters survive. Two offers that differ only in a
  // parameter, say "120" and "135", give the same bytes here.
  for (ws::NpcDialogData& line : *push.mutable_npcdialoglist()) line.clear_params();
  return push.SerializeAsString();
}

// That the fairy gives the island.
std::string GradeIn(const ws::NpcDialogData& line) { return line.params().size() > 1 ? line.params(1) : ""; }

// She comes for what the player has just put up, perhaps far from the city hall: the view goes there as soon
// as their hands are free.
void LeadTo(Ref<Object> angel) {
  // This may run much later, when the fairy has already been sent away; hence the Ref and the
  // check.
  const auto look = [angel] {
    if (angel) Run::Get<CameraPerspective>().FocusCameraOnGameObject(*angel);
  };
  GameManager::UIModule().ShowModuleDialogOrCache({"FairyHasCome", look});
}

}  // namespace

void NpcConversations::OnReceiveNpcDialogData(const ws::PushNpcDialogData& push) {
  // What the fairy was asked to say is told only once.
  if (push.npcid() != kAngelDirectChatId && !Underway::IsCurrent()) return;
  if (push.npcid() == kAngelChatId && push.npcdialoglist().empty()) return SendAngelAway();
  if (push.npcid() == kVillagerChatId || push.npcdialoglist().empty() || heard_.contains(WordsOf(push)))
    return;
  // The old grade has to be read before SavePushNpcDialogData, which may overwrite this very line.
  // It is still there after a finished conversation, as `lines_` is not cleared with `waiting_`.
  const ws::NpcDialogData* before = GetDialogData(push.npcid(), kRatingLine);
  const std::string lastGrade = before ? GradeIn(*before) : "";
  SavePushNpcDialogData(push);
  // The dialog fetches its first line from `waiting_`, so it can be shown only once the push is
  // saved.
  if (push.npcid() == kAngelDirectChatId) return NpcInteractChatDialog::ShowDialog(push.npcid());
  if (push.npcid() != kAngelChatId)
    return NpcTips::PushNpcTipMessages(push.npcid(), {}, NpcTipKind::NpcTipChat);
  SaveAngelDialogData(push);
  // Until the scene has loaded the push is only stored, in memory and on the device.
  if (!GameManager::InitGameModule().isLoadCompleted) return;
  CreateTipMessageBubble();
  // From grade "B" to "B" the view stays where it is; from "B" to "A" it goes to her. Without an
  // earlier line the old grade is "", so any grade counts as new.
  if (GradeIn(push.npcdialoglist(0)) != lastGrade) LeadTo(angel_);
}

void NpcConversations::SavePushNpcDialogData(const ws::PushNpcDialogData& push) {
  if (push.npcdialoglist().empty()) return;
  // Replaces what the speaker had waiting. Lines of earlier conversations stay in `lines_` until
  // one with the same speaker and number overwrites them.
  waiting_[push.npcid()] = {DateUtil::NewDate(), push.npcdialoglist(0)};
  words_[push.npcid()] = WordsOf(push);
  for (const ws::NpcDialogData& line : push.npcdialoglist())
    lines_[{push.npcid(), line.conversationid()}] = line;
}

void NpcConversations::CreateTipMessageBubble() {
  // Makes repeated calls harmless: there is one fairy at most, and she goes before another comes.
  if (angel_) return;
  // What the device holds takes the place of what is waiting. Once the talk has begun the copy is
  // deleted, so a conversation already heard isn't brought back here.
  if (const auto kept = GetAngelDialogData()) SavePushNpcDialogData(*kept);
  const std::vector<Object*> halls =
      GameManager::UserResourceManager().GetConstructionAssets(int(SpecialBuildingUnitId::CityHall));
  if (!CheckHasDialogData(kAngelChatId) || !GetDialogData(kAngelChatId, kRatingLine) || halls.empty()) return;
  angel_ =
      Construction::InstantiateAngle(halls.front()->Position() + kCityHallBuildOffset,
                                     {.key = "Decorative_item_rating_tips", .confType = SoftGuideType::Angel},
                                     [this] { Forget(TalkWithAngel(Run::Get<GameManager>().SignInToken())); })
          ->object;
  // Her bubble is entered like any other person's, so that GetNpcIdAndBubbleDic lists her as well.
  if (const auto* words = BubbleGuideTip::On(*angel_)) SetNpcBubble(kAngelChatId, *words->object);
  Publish(PushUpdateTask{{TaskType::NpcConversationTask}});
}

// She stays beside her words, also while the player takes her present.
Task<> NpcConversations::TalkWithAngel(std::stop_token stop) {
  BubbleGuideTip::DestroyGuideBubble(*angel_);
  NpcInteractChatDialog::ShowDialog(kAngelChatId);
  if (angel_) Run::Get<CameraPerspective>().KeepInSight(*angel_);
  // Waits for all dialogs, not just the conversation, since the present is shown in one of its
  // own.
  co_await WaitUntil([] { return !GameManager::UIModule().HasDialogOpen(); }, stop);
  // She must be gone before the next call, which returns at once while `angel_` is set.
  if (angel_) angel_->DestroyNow();
  CreateTipMessageBubble();  // she may have more to say by now
}

// The player has heard her on another device.
void NpcConversations::SendAngelAway() {
  waiting_.erase(kAngelChatId);
  if (angel_) angel_->Destroy();
  // Without this CreateTipMessageBubble would read the conversation back from the device and she
  // would return.
  RemoveAngelDialogData();
}

const NpcChatDialogData* NpcConversations::GetFirstDialogData(int avatarId) const {
  return FindValue(waiting_, avatarId);
}

const ws::NpcDialogData* NpcConversations::GetDialogData(int avatarId, int conversationId) const {
  return FindValue(lines_, {avatarId, conversationId});
}

void NpcConversations::ClearDialogDataForNpc(int avatarId, const NpcChatDialogData& finished) {
  // By its first line, not by its time: the server may have repeated this very one meanwhile.
  const NpcChatDialogData* stored = GetFirstDialogData(avatarId);
  // Compares the whole first line, parameters included. If it differs, a newer conversation is
  // waiting and must stay.
  if (!stored || stored->dialogData.SerializeAsString() != finished.dialogData.SerializeAsString()) return;
  // The words of the whole offer, not just its first line, so that OnReceiveNpcDialogData knows it
  // when it is sent again.
  heard_.insert(words_[avatarId]);
  waiting_.erase(avatarId);
}

void NpcConversations::RemoveAngelDialogData() {
  GameManager::LocalDataModule().DeleteUserLocalData(kPushNpcDialogDataKey);
  // The fairy's task depends on what is waiting, so the tasks are told of it here as they are when
  // she comes.
  Publish(PushUpdateTask{{TaskType::NpcConversationTask}});
}

Phrase NpcConversations::GetDecorationGradeText(std::string_view grade) {
  return LanguageHelper::Text(fmt::format("Decoration_grade_{}", grade));
}

void NpcConversations::SendNpcTriggerDialog(int npcId) {
  WebsocketClient::SendEvent("npc.trigger.dialog", ws::NpcTriggerDialogReq({.npcid = npcId}));
}

void NpcConversations::SendReceiveGiftRequest(int npcId, int conversationId) {
  WebsocketClient::SendEvent("npc.dialog.reward",
                             ws::NpcGetDialogRwdReq({.npcid = npcId, .conversationid = conversationId}));
}

std::map<int, Ref<Object>> NpcConversations::GetNpcIdAndBubbleDic() const {
  std::map<int, Ref<Object>> shown = invitations_;
  // A bubble can be destroyed without RemoveNpcBubble; its Ref is then null. Such entries are
  // dropped from the copy only.
  std::erase_if(shown, [](const auto& entry) { return !entry.second; });
  return shown;
}

Object* NpcConversations::GetNpcBubble(int avatarId) const { return ValueOr(invitations_, avatarId); }

}  // namespace game
