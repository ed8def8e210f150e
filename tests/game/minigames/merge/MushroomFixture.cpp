// What both sides know of the mushroom bed.
#include "engine/core/Json.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/merge/mushroom/EquipmentManager.h"
#include "game/shell/GameManager.h"
#include "server/features/PlayData.h"
#include "tests/FeatureFixture.h"

namespace {

// Tells the state of the mushroom game as lines of facts, once from the client's live hub and
// equipment and once from the values the server has saved for the player. Both sides word their
// lines alike so that the lists can be compared; a line changed on one side must change on the
// other.
void AddKind(Facts& facts, const game::HandbookSavedData& entry) {
  facts.Add("mushroom {}: {} picked", entry.MushroomId, entry.Num);
}

const FeatureFixture kMushrooms({
    .ofClient =
        [](Facts& facts) {
          const game::CollectModule& hub = game::GameManager::CollectModule();
          facts.Add("mushrooms paid today {}", hub.rewardCount);
          for (const auto& [kind, entry] : hub.handbookDic) AddKind(facts, entry);
          for (const game::EquipmentType type : game::kEquipmentTypes)
            facts.Add("mushroom equipment {} at {}", int(type),
                      game::Run::Get<game::EquipmentManager>().GetEquipmentLevelByEquipmentType(type));
        },
    .ofServer =
        [](server::Player& player, Facts& facts) {
          facts.Add("mushrooms paid today {}", server::PlayNumber(player, 5, "RewardCount"));
          // A saved number below 1 is told as 1, the level at which the client starts its
          // equipment.
          for (const game::EquipmentType type : game::kEquipmentTypes)
            facts.Add("mushroom equipment {} at {}", int(type),
                      std::max(1, server::PlayNumber(player, 5, fmt::format("Equipment{}", int(type)))));
          for (const auto& [key, value] : server::PlayValuesOf(player, 5)) {
            game::HandbookSavedData entry;
            // FromJson returns an empty text on success, so saved values of other keys or with
            // broken contents are left out.
            if (key.starts_with("Handbook") && engine::FromJson(value, entry).empty()) AddKind(facts, entry);
          }
        },
});

}  // namespace
