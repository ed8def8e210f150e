// Conversations that are kept on the device, and what people say in passing.
#include <gmock/gmock.h>

#include "game/config/language/LanguageHelper.h"
#include "game/map/UserResourceManager.h"
#include "game/net/WebsocketClient.h"
#include "game/npc/NpcModule.h"
#include "game/player/NewPlayerData.h"
#include "game/protocol/game/island.pb.h"
#include "game/rules/Beauty.h"
#include "game/rules/ItemIds.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/scene/camera/TheCamera.h"
#include "game/shell/GameManager.h"
#include "game/shell/LocalDataModule.h"
#include "game/shell/Reconnection.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/TaskSources.h"
#include "game/ui/UIModule.h"
#include "server/Deeds.h"
#include "server/content/Content.h"
#include "server/features/Decorations.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Workers.h"
#include "tests/TempFolder.h"
#include "tests/Veteran.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

// Arrives on the home island before a test body starts; the arguments go to Farm unchanged. The
// tests below share one rhythm: change the server's state inside realm.Do or send a request, let
// the game play on so that the device hears of it, then ask the device's modules.
struct Listener : Farm {
  explicit Listener(const auto&... farm) : Farm(farm...) {
    EXPECT_TRUE(test.PlayToHome());
    test.Play(2);
  }
  // This asks the device, not the server, so a change on the server shows here only after some
  // play.
  static bool FairyWaits() { return GameManager::NPCModule().CheckHasDialogData(NpcModule::kAngelChatId); }
  using Farm::kStart, Farm::Level, Farm::LookAt, Farm::person, Farm::ServerPlayer, Farm::test;
};

TEST(TalksTest, TheFairyOffersNothingThatWasHeardOnAnotherDevice) {
  const TempFolder folder;
  {
    Listener here(folder, Listener::kStart);
    const int experience = Run::Get<server::Content>().levels.growConfig.levelConfig[8].exp;
    here.test.server.realm.Do([&] { server::GiveItems(here.ServerPlayer(), {{kExpKey, experience}}); });
    here.test.Play(1);
    ASSERT_TRUE(here.FairyWaits());
    const std::string kept = GameManager::LocalDataModule().GetUserStringLocalData("PushNpcDialogData");
    // The raw stored text is searched, so this check depends on there being no blank after the
    // colon.
    EXPECT_NE(kept.find(R"("NpcId":2)"), kept.npos) << kept;
    // Another device has heard the talk to its end, and tells the server. This device still keeps the talk.
    constexpr int kLastLine = 111;
    // Only the server is told here. ClearDialogDataForNpc is left out on purpose, which is why the
    // device still has the talk two lines below; without that the last check of this test would
    // prove nothing.
    NpcModule::SendReceiveGiftRequest(NpcModule::kAngelChatId, kLastLine);
    here.test.Play(1);
    EXPECT_TRUE(here.FairyWaits());
  }
  // The same folder brings back what the first Listener stored. That one has gone out of scope by
  // now, and this one starts 60 later.
  const Listener later(folder, Listener::kStart + 60);
  EXPECT_FALSE(later.FairyWaits());
}

TEST(TalksTest, TheFairysInvitationFoldsOnceItHasBeenRead) {
  Listener here(Listener::Level{8});
  Person& person = here.person;
  GameManager::UIModule().CloseAllDialogs();
  const Object& hall =
      *GameManager::UserResourceManager().GetConstructionAssets(int(SpecialBuildingUnitId::CityHall)).front();
  here.LookAt(hall.Position());
  // Returns a condition that PlayUntil can ask again and again. It owns its path, so it doesn't
  // depend on the string_view it was made from.
  const auto sees = [&](std::string_view part) {
    return [&, path = fmt::format("BubbleGuideTip/{}", part)] { return person.Sees(path); };
  };
  // The text has up to 60 to appear, must still be there 3 later, and must then give way to the
  // clouds within 15.
  ASSERT_TRUE(here.test.PlayUntil(sees("textBubbleObj"), 60));
  here.test.Play(3);
  EXPECT_TRUE(person.Sees("BubbleGuideTip/textBubbleObj"));
  EXPECT_TRUE(here.test.PlayUntil(sees("cloudsObj"), 15)) << "it would hide the roofs behind her";
  here.test.Play(5);
  EXPECT_FALSE(person.Sees("BubbleGuideTip/textBubbleObj"));
  // The folded form must still answer a tap, or the invitation would be lost once it has folded.
  EXPECT_TRUE(person.Tap("BubbleGuideTip/cloudsObj"));
  here.test.Play(1);
  EXPECT_FALSE(GameManager::UIModule().IsIslandInFront()) << "she says what she has come for";
}

