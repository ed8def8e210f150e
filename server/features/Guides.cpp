#include "server/features/Guides.h"

#include "engine/core/Lookup.h"
#include "game/protocol/game/session.pb.h"
#include "game/protocol/game/tasks.pb.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Production.h"

namespace server {
namespace {

constexpr int kBuyCowTime = 205, kBuyBreadTime = 211;

struct Guides {
  bool isKnown = false;  // the player was here before
  std::vector<int> finished;
  std::map<int, int> running;
  std::map<int, int> lessons;  // that each has taken, also when it begins again
  FIELDS(isKnown, finished, running, lessons)
};

// What shows that a player needs a tutorial no more, whether or not the game could tell that it is over.
struct Proof {
  static constexpr auto kSheet = "guide_proofs";
  int guide = 0;
  Deed deed;
  bool isNeeded = false;  // the game says that it is over before it sends what was done, which may get lost
  int left = -1;  // a game::SlotStatus: it isn't over while such a place is left in buildings of that kind
  FIELDS(guide, deed, isNeeded, left)
};

const std::vector<game::GuideData>& AllGuides() { return Data().levels.guideList; }

void Finish(Player& player, int guide) {
  if (std::ranges::count(player.Get<Guides>().finished, guide) == 0)
    player.Edit<Guides>().finished.push_back(guide);
  if (player.Get<Guides>().running.contains(guide)) player.Edit<Guides>().running.erase(guide);
}

// A player from the time before there were tutorials has those of their level behind them.
void AddGuides(Player& player, ws::GetUserAssetResp& state) {
  if (!player.Get<Guides>().isKnown) {
    player.Edit<Guides>().isKnown = true;
    if (const int level = CountItem(player, game::kLevelKey); level > 1) FinishGuides(player, level);
  }
  for (const game::GuideData& guide : AllGuides())
    if (std::ranges::count(player.Get<Guides>().finished, guide.id) == 0)
      state.add_guidelist()->set_module(guide.id);
}

void CheckGuide(int guide) {
  if (!game::FindRow(AllGuides(), &game::GuideData::id, guide))
    throw Refusal{game::NetWorkErrorCode::ParamError, fmt::format("there is no tutorial {}", guide)};
}

void BeginGuide(Player& player, const ws::GuideUserReq& request) {
  CheckGuide(request.module());
  player.Edit<Guides>().running.try_emplace(request.module());
}

void EndGuide(Player& player, const ws::GuideUserFinishReq& request) {
  CheckGuide(request.module());
  const bool mustProve = std::ranges::any_of(
      Rows<Proof>(), [&](const Proof& proof) { return proof.guide == request.module() && proof.isNeeded; });
  if (request.isskip() || !mustProve) Finish(player, request.module());
}

bool IsLeft(Player& player, int unit, int status) {
  const auto& products = EditProducts(player, Now());
  return std::ranges::any_of(player.Get<Island>().buildings, [&](const auto& entry) {
    const auto& [id, building] = entry;
    return building.unit == unit && products.contains(id) && products.at(id).Has(game::SlotStatus(status));
  });
}

void FinishProvenGuides(Player& player, DeedList deeds) {
  for (const Proof& proof : Rows<Proof>())
    for (const Deed& deed : deeds)
      if (CountDeeds({&deed, 1}, proof.deed) > 0 &&
          (proof.left < 0 || !IsLeft(player, deed.where, proof.left)))
        Finish(player, proof.guide);
}

}  // namespace

void FinishGuides(Player& player, int level) {
  player.Edit<Guides>().isKnown = true;
  for (const game::GuideData& guide : AllGuides())
    if (guide.level <= level) Finish(player, guide.id);
}

bool IsInGuide(Player& player, int guide) { return player.Get<Guides>().running.contains(guide); }

bool TakeLesson(Player& player) {
  constexpr int kLessons = 3, kLessonsInAll = 12;
  const std::map<int, int>& taken = player.Get<Guides>().lessons;
  int all = 0;
  for (const auto& [guide, lessons] : taken) all += lessons;
  std::vector<int> teaching;
  for (const auto& [guide, unused] : player.Get<Guides>().running) teaching.push_back(guide);
  // These begin without a word to the server.
  for (const int guide : {kBuyCowTime, kBuyBreadTime})
    if (std::ranges::count(player.Get<Guides>().finished, guide) == 0) teaching.push_back(guide);
  for (const int guide : teaching) {
    if (all >= kLessonsInAll || engine::ValueOr(taken, guide) >= kLessons) continue;
    ++player.Edit<Guides>().lessons[guide];
    return true;
  }
  return false;
}

FEATURE(Guides) {
  Rows<Proof>();
  game.Answer("user.guide.start", BeginGuide);
  game.Answer("user.guide.finish", EndGuide);
  on.Snapshot(AddGuides);
  on.Deeds(FinishProvenGuides);
}

}  // namespace server
