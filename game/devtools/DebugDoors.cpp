/*
 * Opens single windows, bubbles and views directly, with made-up data or the first suitable thing
 * found in the running game. The table at the end ties a title to a function without arguments,
 * which prepares what the view needs and hands over to its opening code. Views that are no windows
 * go through Toggle, which gives them a canvas, and those tied to a building through ToggleBubble;
 * pressing again takes either away. Doors that find no plot, event or offer to show open nothing.
 * The merge launcher and the puzzle boards go on as tasks after the press.
 */
#include "game/devtools/DebugDoors.h"

#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ViewBuilder.h"
#include "game/account/login/LoginDialogs.h"
#include "game/config/language/LanguageHelper.h"
#include "game/devtools/AccountExample.h"
#include "game/devtools/CameraExample.h"
#include "game/devtools/DebugViewDialog.h"
#include "game/devtools/GameLauncher.h"
#include "game/devtools/GridEditPanel.h"
#include "game/events/AIDetectiveDialog.h"
#include "game/events/GuildLeagueModule.h"
#include "game/events/achievements/AchievementsDialog.h"
#include "game/events/leagues/GuildLeagueDialogs.h"
#include "game/events/leagues/LeagueRewardDialogs.h"
#include "game/events/liveevents/ActivityInfoDialog.h"
#include "game/events/liveevents/ProgressRewardDialog.h"
#include "game/guild/page/ExampleController.h"
#include "game/items/GetResourceDialog.h"
#include "game/items/ProductSourceDialog.h"
#include "game/map/UserResourceManager.h"
#include "game/map/plots/UpAreaDialog.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/hub/island/editor/AreaUi.h"
#include "game/minigames/merge/framework/FpsShower.h"
#include "game/minigames/merge/merge/MergeExtras.h"
#include "game/minigames/merge/mushroom/SettingPlayerDialog.h"
#include "game/minigames/merge/puzzle/scene/PuzzleScene.h"
#include "game/minigames/merge/puzzle/ui/DebugValue.h"
#include "game/minigames/merge/puzzle/ui/HuaRongDaoStartUI.h"
#include "game/minigames/tilematch/ui/ExtraDialogs.h"
#include "game/npc/NpcModule.h"
#include "game/npc/ui/NpcBubbles.h"
#include "game/npc/ui/NpcLevelUpUIFrame.h"
#include "game/orders/ConfirmCostDialog.h"
#include "game/player/warehouse/StashListDialog.h"
#include "game/protocol/game/friends.pb.h"
#include "game/rules/ItemIds.h"
#include "game/scene/GamePlayScenes.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/shop/ShopPrompts.h"
#include "game/shop/chests/NpcChestSlot.h"
#include "game/shop/currency/CurrencySlot.h"
#include "game/social/cropsteal/CropStealingBubbles.h"
#include "game/social/cropsteal/CropStealingNpc.h"
#include "game/social/cropsteal/StealNpcListDialog.h"
#include "game/social/gifts/GiftBubbles.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

// --- Views that are no windows ---

// On a canvas of its own, or away with it.
template <class T>
void Toggle(int layer) {
  // The view sits directly under the canvas made for it below, so destroying its parent clears
  // away both. Destroying only the view would leave an empty canvas behind.
  if (T* open = Run::Get<World>().FindByType<T>(true)) return open->object->Parent()->Destroy();
  Canvas* canvas = Canvas::Create(TypeName<T>(), layer);
  Run::Get<World>().Keep(*canvas->object);
  Run::Get<Views>().Open<T>(canvas->object);
}

// Over the building, which the camera goes to, or away with it. Null then, and when there is no building.
template <class T>
T* ToggleBubble(Object* building) {
  // The search for an open bubble comes before the check of the building, so a bubble can still be
  // closed when its building is no longer found.
  if (auto* shown = Run::Get<World>().FindByType<T>()) {
    shown->Close();
    return nullptr;
  }
  if (!building) {
    EventTipMessage::ShowTipMessage("There is no building for it");
    return nullptr;
  }
  Run::Get<CameraPerspective>().FocusCameraOnGameObject(*building);
  // Callers get a pointer only for a bubble made by this very press, and fill it only then.
  return GameManager::BubbleModule().Create<T>(*building);
}

// Null when the player has no such building; ToggleBubble answers that with a tip.
Object* First(SpecialBuildingUnitId unit) {
  const auto buildings = GameManager::UserResourceManager().GetConstructionAssets(int(unit));
  return buildings.empty() ? nullptr : buildings.front();
}

