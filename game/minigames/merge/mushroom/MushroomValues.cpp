/*
 * Turns the server's key and value pairs into the mushroom game's bed, handbook, equipment and
 * day's count, and sends changes back the same way. Loading reads the tables, sends what is
 * pending and asks for the values; the answer goes through SaveMushroomData, which hands it to the
 * rules. Until a full answer has come, SyncMushroomData holds everything back. Sweeps gather here
 * until they are sent, and PayOut keeps their gold until ShowPayment can show it as coins. A
 * refusal takes the other way: harvests are dropped and all values are asked for again.
 */
#include "game/minigames/merge/mushroom/MushroomValues.h"

#include "engine/core/EventBus.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "engine/core/Numbers.h"
#include "engine/core/Run.h"
#include "game/config/language/LanguageHelper.h"
#include "game/items/CloverChestAnimDialog.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/merge/mushroom/EquipmentManager.h"
#include "game/minigames/merge/mushroom/GameLogicController.h"
#include "game/net/Underway.h"
#include "game/player/NewPlayerData.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/bars/ResourceBar.h"
#include "game/protocol/game/minigames.pb.h"
#include "game/rules/ItemIds.h"
#include "game/rules/MushroomOffers.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

constexpr GameModuleId kMushroomHouse = GameModuleId::Mushroom;
constexpr int kSlots = 27, kKinds = 11;
constexpr std::string_view kSlot = "slot", kHandbook = "Handbook", kEquipment = "Equipment";
constexpr const char *kWiltCountdown = "WiltCountdown", *kRewardCount = "RewardCount", *kMarks = "Row",
                     *kSweep = "Sweep";

// Joins type and number without a separator, so place 12 is "slot12"; Take splits it again.
std::string KeyOf(std::string_view type, int number) { return fmt::format("{}{}", type, number); }

// What changes without the bed: the day's harvests, and what the player has bought.
std::vector<std::string> KeysOfToday() {
  // WiltCountdown must stay out of these keys, since SaveMushroomData knows a full answer by it.
  std::vector<std::string> keys{kRewardCount, kMarks};
  for (const EquipmentType type : kEquipmentTypes) keys.push_back(KeyOf(kEquipment, int(type)));
  return keys;
}

template <class T>
bool Read(const std::string& key, const std::string& value, T& record) {
  const std::string error = engine::FromJson(value, record, key);
  if (!error.empty()) LogWarning("mushrooms: {} can't be read {}", key, error);
  return error.empty();
}

// Takes the value when the key is such a type with its number.
template <class T>
bool Take(std::string_view type, const std::string& key, const std::string& value, std::map<int, T>& all) {
  // Once the prefix fits, the key counts as handled, even when its number or value can't be read;
  // otherwise the caller would try it as another type. "slot12" gives 12, and only a readable
  // record is stored.
  if (!key.starts_with(type)) return false;
  const auto number = ParseNumber<int>(std::string_view(key).substr(type.size()));
  T record;
  if (Read(key, value, record) && number) all[*number] = record;
  return true;
}

// Text that is no number leaves the old value in place, so a bad WiltCountdown keeps the last good
// one.
void TakeNumber(const std::string& key, const std::string& value, int& number) {
  if (const auto parsed = ParseNumber<int>(value))
    number = *parsed;
  else
    LogWarning("mushrooms: {} is no number: {}", key, value);
}

// Of the last sweep only its number matters here: AddSweep counts on from it, so after 7 comes 8.
int NumberOf(const std::string& sweep) {
  MushroomSweep last;
  Read(kSweep, sweep, last);
  return last.Number;
}

// Places and Kinds run in parallel, as AddSweep fills them. A sweep doesn't store what each
// mushroom is worth, so that is looked up in the tables again.
std::vector<MushroomPath::Step> PathOf(const MushroomSweep& sweep) {
  std::vector<MushroomPath::Step> path;
  for (size_t step = 0; step < sweep.Places.size(); ++step) {
    const int kind = sweep.Kinds[step];
    path.push_back({sweep.Places[step], kind, Run::Get<MushRoomConfDataManager>().FindMushroom(kind)->Value});
  }
  return path;
}

struct Rarity {
  engine::Color name, shadow;
};
const Rarity& RarityOf(int rarity) {
  static const Rarity kRarities[] = {{{0.2196f, 0.5843f, 0.1607f, 1}, {0.698f, 0.8313f, 0.6784f, 1}},
                                     {{0.0313f, 0.5098f, 0.7803f, 1}, {0.6784f, 0.8274f, 0.8705f, 1}},
                                     {{0.2823f, 0.4352f, 0.7921f, 1}, {0.647f, 0.7176f, 0.8784f, 1}},
                                     {{0.5725f, 0.2941f, 0.8117f, 1}, {0.7921f, 0.6941f, 0.8784f, 1}},
                                     {{0.745f, 0.1882f, 0.2823f, 1}, {0.8549f, 0.6588f, 0.6901f, 1}}};
  // Rarities 1 to 5 use entries 0 to 4, and whatever lies outside, 0 and negatives too, uses the
  // last: 2 gives entry 1, 7 gives entry 4.
  return kRarities[rarity >= 1 && rarity <= 5 ? rarity - 1 : 4];
}

}  // namespace