TEST(TalksTest, TheFairyComesBackForEachGradeOfBeauty) {
  const TempFolder folder;
  Listener here(folder, Listener::kStart);
  const int experience = Run::Get<server::Content>().levels.growConfig.levelConfig[8].exp;
  here.test.server.realm.Do([&] { server::GiveItems(here.ServerPlayer(), {{kExpKey, experience}}); });
  here.test.Play(1);
  // Plays a whole conversation: clears the talk on the device, asks the server for the gift and
  // returns the talk's second parameter, the grade. The talk is copied because it is read after it
  // was cleared. The pointer is used unchecked, so make sure that FairyWaits() holds before
  // calling this.
  const auto hear = [&] {
    const NpcChatDialogData talk = *GameManager::NPCModule().GetFirstDialogData(NpcModule::kAngelChatId);
    GameManager::NPCModule().ClearDialogDataForNpc(NpcModule::kAngelChatId, talk);
    constexpr int kLastLine = 111;
    NpcModule::SendReceiveGiftRequest(NpcModule::kAngelChatId, kLastLine);
    here.test.Play(1);
    return talk.dialogData.params(1);
  };
  ASSERT_TRUE(here.FairyWaits());
  EXPECT_EQ(hear(), "1");
  EXPECT_FALSE(here.FairyWaits());

  constexpr int kGazebo = 52805;
  const int gems = GameManager::PlayerData().Diamond();
  int64_t gazebo = 0;
  here.test.server.realm.Do([&] {
    server::Player& player = here.ServerPlayer();
    // Raising lastId first gives an id that is new to the island. It is remembered so that this
    // same building can be taken away again.
    gazebo = ++player.Edit<server::Island>().lastId;
    player.Edit<server::Island>().buildings[gazebo] = {.unit = kGazebo, .cell = {60, 0, 60}};
    // The building was written straight into the island's data, so the deed has to be reported
    // separately.
    server::Did(player, {server::Verb::Placed, kGazebo});
  });
  here.test.Play(1);
  ASSERT_TRUE(here.FairyWaits());
  // The gazebo is gone before the talk is heard, yet the gems must come: a grade once reached
  // counts even if the beauty has dropped since.
  here.test.server.realm.Do([&] { here.ServerPlayer().Edit<server::Island>().buildings.erase(gazebo); });
  EXPECT_EQ(hear(), "2");
  EXPECT_GT(GameManager::PlayerData().Diamond(), gems);
  EXPECT_FALSE(here.FairyWaits()) << "until the next grade";

  // Who reaches several grades gets all their gifts on one visit.
  const int before = GameManager::PlayerData().Diamond();
  here.test.server.realm.Do([&] {
    server::Player& player = here.ServerPlayer();
    auto& island = player.Edit<server::Island>();
    // Beauty is worked out anew on every pass, with the gazebos added so far, until it reaches the
    // threshold at index 3. The loop ends only because a gazebo adds beauty. The deed is reported
    // once, after the last one.
    for (int z = 0; server::BeautyOf(player) < kBeautyGrades[3].beauty; z += 4)
      island.buildings[++island.lastId] = {.unit = kGazebo, .cell = {60, 0, z}};
    server::Did(player, {server::Verb::Placed, kGazebo});
  });
  here.test.Play(1);
  ASSERT_TRUE(here.FairyWaits());
  EXPECT_EQ(hear(), "4");
  // Grades count from 1 and the table from 0, so grade "4" is index 3. Grade 2 was paid before the
  // gems were counted, which leaves indexes 2 and 3 to be paid together.
  EXPECT_EQ(GameManager::PlayerData().Diamond(), before + kBeautyGrades[2].gems + kBeautyGrades[3].gems);
  EXPECT_FALSE(here.FairyWaits());
}