void AccountSdk() { Toggle<AccountExample>(DebugViewDialog::kLayer); }
void Cameras() { Toggle<CameraExample>(UILayerConst::HomeScreen); }
void FramesASecond() { Toggle<FpsShower>(UILayerConst::Tips); }
void GridEditor() { Toggle<GridEditPanel>(UILayerConst::HomeScreen); }

void LetterBoxPosts() { ToggleBubble<BubbleMessageBoxTip>(First(SpecialBuildingUnitId::PostOfficeBox)); }

void ServerAndAccount() { GameManager::UIModule().ShowDialogByName("ReLoginDialog"); }

// --- The merge game and the sliding puzzle ---

void MergeNotice() { Run::Get<DialogUtil>().ShowDialog<CommonPopDialog>({.content = "A rising notice"}); }

// Shows the loading window first, loads behind it, and leaves the start of the game to the end of
// the bar.
Task<> LaunchMerge() {
  Ref<MergeLoadingDialog> bar = Run::Get<DialogUtil>().ShowDialog<MergeLoadingDialog>();
  co_await GameLauncher::Load();
  // The window can go away while the loading is awaited, which is why it is held by a Ref and
  // looked at again. Without it the game doesn't start.
  if (!bar) co_return;
  bar->SetEnd([] { GameManager::CollectModule().StartGameModule(GameModuleId::Merge); });
}
void MergeLauncher() {
  // The launcher makes the modules anew that an open game plays with.
  if (!Run::Get<GamePlayScenes>().GetIsMainGamePlay())
    return EventTipMessage::ShowTipMessage("Leave the open game first");
  Forget(LaunchMerge());
}

// Over the game itself.
Task<> ShowBoards(std::stop_token stop) {
  // An open puzzle is used as it is; otherwise one is started, and its scene may take a while to
  // appear.
  if (!PuzzleScene::Get()) GameManager::CollectModule().StartHuaRongDao();
  // Looks every half second, 40 times at most, so it gives up after about 20 seconds. The scene is
  // asked for anew each time, since a pointer kept across the wait could outlive it.
  for (int tries = 0; tries < 40 && !(PuzzleScene::Get() && PuzzleScene::Get()->IsPlaying()); ++tries)
    co_await Delay(0.5, stop);
  // The scene may still be missing after the last try, so it is checked once more. Then the panel
  // is shown if there is a screen, even if play has not begun.
  if (HuaRongDaoStartUI* screen = PuzzleScene::Get() ? PuzzleScene::Get()->Screen() : nullptr)
    screen->ShowSelectPanel();
}
// The token goes on to the delays, so a stop can end the wait before its 20 seconds are over.
void PuzzleBoards() { Forget(ShowBoards(Run::Get<GameManager>().SignInToken())); }

// --- Tile-match ---

template <class T>
void Show() {
  // The two families of windows open in different ways. The choice is made while compiling, and
  // the branch not taken is never instantiated, so a type has to suit only its own way. Each
  // Show<T> is then a plain function that fits into the table.
  if constexpr (std::is_base_of_v<Dialogs::Dialog, T>)
    Run::Get<DialogUtil>().ShowDialog<T>();
  else
    UI::Show<T>();
}

// --- A detective story ---

void Detective() {
  ws::AiDetectiveDetailData story;
  story.mutable_data()->set_id(1);
  story.mutable_data()->set_name("The missing pie");
  story.mutable_data()->set_desc("Granny Maple's pie is gone, and the fox has crumbs on its nose.");
  story.set_currentstep(3);
  story.set_currentrate(40);
  story.set_currenttips("It is said to like blueberries.");
  story.set_content(R"({"Content": [{"Type": 1, "Conversation": "Ada: Where were you last night?"},
                                    {"Type": 2, "Conversation": "Fox: Asleep! All night long!"}]})");
  AIDetectiveDialogContext context;
  *context.list.add_data() = story.data();
  // Takes the place of a request for the story: whichever detail is asked for, the same one comes
  // back. The story is captured by value because the handler can be called after this function has
  // returned.
  context.onStory = [story](const ws::GetAiDetectiveDetailReq&) {
    if (auto* dialog = GameManager::UIModule().FindDialog<AIDetectiveDialog>()) dialog->ShowStory(story);
  };
  UI::Show<AIDetectiveDialog>(context);
  // Called once by hand, and only after the window is shown, because the handler looks for the
  // open window and does nothing without one.
  context.onStory({});
}

// --- Raccoons ---

