/*
 * Lets players make the decorations of a running event in a factory, and records each decoration
 * they have owned in a handbook. The factory keeps a count for each decoration of one event, and
 * BeginDecoration checks it before it fills the slot. The handbook grows by comparison: EnterOwned
 * looks at what stands on the island or lies in the store and adds what isn't listed yet.
 * CompletePages then reports progress when pages have become full. Both the snapshot and the deed
 * of placing something lead through EnterOwned.
 */
#include "server/features/Decorations.h"

#include <set>

#include "engine/core/Run.h"
#include "game/protocol/game/island.pb.h"
#include "game/protocol/game/production.pb.h"
#include "game/protocol/game/session.pb.h"
#include "game/rules/NetWorkErrorCode.h"
#include "server/content/Content.h"
#include "server/features/Achievements.h"
#include "server/features/Features.h"
#include "server/features/Gates.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Rewards.h"

namespace server {
namespace {

using game::NetWorkErrorCode;

// --- The factory ---

struct DecorationsMade {
  // The event that the counts belong to; 0 until the player has begun a first decoration.
  int event = 0;
  std::map<int, int> counts;  // by decoration
  FIELDS(event, counts)
};

void TellCounts(Player& player) {
  const DecorationsMade& made = player.Get<DecorationsMade>();
  const game::ActivityProductDetailList* event = Data().decorationFactory.RunningAt(Now());
  ws::PushBuildActivityInfo info;
  // Counts of an earlier event are left out, so after it the player gets an empty message.
  if (event && event->id == made.event)
    info.mutable_productcount()->insert(made.counts.begin(), made.counts.end());
  if (made.event != 0) player.Push("game.build.activity.info", info);
}

// --- The handbook ---

struct Handbook {
  std::vector<int> units;  // in the order in which they came
  int onFullPages = 0;     // so many of them
  FIELDS(units, onFullPages)
};

const auto& AllDecorations() { return Data().buildings.buildingDetailV2.decorationExtInfo; }

// A page is full once each decoration of its theme is in the handbook, and what counts is the
// decorations on full pages. If a page of 4 is full and one of 6 follows, the sum goes from 4 to
// 10 and the deed reports 6.
void CompletePages(Player& player) {
  constexpr int kNoPage = 0, kCollectorsMedal = 11;
  const Handbook& handbook = player.Get<Handbook>();
  std::map<int, int> pieces;  // by page
  // Page 0 is lacking from the start, so that its decorations never count as a full page.
  std::set<int> lacking{kNoPage};
  for (const auto& [unit, about] : AllDecorations()) {
    ++pieces[about.themeType];
    if (std::ranges::count(handbook.units, unit) == 0) lacking.insert(about.themeType);
  }
  int onFullPages = 0;
  for (const auto& [page, count] : pieces)
    if (!lacking.contains(page)) onFullPages += count;
  const int more = onFullPages - handbook.onFullPages;
  // New decorations in the content can make a full page incomplete again. The sum then falls, but
  // the stored one stays, so that the same pieces aren't reported twice.
  if (more <= 0) return;
  // The medal counted whole pages once.
  if (handbook.onFullPages == 0) player.Edit<Achievements>().counts.erase(kCollectorsMedal);
  // Stored before the deed is reported, so that a handler that leads back here finds nothing more
  // to report.
  player.Edit<Handbook>().onFullPages = onFullPages;
  Did(player, {Verb::Completed, 0, more});
}

// False when there is nothing new.
bool EnterOwned(Player& player) {
  const Island& island = player.Get<Island>();
  std::set<int> owned;
  for (const auto& [id, building] : island.buildings) owned.insert(building.unit);
  for (const auto& [unit, count] : island.store) {
    if (count > 0) owned.insert(unit);
  }
  for (const int unit : player.Get<Handbook>().units) owned.erase(unit);
  // The island and the store hold other things too; only what the content lists as a decoration
  // goes into the handbook.
  std::erase_if(owned, [](int unit) { return !AllDecorations().contains(unit); });
  for (const int unit : owned) player.Edit<Handbook>().units.push_back(unit);
  // This runs even when nothing is new, because a change in the content can also complete a page.
  CompletePages(player);
  return !owned.empty();
}

void AddHandbook(Player& player, ws::GetUserAssetResp& state) {
  // The result doesn't matter here, as the whole list is sent anyway; the call makes sure that it
  // is up to date.
  EnterOwned(player);
  for (const int unit : player.Get<Handbook>().units) state.add_unlockdecoration(unit);
}

void OnDeeds(Player& player, DeedList deeds) {
  if (CountDeeds(deeds, {Verb::Placed}) > 0) UpdateHandbook(player);
}

}  // namespace

void BeginDecoration(Player& player, game::UserProduct& factory, int decoration) {
  if (!HasPassed(player, Gate::DecorationFactory))
    throw Refusal{NetWorkErrorCode::ErrUnlock, "the factory needs a higher level"};
  const game::ActivityProductDetailList* event = Data().decorationFactory.RunningAt(Now());
  const game::ActivityProductDetailItem* item = event ? event->Find(decoration) : nullptr;
  if (!item) throw Refusal{NetWorkErrorCode::ParamError, fmt::format("{} isn't made now", decoration)};
  // Only the first slot is used, and there must be one: front() of an empty list is undefined.
  game::ProductSlot& slot = factory.output.front();
  if (slot.state != game::SlotStatus::Empty)
    throw Refusal{NetWorkErrorCode::StateError, "the factory is busy"};

  DecorationsMade& made = player.Edit<DecorationsMade>();
  // The first decoration of another event starts all counts afresh.
  if (made.event != event->id) made = {event->id};
  if (++made.counts[decoration] > item->limit)
    throw Refusal{NetWorkErrorCode::StateError,
                  fmt::format("no more than {} of {}", item->limit, decoration)};
  PayItems(player, Sum(item->costs));
  slot.itemId = decoration;
  slot.state = game::SlotStatus::InProduct;
  slot.finishTime = Now() + item->buildTime;
  TellCounts(player);
}

void CollectDecoration(Player& player, int decoration) {
  const game::ActivityProductDetailItem* item = Data().decorationFactory.Find(decoration);
  // When the factory's data has no entry for the decoration, the player gets one of the decoration
  // itself.
  GiveRewards(player, item ? item->rewards : std::vector<ItemConf>{{decoration, 1}});
}

// Each building counts, so two of a kind add twice, while what lies in the store adds nothing.
int BeautyOf(Player& player) {
  int beauty = 0;
  for (const auto& [id, building] : player.Get<Island>().buildings)
    if (const auto about = AllDecorations().find(building.unit); about != AllDecorations().end())
      beauty += about->second.scores;
  return beauty;
}

void UpdateHandbook(Player& player) {
  if (!EnterOwned(player)) return;
  ws::DecorationHandbookInfo info;
  // The message carries the whole handbook, not just what is new.
  for (const int unit : player.Get<Handbook>().units) info.add_unlockunit(unit);
  player.Push("game.decoration.unlock", info);
}

FEATURE(Decorations) {
  on.StateOf("decoration factory", kDays, TellCounts);
  on.Snapshot(AddHandbook);
  on.Deeds(OnDeeds);
}

}  // namespace server
