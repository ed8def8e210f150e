// Workers and visitors.
#include "game/npc/NpcDevelopmentModule.h"
#include "game/npc/NpcModule.h"
#include "game/npc/NpcSkinModule.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/shell/GameManager.h"
#include "server/content/Content.h"
#include "server/features/Visitors.h"
#include "server/features/Workers.h"
#include "tests/FeatureFixture.h"
#include "tests/game/npc/Villagers.h"

namespace game {
namespace {

// Lets tests compare what client and server know about workers and visitors. Both sides write
// facts as lines of text, so the wording and the order of values must stay alike in
// WorkersOfClient and WorkersOfServer, or equal states would look different. This step runs on the
// server's content and moves the people's feature up to level 99 unless a test holds a WithPeople,
// which keeps villagers out of tests that don't ask for them.
void LockPeople(server::Player&) {
  if (WithPeople::isWanted) return;
  for (server::Feature& feature : Run::Get<server::Content>().features)
    if (feature.module == int(UnlockModuleType::NpcModule)) feature.level = 99;
}

void WorkersOfClient(Facts& facts) {
  const NpcDevelopmentModule& workers = GameManager::NpcDevelopmentModule();
  // The client is asked about each worker that the rules know, and those not yet hired are
  // skipped.
  for (const NpcDetail& detail : server::RulesOfWorkers().GetNpcAllInfo().npcInfo.npcDetail) {
    const int id = detail.id;
    if (!workers.CheckNpcInit(id)) continue;
    facts.Add("worker {}: level {}, target {}, skills {} {}", id, workers.GetNpcLevel(id),
              workers.GetNpcInfoData(id)->targetId, workers.GetSkillLevel(id, SkillType::ReduceTime),
              workers.GetSkillLevel(id, SkillType::PowerUp));
    for (const int piece : IdsOf(GameManager::NpcSkinModule().GetNpcFashionData(id)))
      facts.Add("worker {} wears {}", id, piece);
  }
  // The client's task id is the key under which the server keeps the waiting visitor.
  for (const ws::TaskCommonInfo& task : GameManager::NPCModule().GetNpcTasks())
    facts.Add("visitor {}", task.taskid());
}

void WorkersOfServer(server::Player& player, Facts& facts) {
  for (const auto& [id, worker] : player.Get<server::Workers>().hired) {
    facts.Add("worker {}: level {}, target {}, skills {} {}", id, worker.level, worker.target,
              worker.SkillLevel(SkillType::ReduceTime), worker.SkillLevel(SkillType::PowerUp));
    for (const int piece : worker.worn) facts.Add("worker {} wears {}", id, piece);
  }
  for (const auto& [id, order] : player.Get<server::Visitors>().waiting) facts.Add("visitor {}", id);
}

// Being a constant at namespace scope, it is built when the program starts, and no test has to
// name it.
const FeatureFixture kWorkers({.settle = LockPeople,
                               .ofClient = WorkersOfClient,
                               .ofServer = WorkersOfServer});

}  // namespace
}  // namespace game