// A theft that the player's raccoon has just begun.
ws::NpcStealData Theft() {
  ws::NpcStealData theft;
  theft.set_npcid(1);
  theft.mutable_touser()->set_nickname("Ada");
  theft.set_itemid(kWheat);
  // Counted from the present moment at each call, so the theft has time left whenever the door is
  // used.
  theft.set_endtime(DateUtil::NewDate() + 600);
  return theft;
}

void RaccoonReassigned() { NpcCropStealingTipDialog::ShowDialog(Theft(), kWheat, 0); }

void RaccoonReturns() {
  const std::vector<Soil*>& plots = Soil::GetSoils();
  // Needs a plot for the raccoon to stand at and takes the first. Null means either that there is
  // no plot or that no raccoon was made; both end without anything shown.
  CropStealingNpc* thief =
      plots.empty() ? nullptr
                    : CropStealingNpc::CreateCropStealingNpcObject(*plots.front()->object, Theft(), false);
  if (!thief) return;
  const ws::CommonItemInfo loot({.itemid = kWheat, .itemcnt = 2});
  thief->PlayCompleteEffect({loot});
}

void RaccoonResult() {
  // The result is null on the press that closes the badge and when there is no building for it, so
  // the state is set only on a new one.
  if (auto* badge =
          ToggleBubble<BubbleCropStealingBuildState>(First(SpecialBuildingUnitId::CropStealingHalt)))
    badge->SetCropState(BubbleCropStealingBuildState::State::Success, Theft());
}

// --- The farm's windows ---

constexpr int kGrace = 1010110;

void WorkersLine() {
  // There may be no house at all. The null is passed on rather than refused here, so that
  // ToggleBubble can still close an open line, or show its tip.
  const Construction* house = NpcModule::AnyHouse();
  if (auto* line = ToggleBubble<BubbleNpcActionState>(house ? house->object : nullptr))
    line->SetBubbleNpcDetailData(kGrace, NpcActionStateType::Productive);
}

// Sample goods shared by the reward windows below. It is a vector at namespace scope, so the
// lambdas in the constant table can use it without a capture.
const std::vector<ItemConf> kSomething{{kWheat, 3}, {kCoinKey, 10}};

void Achievements() {
  const auto all = GameManager::AchievementsDataManager().GetSortedAchievementInfoList();
  // Takes the first of the sorted list; with no achievements the door does nothing.
  if (!all.empty()) AchievementsDialog::ShowDialog(all.front().first, all.front().second);
}
void EventRewards() {
  // The bubble needs an object to hang from, and the debug button serves as that. Without the
  // button nothing opens.
  const DebugBtn* entry = Run::Get<World>().FindByType<DebugBtn>();
  if (entry)
    CommonBaseBubble::Open<ActivityRewardButtonBubble>(*entry->object, kSomething,
                                                       CommonBaseBubble::Side::Down);
}
void EventProgress() {
  const std::vector<int> events = GameManager::ActivityModule().GetActivityList();
  // Shows the first event of the list, so which one appears depends on what is running for this
  // player.
  if (!events.empty()) UI::Show<ProgressRewardDialog>({events.front()});
}
void LeagueNotice() {
  LeagueMatchTipDialog::ShowDialog(GuildLeagueModule::GetGuildLeagueRoomName(1),
                                   LeagueMatchModule::GetLeagueMatchDesByMatchType(LeagueMatchType::Order));
}
void LeagueRewards() { CommonLeagueRewardDialog::ShowDialog(LeagueMatchType::Order, 1, kSomething); }
void ClanRewards() { GuildLeagueRewardDialog::ShowDialog(1, kSomething, nullptr); }
void ChestPrize() {
  Toggle<TreasureChestBubbleItem>(UILayerConst::Tips);
  // Toggle gives nothing back, so the view has to be looked up before it can be filled. The check
  // is needed because the same press may just have closed it.
  if (auto* prize = Run::Get<World>().FindByType<TreasureChestBubbleItem>(true))
    prize->RefreshData("coin", 10);
}
void Crystals() {
  const std::vector<CurrencyOffer> offers = CurrencyOffer::All();
  // The check guards front(), which must not be called on an empty vector.
  if (!offers.empty()) UI::Show<BuyCrystalDialog>(offers.front());
}