TEST(TalksTest, TheFairyKnowsOfEachWayInWhichTheIslandsBeautyChanges) {
  constexpr int kBuild = 1, kSell = 3, kStore = 4, kWoods = 2, kRock = 50805;
  Listener here(Listener::Level{8});
  // The first placing takes its rock from the store, so one has to lie there, and the unlock
  // request names the area entered here.
  here.test.server.realm.Do([&] {
    auto& island = here.ServerPlayer().Edit<server::Island>();
    island.store[kRock] = 1;
    island.areas[kWoods] = {.finish = 1};
  });
  const auto open = [] {
    ws::UnlockRegionReq request;
    request.add_regionidlist(kWoods);
    WebsocketClient::SendEvent("building.confirm.unlock.region", request);
  };
  const auto operate = [](ws::OperateUnitList operation) {
    ws::MultiOperateUnitReq request;
    *request.add_operatelist() = std::move(operation);
    WebsocketClient::SendEvent("resource.unit.multi.operate", request);
  };
  // Finds the rock by the cell that place() puts it on, so the two positions must stay the same.
  // The result is used unchecked: call this only while a rock stands there.
  const auto rock = [&] {
    const auto& buildings = here.ServerPlayer().Get<server::Island>().buildings;
    const auto found =
        std::ranges::find_if(buildings, [](const auto& one) { return one.second.cell == IVec3(31, 0, 48); });
    return uint64_t(found->first);
  };
  const auto place = [&] {
    operate(ws::OperateUnitList({.gridpos = "31,0,48", .optype = kBuild, .unitid = kRock}));
  };
  // The order matters, as each step with the rock needs the one before: out of the store, in, out
  // again, sold. The ids are looked up when a step runs, not when this table is built.
  const std::pair<std::string_view, std::function<void()>> kWays[] = {
      {"an area is opened", open},
      {"out of the store", place},
      {"into the store", [&] { operate(ws::OperateUnitList({.id = rock(), .optype = kStore})); }},
      {"out of it again", place},
      {"sold", [&] { operate(ws::OperateUnitList({.id = rock(), .optype = kSell})); }}};
  // The number is read right after Do, which relies on Do having run the function before it
  // returns.
  const auto beauty = [&] {
    int now = 0;
    here.test.server.realm.Do([&] { now = server::BeautyOf(here.ServerPlayer()); });
    return now;
  };
  for (const auto& [way, go] : kWays) {
    const int before = beauty();
    go();
    here.test.Play(1);
    // A step that left beauty as it was would make the comparison of the talk's number below
    // meaningless.
    EXPECT_NE(beauty(), before) << way;
    const NpcChatDialogData* talk = GameManager::NPCModule().GetFirstDialogData(NpcModule::kAngelChatId);
    ASSERT_TRUE(talk) << way;
    // The first parameter of the waiting talk must follow the server's figure after every step,
    // though nobody has heard the talk in between.
    EXPECT_EQ(talk->dialogData.params(0), std::to_string(beauty())) << way;
  }
}

TEST(TalksTest, ThePlayerSeesTheFairyComeForWhatTheyHaveBuilt) {
  Listener here(Listener::Level{12});
  const Vec3 hall = GameManager::UserResourceManager()
                        .GetConstructionAssets(int(SpecialBuildingUnitId::CityHall))
                        .at(0)
                        ->Position();
  // Asking has a side effect: it closes whatever is open. PlayUntil repeats the question, so
  // windows that open meanwhile are closed too.
  const auto isInView = [&] {
    GameManager::UIModule().CloseAll();  // whatever else the day brings
    return glm::distance(Run::Get<TheCamera>().ViewCenter(), hall) < 12;
  };
  // 30 along both axes is about 42 from the hall, well outside the 12 that count as in view. The
  // camera therefore has to come back by itself.
  here.LookAt(hall + Vec3(-30, 0, 30));
  here.test.Play(4);
  ASSERT_FALSE(isInView());
  here.test.server.realm.Do([&] {
    constexpr int kGazebo = 52805;
    server::PutBuilding(here.ServerPlayer(), kGazebo);
    server::Did(here.ServerPlayer(), {server::Verb::Placed, kGazebo});
  });
  EXPECT_TRUE(here.test.PlayUntil(isInView, 30));
  EXPECT_EQ(TaskSources::NpcWithTip(), NpcModule::kAngelChatId) << "the list of what to do next names her";
  EXPECT_TRUE(TaskSources::Npc(NpcModule::kAngelChatId).figure);
  here.test.Play(1);
  const std::vector<TaskCondition>& hints = GameManager::TaskModule().TaskConditionInfos;
  const auto isHers = [](const TaskCondition& hint) { return TypeOf(hint) == TaskType::NpcConversationTask; };
  EXPECT_LT(std::ranges::find_if(hints, isHers) - hints.begin(), 3) << "her gift is among the first";
}