// --- Loading ---

void MushroomValues::LoadMushroomData() {
  // The tables have to be there before an answer comes, because PathOf takes the worth of each
  // kind from them.
  InitMushroomDataByConf();
  SyncMushroomData();  // what comes back is then as new as what is here
  SendGetMushroomDataData();
}

void MushroomValues::SendGetMushroomDataData() {
  std::vector<std::string> keys = KeysOfToday();
  keys.insert(keys.end(), {kWiltCountdown, kSweep});
  for (int slot = 0; slot < kSlots; ++slot) keys.push_back(KeyOf(kSlot, slot));
  for (int kind = 0; kind < kKinds; ++kind) keys.push_back(KeyOf(kHandbook, kind));
  PlayValues::SendGetGameplayData(kMushroomHouse, keys);
}

void MushroomValues::SendGetMushroomRewardCount() {
  PlayValues::SendGetGameplayData(kMushroomHouse, KeysOfToday());
}

// Handles both answers. A full one replaces the handbook, and the rules start over from it; a
// partial one renews the day's count, the marks and the equipment, and the rules merely advance.
void MushroomValues::SaveMushroomData(const PlayPairs& values) {
  const bool isAll = PlayValues::Find(values, kWiltCountdown) != nullptr;
  if (isAll) {
    handbookDic.clear();
    sweeps_.clear();
  }
  // Reset for both answers, so that a count or marks that are missing or empty in the answer mean
  // none today.
  marks = {};
  rewardCount = 0;
  std::map<int, int> equipment;
  for (const auto& [key, value] : values) {
    // An empty value is passed over, so a place keeps the record that it has here.
    if (value.empty()) continue;
    if (key == kWiltCountdown)
      TakeNumber(key, value, wiltCountdown);
    else if (key == kRewardCount)
      TakeNumber(key, value, rewardCount);
    else if (key == kMarks)
      Read(key, value, marks);
    else if (key == kSweep)
      lastSweep_ = NumberOf(value);
    else if (!Take(kSlot, key, value, mushroomSavedDataDic) && !Take(kEquipment, key, value, equipment))
      Take(kHandbook, key, value, handbookDic);
  }
  Run::Get<EquipmentManager>().Init(std::move(equipment));
  // Must wait for the end of the loop, since RewardCount may come after the marks.
  if (rewardCount == 0) marks.BeginDay();
  auto& rules = Run::Get<GameLogicController>();
  // The server will pay for these, up to the day's limit, as soon as it hears of them.
  for (const MushroomSweep& sweep : sweeps_) {
    // Only as many steps count as the limit still allows. With a limit of 30 and 28 paid, a path
    // of 5 is cut to 2 and the count becomes 30; the next sweep then adds nothing. After a full
    // answer sweeps_ is empty and nothing is added.
    std::vector<MushroomPath::Step> path = PathOf(sweep);
    path.resize(size_t(std::clamp(rules.GetRewardLimit() - rewardCount, 0, int(path.size()))));
    marks.Sweep(path);
    rewardCount += int(path.size());
  }
  if (isAll) {
    // True only for the first full answer, or the first one after a refusal. On a later reload the
    // gold that waits for ShowPayment is kept.
    if (!std::exchange(isMushroomLoaded, true)) DropHarvests();
    rules.Init(*this);
  } else {
    rules.Advance();  // a new day may have begun, and what has rested grows
  }
  // Published last, so that listeners find the values and the rules already up to date.
  Publish(RefreshGamePlayData{});
}

void MushroomValues::InitMushroomDataByConf() {
  try {
    Run::Get<MushRoomConfDataManager>().LoadAllConfig(GameTables::ConfigPath(kMushroomHouse));
  } catch (const std::runtime_error& error) {
    // A table that can't be read is logged, and LoadMushroomData still goes on to ask the server.
    LogError("mushrooms: {}", error.what());
  }
}

// --- Changes ---

void MushroomValues::UpdateMushroomData(const std::vector<MushroomSavedData>& slots) {
  std::vector<DataAction> changes;
  for (const MushroomSavedData& slot : slots) {
    // Our copy changes first, so that a later SyncMushroomData sends the same record and not an
    // older one.
    mushroomSavedDataDic[slot.SlotId] = slot;
    changes.push_back({PlayDataAction::Set, KeyOf(kSlot, slot.SlotId), engine::ToJson(slot)});
  }
  Send(changes);
}

// The sweep only waits in sweeps_ until SyncMushroomData sends it. Its number is one above the
// last known, and the gold comes from the marks, which change at once.
int MushroomValues::AddSweep(const std::vector<MushroomPath::Step>& path) {
  MushroomSweep& sweep = sweeps_.emplace_back(MushroomSweep{.Number = ++lastSweep_});
  for (const MushroomPath::Step& step : path) {
    sweep.Places.push_back(step.place);
    sweep.Kinds.push_back(step.kind);
  }
  return marks.Sweep(path);
}