// clang-format off
constexpr DebugDoor kDoors[] = {
    // Examples and editors
    {"Account SDK",          "AccountExample",               AccountSdk, true},
    {"Cameras",              "CameraExample",                Cameras, true},
    {"Frames a second",      "FpsShower",                    FramesASecond, true},
    {"Grid editor",          "GridEditPanel",                GridEditor, true},
    {"Area editor",          "AreaUi",                       AreaUi::OpenAreaUI, true},
    {"Server and account",   "ReLoginDialog",                ServerAndAccount},
    {"Ways to sign in",      "LoginDialog",                  LoginDialog::ShowDialog},
    {"Other account",        "ExitDialog",                   [] { ExitDialog::ShowDialog("1"); }},

    // Mini-games
    {"Merge: notice",        "CommonPopDialog",              MergeNotice},
    {"Merge: launcher",      "MergeLoadingDialog",           MergeLauncher},
    {"Mushrooms",            "SettingPlayerDialog",          SettingPlayerDialog::ShowDialog},
    {"Puzzle: values",       "DebugValue",                   DebugValue::OpenUI},
    {"Puzzle: boards",       "selectPanel",                  PuzzleBoards},
    {"Tiles: lobby",         "ActivityMatchDialog",          AnimalMatch::ActivityMatchDialog::ShowDialog},
    {"Tiles: level",         "SelectLevelsDialog",           Show<AnimalMatch::SelectLevelsDialog>},
    {"Tiles: too few stars", "LackStarDialog",               Show<AnimalMatch::LackStarDialog>},
    {"Tiles: celebration",   "CelebrateDialog",              Show<AnimalMatch::CelebrateDialog>},
    {"Tiles: launch",        "LoadingDialog",                Show<AnimalMatch::LoadingDialog>},
    {"Tiles: new shop",      "DialogueMaskController",       Show<AnimalMatch::DialogueMaskController>},

    // Friends and events
    {"Social page",          "HomeTabPageSocial",            ExampleController::OnConnected},
    {"Letter box: posts",    "BubbleMessageBoxTip",          LetterBoxPosts, true},
    {"Detective story",      "AIDetectiveDialog",            Detective},
    {"Raccoon: busy",        "NpcCropStealingTipDialog",     RaccoonReassigned},
    {"Raccoon: loot",        "BubbleCropStealingStateTip",   RaccoonReturns},
    {"Raccoon: result",      "BubbleCropStealingBuildState", RaccoonResult, true},
    {"Achievement",          "AchievementsDialog",           Achievements},
    {"Event: rewards",       "ActivityRewardButtonBubble",   EventRewards},
    {"Event: progress",      "ProgressRewardDialog",         EventProgress},
    {"League: notice",       "LeagueMatchTipDialog",         LeagueNotice},
    {"League: rewards",      "CommonLeagueRewardDialog",     LeagueRewards},
    {"League: clan rewards", "GuildLeagueRewardDialog",      ClanRewards},
    {"League: chest prize",  "TreasureChestBubbleItem",      ChestPrize, true},

    // The farm
    {"Missing goods",        "GetResourceDialog",            [] { GetResourceDialog::ShowDialog(kWheat, 2, 5); }},
    {"Source of goods",      "ProductSourceDialog",          [] { ProductSourceDialog::ShowDialog({kWheat, 5}, nullptr); }},
    {"Other ship's order",   "ConfirmCostDialog",            [] { ConfirmCostDialog::ShowDialog(0, 0, 1); }},
    {"Stores",               "StashListDialog",              [] { StashListDialog::ShowDialog(StashType::TemporarilyStash); }},
    {"Opening an area",      "UpAreaDialog",                 [] { UpAreaDialog::ShowDialog({1, kSomething, nullptr}); }},
    {"Worker's line",        "BubbleNpcActionState",         WorkersLine, true},
    {"Worker's new level",   "NpcLevelUpUIFrame",            [] { NpcLevelUpUIFrame::ShowFrame(kGrace); }},

    // The shop
    {"Shop panel",           "ShopPanelDialog",              Show<ShopPanelDialog>},
    {"Crystals",             "BuyCrystalDialog",             Crystals},
    {"Free chest",           "BuyFreeChestDialog",           Show<BuyFreeChestDialog>},
    {"Missing coins",        "LackCoinDialog",               [] { LackCoinDialog::ShowDialog(300); }},
    {"What was bought",      "PayRewardDialog",              [] { PayRewardDialog::ShowDialog(kSomething, LanguageHelper::Text("ok")); }},
};
// clang-format on

}  // namespace

// The span points into a constant table that lasts as long as the program. The doors that go
// through Toggle or ToggleBubble carry true as their last value, so a new one of that kind belongs
// with them. Functions stand there as plain names or as lambdas without captures, which keeps the
// table a compile-time constant.
std::span<const DebugDoor> DebugDoor::All() { return kDoors; }

}  // namespace game