TEST(TalksTest, OneWorkerAtATimeHasSomethingOfTheirOwnToSay) {
  const TempFolder folder;
  Listener here(folder, Listener::kStart);
  std::vector<int> workers;
  here.test.server.realm.Do([&] {
    for (const NpcDetail& npc : server::RulesOfWorkers().GetNpcAllInfo().npcInfo.npcDetail) {
      server::Promote(here.ServerPlayer(), npc.id);
      server::Did(here.ServerPlayer(), {server::Verb::Hired, npc.id});
      workers.push_back(npc.id);
    }
  });
  here.test.Play(1);
  NpcModule& people = GameManager::NPCModule();
  std::set<std::string> said;
  // Every round hears one worker out, and the next round expects exactly one speaker again.
  for (size_t i = 0; i < workers.size(); ++i) {
    EXPECT_EQ(std::ranges::count_if(workers, [&](int id) { return people.CheckHasDialogData(id); }), 1);
    const auto speaker = std::ranges::find_if(workers, [&](int id) { return people.CheckHasDialogData(id); });
    ASSERT_NE(speaker, workers.end());
    const NpcChatDialogData first = *people.GetFirstDialogData(*speaker);
    // insert reports false for a text already in the set, so two workers with the same words fail
    // here.
    EXPECT_TRUE(said.insert(LanguageHelper::Text(first.dialogData.key()).Str()).second) << *speaker;
    constexpr int kLastLine = 12;
    people.ClearDialogDataForNpc(*speaker, first);
    // The talk is cleared on the device but the server hasn't been asked for the gift yet. Loading
    // the data again at this moment must not bring the talk back.
    Run::Get<Reconnection>().ReloadData();
    here.test.Play(1);
    EXPECT_FALSE(people.CheckHasDialogData(*speaker)) << "the gift of the last words is on the screen";
    NpcModule::SendReceiveGiftRequest(*speaker, kLastLine);
    here.test.Play(0.5);
  }
}

// But for what a single building does.
TEST(TalksTest, VillagersSpeakOfAllThatThereIsToDo) {
  Listener here(Listener::Level{12});
  // This is the module's own list, not a copy, so the villagers find exactly these five kinds of
  // task in it.
  auto& hints = GameManager::TaskModule().TaskConditionInfos;
  hints.clear();
  for (const TaskType type : {TaskType::NewBuild, TaskType::NewBuildComplete, TaskType::ForPlaneFinish,
                              TaskType::ForTrainFinish, TaskType::ForTrainReward})
    hints.emplace_back().set_condtype(int(type));
  std::set<std::string> unheard;
  for (const server::Text& text : Run::Get<server::Content>().texts)
    if (text.key.starts_with("npc_task_") && text.key.find("produc") == text.key.npos)
      unheard.insert(text.en);
  // Guards the last check: if no key matched, the set would be empty from the start and the test
  // would pass without a word being said.
  EXPECT_EQ(unheard.size(), 10u);
  // Two villagers over 100 rounds give 200 messages. Erasing a message that isn't in the set does
  // nothing, so other remarks do no harm, but a text counts as heard only if it matches to the
  // letter.
  for (int talk = 0; talk < 100; ++talk) {
    here.test.clock.Step(301);
    for (const char* villager : {"1", "3"})
      unheard.erase(GameManager::NPCModule().GetDefaultNpcTipMessage(villager).Str());
  }
  EXPECT_THAT(unheard, testing::IsEmpty());
}

}  // namespace
}  // namespace game
