// Raccoons and what guards against them count when client and server are compared.
#include "game/protocol/Game.h"
#include "game/shell/GameManager.h"
#include "game/social/CropStealingModule.h"
#include "game/social/PropItemModule.h"
#include "game/social/cropsteal/PropItem.h"
#include "server/features/Raccoons.h"
#include "server/features/Snapshot.h"
#include "tests/FeatureFixture.h"

namespace game {
namespace {

using enum CropStealingState;

// A theft may still be recorded as Stealing after its end, so the clock decides. With an end of
// 100, the moment 99 gives Stealing and 100 already gives Success. Other states pass unchanged.
int StateNow(const server::Theft& theft) {
  return int(theft.state == Stealing && theft.end <= server::Now() ? Success : theft.state);
}

const FeatureFixture kStealing({
    .ofClient =
        [](Facts& facts) {
          const CropStealingModule& stealing = GameManager::CropStealingModule();
          // The client's state also goes through a function instead of being read from the
          // message, as the server's goes through StateNow. Comparing a raw value with a
          // worked-out one would show false differences.
          for (const ws::NpcStealDataWithSelf& own : stealing.SelfNpcStealDataWithList()) {
            const ws::NpcStealData& theft = own.selfnpcstealdata();
            facts.Add("raccoon {} at {} state {}", theft.npcid(), theft.productid(),
                      int(CropStealingModule::GetNpcStealDataWithNpcForNpc(theft)));
          }
          for (const ws::NpcStealData& theft : stealing.OtherNpcStealDataList())
            facts.Add("intruder at {} state {}", theft.productid(),
                      int(CropStealingModule::GetNpcStealDataWithNpcForNpc(theft)));
          facts.Add("thefts left {}", stealing.StealRemainCount());
          for (const auto& [plot, props] : GameManager::PropItemModule().PropItemDictionary())
            for (const Ref<PropItem>& prop : props)
              facts.Add("plot {} guarded by {} for {}", plot, prop->GetPropsInfo().propsid(),
                        prop->GetPropsInfo().leftdefense());
        },
    .ofServer =
        [](server::Player& player, Facts& facts) {
          const auto& out = player.Get<server::Raccoons>().out;
          // `out` holds only raccoons that are away, numbered from 1. The others get a line with
          // product 0 and Idle: of three raccoons with only number 2 out, 1 and 3 are written so.
          for (int number = 1; number <= server::CountRaccoons(player); ++number) {
            const bool isOut = out.contains(number);
            facts.Add("raccoon {} at {} state {}", number, isOut ? out.at(number).product : 0,
                      isOut ? StateNow(out.at(number)) : int(Idle));
          }
          for (const auto& [product, theft] : player.Get<server::Intruders>().thefts)
            facts.Add("intruder at {} state {}", product, StateNow(theft));
          facts.Add("thefts left {}", server::TheftsLeft(player));
          // The guards are read from the snapshot message, which gives the same `propsid` and
          // `leftdefense` fields as the client's props. A plot with several props yields a line
          // for each.
          const ws::GetUserAssetResp state = server::TakeSnapshot(player);
          for (const auto& [plot, mount] : state.unitmount())
            for (const ws::PropsInfo& prop : mount.propslist())
              facts.Add("plot {} guarded by {} for {}", plot, prop.propsid(), prop.leftdefense());
        },
});

}  // namespace
}  // namespace game