void MushroomValues::UpdateWiltCountdown() { wiltCountdown = DateUtil::NewDate(); }

bool MushroomValues::HasMushroomReward() {
  const auto& rules = Run::Get<GameLogicController>();
  if (!rules.HasBed())
    return GameManager::PlayerData().Level() >= GuideModule::GetGuideUnlockLevel(GuideTypeMushroom);
  return rules.IsCanReward() && !rules.IsGrowing();
}

void MushroomValues::SyncMushroomData() {
  // On an early return the sweeps stay in the list and go with a later call. HasSavedData keeps a
  // player without a bed from sending one.
  if (!isMushroomLoaded || !HasSavedData() || !Run::Get<Situation>().isGetGameConfigResp) return;
  std::vector<DataAction> changes;
  // The exchange empties the list as it is read, so no sweep is sent twice. All sweeps share one
  // key and differ by their Number, and they stand before the places that they have changed.
  for (const MushroomSweep& sweep : std::exchange(sweeps_, {}))
    changes.push_back({PlayDataAction::Set, kSweep, engine::ToJson(sweep)});
  for (const auto& [slot, data] : mushroomSavedDataDic)
    changes.push_back({PlayDataAction::Set, KeyOf(kSlot, slot), engine::ToJson(data)});
  for (const auto& [kind, entry] : handbookDic)
    changes.push_back({PlayDataAction::Set, KeyOf(kHandbook, kind), engine::ToJson(entry)});
  changes.push_back({PlayDataAction::Set, kRewardCount, std::to_string(rewardCount)});
  changes.push_back({PlayDataAction::Set, kWiltCountdown, std::to_string(wiltCountdown)});
  Send(changes);
}

int MushroomValues::CoinsOf(int gold) { return CoinsForGold(GameManager::PlayerData().Level(), gold); }

void MushroomValues::PayOut(int gold) {
  // The hold is taken before anything is sent. Without gold an earlier hold stays as it is, and
  // the values are sent all the same.
  if (gold > 0) payment_ = Run::Get<ResourceAnimController>().handingOver.Take();
  // Gold adds up over several visits: 30 and then 20 are shown as one payment of 50.
  gold_ += gold;
  SyncMushroomData();
}

void MushroomValues::RollBackMushrooms(const ws::PlayDataActionReq& refused) {
  const auto isHarvest = [](const ws::DataAction& change) { return change.key() == kSweep; };
  // Has to be asked before DropHarvests empties sweeps_. Harvests count whether they were in the
  // refused request or are still unsent.
  if (!sweeps_.empty() || std::ranges::any_of(refused.dataactionlist(), isHarvest)) Toast("mushroom_refused");
  DropHarvests();
  // This also stops SyncMushroomData, so nothing built on the refused values is sent before the
  // full answer comes.
  isMushroomLoaded = false;  // asked for until they come
  SendGetMushroomDataData();
}

void MushroomValues::DropHarvests() {
  sweeps_.clear();
  gold_ = 0;
  payment_ = {};
  auto& items = Run::Get<ItemManager>();
  // Adding the negative of the count brings it to zero: 12 items get -12.
  items.AddItem(-items.GetItemNum());
}

void MushroomValues::ShowPayment() {
  // While such a request is still on its way the gold stays, and a later call shows it.
  if (gold_ == 0 || Underway::Has("gameplay.data.action")) return;
  // Gold becomes coins only now, at the player's present level. Setting it to 0 keeps a second
  // call from showing it again.
  const int coins = CoinsOf(std::exchange(gold_, 0));
  // Equipment was paid with coins that the purse has never shown.
  if (auto* purse = Run::Get<ResourceAnimController>().GetResourceBar(ResourceNumberBarType::CoinBar))
    purse->ShowWithout(coins);
  CloverChestAnimDialog::ShowDialog({.rewardList = {{kCoinKey, coins}},
                                     .isBoxEnabled = false,
                                     .title = LanguageHelper::Text("mushroom_gift")});
  payment_ = {};
}

// The changes of both UpdateMushroomData for several places and SyncMushroomData leave through
// here, so an override receives them all; requests for values don't pass this way.
void MushroomValues::Send(const std::vector<DataAction>& changes) {
  PlayValues::SendChangeData(kMushroomHouse, changes);
}

// --- Looks ---

engine::Color MushroomValues::GetNameColorByRarity(int rarity) { return RarityOf(rarity).name; }
engine::Color MushroomValues::GetShadowColorByRarity(int rarity) { return RarityOf(rarity).shadow; }
std::string MushroomValues::GetBgPathByRarity(int rarity) {
  // Follows the same range as RarityOf, so that panel and colours agree: 3 gives panel 3, while 0
  // and 9 give panel 5.
  return fmt::format("Assets/halcyraartresource/UI/MushRoom/Sprite/MushRoom/Mushroom_Panel_{}.png",
                     rarity >= 1 && rarity <= 5 ? rarity : 5);
}

}  // namespace game
