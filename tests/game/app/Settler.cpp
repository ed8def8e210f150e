/*
 * Plays the island through its windows and buttons as a person with habits would, and keeps a
 * record of what was touched and achieved. Visit() calls Act() until the time is up, and Act()
 * does the first thing that is possible, from open windows through chores and errands to a walk
 * through town. Counters in taken_ last for one visit and keep the settler from repeating itself,
 * while tried_ and seen_ are kept from visit to visit. On the server's side NoteDeeds() counts
 * what players achieve, and Tally() and Done() read that.
 */
#include "tests/game/app/Settler.h"

#include "engine/core/EnumNames.h"
#include "engine/ui/FindShown.h"
#include "engine/ui/Toggle.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/ActivityModule.h"
#include "game/events/liveevents/ActivityDialog.h"
#include "game/items/CostButton.h"
#include "game/items/SliderChest.h"
#include "game/map/BuildDataManager.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/rules/IslandPlaces.h"
#include "game/scene/bubbles/Bubble.h"
#include "game/scene/hud/HomeEntry.h"
#include "game/scene/hud/TheUI.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Plant.h"
#include "game/social/VisitHomeModule.h"
#include "game/tasks/GrowthTaskPanel.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/UIModule.h"
#include "game/ui/bubbles/CommonBaseBubble.h"
#include "server/Hooks.h"
#include "server/content/Content.h"
#include "server/features/Items.h"
#include "server/features/LiveEvents.h"
#include "server/features/Tasks.h"
#include "tests/Person.h"

namespace game {
namespace {

// What people do at most once a day, by what they touch in turn: "@well" is a building, "field=Hello" is
// typed, and "list>4" scrolled to that row.
struct Errand {
  // The errand is passed over until this module is open. None stands for errands that need no
  // module.
  UnlockModuleType opens;
  // Also the key by which IsTimeTo() knows the errand, so two errands with the same name would
  // share one turn a day.
  std::string_view name;
  // Shorter errands leave the rest empty, and RunErrand() stops at the first empty step. A sixth
  // step needs a larger array.
  std::array<std::string_view, 5> steps;
};
constexpr auto kErrands = [] {
  using enum UnlockModuleType;
  // The order is one of preference: RunErrand() does the first errand that is open and due, and
  // then returns.
  return std::to_array<Errand>({
      {NpcCultivate,
       "hires and trains",
       {"npcBtn", "NpcDevelopmentDialog/workers/0/cultivateBtn", "NpcInfoDialog/npcUpgradeBtn/button",
        "NpcLevelUpTipDialog/npcUpgradeBtn/button"}},
      {NpcCultivate,
       "trains the first one",
       {"npcBtn", "NpcDevelopmentDialog/workers/grace_cora/cultivateBtn",
        "NpcInfoDialog/npcUpgradeBtn/button", "NpcLevelUpTipDialog/npcUpgradeBtn/button"}},
      {NpcCultivate,
       "gives a worker another task",
       {"npcBtn", "NpcDevelopmentDialog/workers/grace_cora/cultivateBtn", "npcInfoPanel/skills/0/button",
        "NpcSkillDialog/targets/1/button"}},
      {None, "reads the mail", {"mailBtn", "MailDialog/readBtn", "MailRewardDialog/sureBtn"}},
      {FriendAndChat,
       "visits a friend",
       {"friendBtn", "friends/rows/0/rowBtn", "VisitUserHomeDialog/visitBtn"}},
      {FriendAndChat, "makes a friend", {"friendBtn", "FriendDialog/tabs/2", "strangers/rows/0/addBtn"}},
      {FriendAndChat, "gives a present", {"friendBtn", "friends/rows/1/giftSendBtn"}},
      {OrderHelp,
       "visits a second one",
       {"friendBtn", "friends/rows/1/rowBtn", "VisitUserHomeDialog/visitBtn"}},
      {OrderHelp,
       "visits a third one",
       {"friendBtn", "friends/rows/2/rowBtn", "VisitUserHomeDialog/visitBtn"}},
      {WorldChatSend,
       "greets the world",
       {"chatBtn", "worldTab", "chatInputField=Good morning!", "sendButton"}},
      {FriendAndChat,
       "buys tools if the coins are enough",
       {"newShopBtn", "RechargeStoreDialog/tabs/0", "packs>4", "packs/4/price", "ConfirmBuyDialog/price"}},
      {FriendAndChat,
       "opens the free chest",
       {"newShopBtn", "RechargeStoreDialog/tabs/1", "freeChest/price", "ChestCardDialog/exitBtn"}},
      {GlobalTradingPost,
       "takes the coins at the stall, or offers and advertises something",
       {"@market_stall", "TradingDialog/own/0/onClickButton", "AddGoodsDialog/addGoodBtn"}},
      {LaborUnion, "joins a clan", {"@clan_house", "clans/0/cell", "GuildCheckOutGuildDialog/joinBtn"}},
      {ResourceWheel, "spins the wheel", {"@fortune_wheel", "onePrizeButton"}},
      {GoldenPassModule,
       "takes what the pass brings",
       {"goldenPassBtn", "rewardTab", "levels/0/commonItem/button"}},
      {GameRoom, "goes fishing", {"@angler", "BubbleGoFish/onClickBtn"}},
      {GameRoom,
       "matches tiles",
       {"gameplayBtn", "GameplayMainDialog/games/0/button", "HuaRongDaoDialog/btn_level"}},
      {GameRoom,
       "parks animals",
       {"gameplayBtn", "GameplayMainDialog/games/1/button", "HuaRongDaoDialog/btn_level"}},
      {GameRoom, "gardens", {"gameplayBtn", "GameplayMainDialog/games/2/button"}},
      {None, "picks mushrooms", {"@mushroom"}},
      {None, "looks at what they have mastered", {"@institute"}},
      {LifeTree, "looks at the life tree", {"@life_tree"}},
      {DecorativeIllustrations,
       "opens the handbook",
       {"craftBtn", "BuildStoreDialog/groups/2", "BuildStoreDialog/handBookUI"}},
      {DecorationFactory, "looks into the workshop", {"@decoration_factory"}},
  });
}();

// Less than 24 hours, so that coming a little earlier on the next day still counts as a new day:
// from eight in the morning to seven on the next are 23 hours.
constexpr double kOnceADay = 20 * 3600;
constexpr double kNothingToDo = 20;  // seconds until the settler looks again
constexpr double kToSee = 2;         // seconds to see the effect of a tap
constexpr int kTries = 3;            // of the same hint in one visit
constexpr int kButtons = 8;          // pressed at most in a window that the settler knows nothing about

// Windows that nobody plays with for fun.
constexpr std::string_view kLeftAlone[] = {"QuitGameDialog",      "ExitDialog",  "LanguageDialog",
                                           "DeleteAccountDialog", "LoginDialog", "BindAccountDialog",
                                           "SignUpDialog",        "EmailDialog", "ChoiceDialog"};

// Gives 0 when no building has this name.
int BuildingNamed(std::string_view name) {
  const auto& all = BuildingInfo::GetAllBuildConf();
  const auto found = std::ranges::find_if(all, [name](const BuildingConfData& building) {
    return BuildingInfo::GetBuildNameById(building.id) == name;
  });
  return found == all.end() ? 0 : found->id;
}

// Marked as new, or a chest that waits to be opened.
bool HasBadge(const Object& thing) {
  // Takes images and texts alike, as both have a skin and an object. A badge that is there but
  // hidden doesn't count.
  const auto isBadge = [](const auto* part) { return part->skin == "badge" && part->object->Active(); };
  const auto* chest = thing.GetInParent<SliderChest>();
  return (chest && chest->canGetVFX->Active()) ||
         std::ranges::any_of(thing.GetAllInChildren<Image>(), isBadge) ||
         std::ranges::any_of(thing.GetAllInChildren<Text>(), isBadge);
}

// A type of its own, because the realm finds shared things by their type. Tally() copies it out as
// a plain map.
struct Deeds : std::map<std::string, int64_t> {};

// One deed is counted under several names at once. Five coins, for instance, add 5 to the verb
// alone, to the verb with its place, and to the verb with "coins by" and the event that brought
// them. Players who are offline are left out, though their things may change too.
void NoteDeeds(server::Player& player, server::DeedList deeds) {
  if (!player.IsOnline()) return;
  auto& known = player.realm.Shared<Deeds>();
  // The goal of a live event depends on the player's level, so the same deeds can count
  // differently for two players.
  const int level = server::CountItem(player, kLevelKey);
  for (const server::LiveEvent& event : server::Rows<server::LiveEvent>())
    if (event.Scores()) known[event.title] += server::CountDeeds(deeds, server::GoalFor(level, event.counts));
  for (const server::Deed& deed : deeds) {
    const std::string verb(server::kVerbNames[size_t(deed.verb)]);
    known[verb] += deed.count;
    known[fmt::format("{}@{}", verb, deed.where)] += deed.count;
    if (BuildDataManager::IsGarnishId(deed.what)) known[verb + " decoration"] += deed.count;
    if (deed.verb == server::Verb::Built)
      known["built " + BuildingInfo::GetBuildNameById(deed.what)] += deed.count;
    if (deed.verb == server::Verb::Collected || deed.verb == server::Verb::Harvested)
      known["made " + ItemInfo::GetItemNameById(deed.what)] += deed.count;
    if (deed.what == kCoinKey) known[fmt::format("{} coins by {}", verb, player.event)] += deed.count;
    if (deed.what == kExpKey) known[fmt::format("{} stars by {}", verb, player.event)] += deed.count;
  }
}

}  // namespace

// The game isn't started here, so the hook that counts the deeds is in place before it runs. The
// two tolerated complaints come from other players being quicker, which the settler can't prevent.
Settler::Settler() : Gamer(NewDevice{.starts = false}) {
  test.server.realm.Shared<server::Hooks>().Deeds(NoteDeeds);
  test.critic.Tolerate("a raccoon has been there");  // somebody else's was faster
  test.critic.Tolerate("the owner is playing");      // they came back during the visit
}

std::map<std::string, int64_t> Settler::Tally() const {
  // Shared() can't be called on a const realm. The caller gets a copy, which doesn't change as
  // play goes on.
  return const_cast<server::Realm&>(test.server.realm).Shared<Deeds>();
}

std::set<std::string> Settler::Done() const {
  // Joins three sources: names of windows that were seen, deeds that were counted, and events that
  // the game and social services answered. The counts are dropped, as the question is only whether
  // something happened at all.
  std::set<std::string> done = seen_;
  for (const auto& [deed, count] : Tally()) done.insert(deed);
  for (const server::Service* service : {&test.server.game, &test.server.social})
    for (const auto& [event, count] : service->answered) done.insert(event);
  return done;
}

// --- Days ---

void Settler::Return(double secondsLater) {
  Leave();
  // The time passes after the windows are left and before the splash returns, as when somebody
  // opens the game again hours later. The new sign-in then meets whatever changed meanwhile.
  test.clock.Sleep(secondsLater);
  test.game.ReShowSplash();
  test.Play(1);
  ASSERT_TRUE(test.PlayToHome());
  test.Play(2);
}

void Settler::Visit(double seconds) {
  constexpr double kLastRound = 100;
  // What was tired of in the last visit is open again in this one. tried_ isn't cleared, so plain
  // curiosity about a button does wear out in the long run.
  taken_.clear();
  begun.clear();
  const double end = test.clock.RealTime() + seconds;
  while (test.clock.RealTime() < end) {
    // Tells the rest of the play that the end is near. In a visit of 600 seconds this turns true
    // after about 500.
    isLeaving = test.clock.RealTime() > end - kLastRound;
    const bool isBusy = Act();
    test.Play(0.6);
    if (isBusy) continue;
    // With nothing to do, the clock jumps ahead instead of playing every frame. The jump counts
    // towards the end of the visit, so an idle settler gets there too.
    test.clock.Step(kNothingToDo);
    test.Play(0.5);
  }
  Leave();
}

// Does at most one thing and says whether there was one. False makes Visit() let time pass, so a
// step that acted must return true.
bool Settler::Act() {
  if (PlayRound()) return true;
  if (Follow()) {
    test.Play(kToSee);
    // Leaves windows that have nothing for a player who just taps on.
    const UI::Dialog* dialog = GameManager::UIModule().GetTopDialog();
    // The ninth step in windows of the same name leaves, as does a count of repeats that divides
    // by three. Without this, a window that always offers one more button would hold the settler
    // for the whole visit.
    if ((dialog && ++taken_["in " + dialog->object->name] > kButtons) || Repeats() % kTries == 0) Leave();
    return true;
  }
  if (person.Sees("FriendUI/backBtn")) {
    // False once this host has been dealt with today, so the next call takes the way home.
    if (BeAGuest()) return true;
    Note("goes home");
    return bool(person.Tap("FriendUI/backBtn"));
  }
  // Nothing here invited a tap, yet something still covers the island. The chores below need the
  // main screen, so it is cleared first.
  if (GameManager::UIModule().HasFrameOpen() || !Run::Get<TheUI>().IsMainUi()) {
    Leave();
    return true;
  }
  // The first that finds something to do ends the chain, so the order is that of importance: the
  // daily work comes before errands, and strolling comes last.
  return Harvest() || Deliver() || TakeOver() || Sow() || Build() || Decorate() || Work() || MakeRoom() ||
         Expand() || PickUp() || RunErrand() || SetSail() || TakeHint() || LookAround() || WalkThroughTown();
}

// No single thing on the island takes up the whole visit.
bool Settler::FollowOnIsland() {
  if (TapSign()) return true;
  constexpr std::string_view kClear = "BubbleIsLandStatePrefab/onClickBtn";  // on the expedition
  // At most 19 times in a visit, counted only while the button is in sight. After that the settler
  // turns to other things here.
  if (person.Sees(kClear) && ++taken_["clear"] < 20) {
    Note("clears it away");
    return bool(person.Tap(kClear));
  }
  // Once over the limit, the island's own signs are ignored until TakeHint() takes up a new hint
  // or the next visit begins.
  if (taken_["island"] > kTries) return false;
  if (!Gamer::FollowOnIsland()) {
    taken_["island"] = 0;
    return false;
  }
  // Only repeats beyond the third are held against the island, and the fourth of these is the one
  // that ends the patience.
  if (Repeats() > kTries) ++taken_["island"];
  return true;
}

// What has opened beside something has a button.
bool Settler::TapSign() {
  for (const Button* button : AllOnScreen<Button>()) {
    const Object& thing = *button->object;
    // Only what is green, can be pressed and costs nothing is worth a tap. Other buttons beside a
    // building may well be spending something.
    if (button->skin != "button/green" || !button->interactable || button->grey || !IsTempting(*button))
      continue;
    if (!thing.GetInParent<BubblePrefabBase>() && !thing.GetInParent<CommonBaseBubble>()) continue;
    // Reach is tested first, so a sign that is covered or off the screen doesn't use up one of its
    // three taps. One that has had its three is passed over for the next.
    if (engine::IsInReach(thing) && ++taken_["sign " + PathOf(thing)] <= kTries)
      return Tap(Box::Of(&thing)->OnScreen().Center(), thing.name);
  }
  return false;
}

// --- Windows ---

// What is marked as new interests most, then what shines, then what they never tried. 0 for anything else.
int Settler::InterestIn(const Object& choice, std::string_view skin, const std::string& name) {
  constexpr int kAgain = 2, kCurious = 4;
  // A badge attracts once in a visit, counted by the path of the object. One that stays on after
  // the tap would otherwise win every time.
  if (HasBadge(choice) && taken_["new: " + PathOf(choice)] == 0) return 3;
  // Green buttons are good for two taps in a visit, whatever happened in earlier ones.
  if (skin == "button/green" && taken_[name] < kAgain) return 2;
  const bool isWayOut = skin == "close" || skin == "button/coral";
  // Gives 1 for something that isn't a way out, wasn't taken in this visit and was tried fewer
  // than four times in all. After four tries only a badge or a green skin makes it interesting
  // again.
  return !isWayOut && taken_[name] == 0 && tried_[name] < kCurious;
}

// Takes the choice that interests them most, or closes the window.
bool Settler::Answer(const Object& dialog) {
  seen_.insert(dialog.name);
  if (std::ranges::count(kLeftAlone, dialog.name) > 0) {
    // Goes back at once, since a tap in one of these could end the game, change the language or
    // touch the account.
    person.PressBack();
    return true;
  }
  const Object* best = nullptr;
  int interest = 0;
  const auto consider = [&](const Object& choice, std::string_view skin) {
    const int its = InterestIn(choice, skin, dialog.name + "/" + choice.name);
    // Must be more interesting than the best so far, so among equals the first one found wins.
    // Buttons are considered before tabs.
    if (its <= interest || !engine::IsInReach(choice)) return;
    best = &choice;
    interest = its;
  };
  for (const Button* button : dialog.GetAllInChildren<Button>())
    if (button->interactable && IsTempting(*button))
      consider(*button->object, button->grey ? "" : button->skin);
  for (const Toggle* tab : dialog.GetAllInChildren<Toggle>())
    if (tab->interactable && !tab->isOn) consider(*tab->object, tab->skin);
  if (!best) return Gamer::Answer(dialog);
  // Counted before the tap, so a choice that does nothing loses its appeal as well and the window
  // is left in the end.
  ++taken_["new: " + PathOf(*best)];
  ++taken_[dialog.name + "/" + best->name];
  ++tried_[dialog.name + "/" + best->name];
  return Tap(Box::Of(best)->OnScreen().Center(), best->name);
}

bool Settler::IsTempting(const Button& button) const {
  const auto* cost = button.object->GetInChildren<CostButton>();
  // A button without a price tempts. One with a price does so only if the price reads as the word
  // for free in the current language, so curiosity alone spends nothing.
  return !cost || cost->costText->text == LanguageHelper::Text("free").Str();
}

bool Settler::TapSoon(std::string_view path) {
  // Looks up to four times with a second between, because windows and rows may still be on their
  // way in when the step before is done.
  constexpr int kSeconds = 4;
  for (int second = 0; second < kSeconds; ++second) {
    if (person.Sees(path) && person.Tap(path)) return true;
    test.Play(1);
  }
  return false;
}

void Settler::Browse() {
  // A round of a game that begins here ends the browsing and is left open, since Act() plays it
  // on. Otherwise eight steps are the limit, and whatever is still open is left.
  for (int steps = 0; steps < kButtons && GameManager::UIModule().HasDialogOpen() && !PlayRound(); ++steps) {
    if (!Follow()) break;
    test.Play(0.8);
  }
  if (!PlayRound()) Leave();
}

// --- The rest of the island ---

bool Settler::TakeHint() {
  // A copy, as the module's list may change while the hint is followed and is still compared with
  // below.
  const std::vector<TaskCondition> hints = GameManager::TaskModule().TaskConditionInfos;
  for (size_t i = 0; i < std::min<size_t>(hints.size(), 4); ++i) {
    const std::string name = fmt::format("{} {}", EnumName(TypeOf(hints[i])), hints[i].condneedid());
    // Counted by kind and needed id, so a hint that can't be met is given up after three tries in
    // the visit and the next of the first four gets its turn.
    if (++taken_[name] > kTries) continue;
    Note("takes the hint " + name);
    // A new hint may need the island's signs, so patience with them starts afresh.
    taken_["island"] = 0;
    if (!person.Tap("PlayerUI/taskButton")) {
      Leave();
      return false;
    }
    test.Play(1);
    // The day's tasks lie on top while one is done.
    while (person.Sees("dailyTaskPanel/rows/0/completedButton") &&
           person.Tap("dailyTaskPanel/rows/0/completedButton"))
      test.Play(2);
    person.Tap("TaskDialog/growthTaskToggle");
    test.Play(1);
    // The row is sought in the panel's own list, whose order needn't be that of the hints. If it
    // isn't there, the number is that of the row after the last, and no button is found for it.
    const std::vector<TaskCondition> listed = GrowthTaskPanel::Hints();
    const auto isIt = [&](const TaskCondition& hint) {
      return hint.condtype() == hints[i].condtype() && hint.condneedid() == hints[i].condneedid();
    };
    const auto row = std::ranges::find_if(listed, isIt) - listed.begin();
    if (const Object* list = person.Find("growthTaskPanel/rows")) list->Get<ListView>()->ScrollTo(int(row));
    if (!TapSoon(fmt::format("TaskDialog/growthTaskPanel/rows/{}/goButton", row))) Note("finds no such row");
    test.Play(2);
    // Six steps at most. A building being placed is confirmed first, then the arrow is followed,
    // and windows come after that; when none of these is there, the hint has led as far as it can.
    for (int steps = 0; steps < 6; ++steps) {
      if (person.Sees("BuildEdit/confirmButton"))
        person.Tap("BuildEdit/confirmButton");
      else if (Arrow())
        TapAtArrow();
      else if (!Follow())
        break;
      test.Play(1.2);
    }
    Leave();
    return true;
  }
  return false;
}

bool Settler::RunErrand() {
  for (const Errand& errand : kErrands) {
    if ((errand.opens != UnlockModuleType::None && !IsOpen(errand.opens)) ||
        !IsTimeTo(std::string(errand.name), kOnceADay))
      continue;
    Note(std::string(errand.name));
    for (const std::string_view step : errand.steps) {
      // A step that can't be taken ends the errand, but it still counts as something done in this
      // turn.
      if (step.empty() || !TakeStep(step)) break;
      test.Play(1);
      if (const UI::Dialog* dialog = GameManager::UIModule().GetTopDialog())
        seen_.insert(dialog->object->name);
    }
    test.Play(2);
    // An errand may have begun a round or led to a friend's island. Both are left as they are for
    // the next Act() to go on with.
    if (!PlayRound() && !person.Sees("FriendUI/backBtn")) Leave();
    return true;
  }
  return false;
}

// Does one step of an errand. False when there is nothing to touch.
bool Settler::TakeStep(std::string_view step) {
  // Not a building with a record, so it can't be looked up by name like the others. The view is
  // moved there, and the next step taps its bubble.
  if (step == "@angler") {
    LookAt(places::kAngler);
    return true;
  }
  if (step.starts_with('@')) {
    // Touches the first unit when there are several of the kind, and fails when the player hasn't
    // built one.
    const auto units = Run::Get<BuildDataManager>().GetUnits(BuildingNamed(step.substr(1)));
    if (units.empty()) return false;
    Touch(*Run::Get<BuildDataManager>().GetConstruction(units.front()->uid)->object);
    return true;
  }
  // Splits at the first sign: "chatInputField=Good morning!" types "Good morning!" into
  // chatInputField. A field that isn't in sight doesn't end the errand.
  if (const size_t text = step.find('='); text != step.npos) {
    const std::string_view field = step.substr(0, text);
    if (person.Sees(field)) person.Type(field, std::string(step.substr(text + 1)));
    return true;
  }
  if (const size_t row = step.find('>'); row != step.npos) {
    const Object* list = person.Find(step.substr(0, row));
    // Brings the row into view, so that the next step can tap it: "packs>4" is followed by
    // "packs/4/price".
    if (list) list->Get<ListView>()->ScrollTo(std::stoi(std::string(step.substr(row + 1))));
    return list;
  }
  if (TapSoon(step)) return true;
  Note(fmt::format("finds no {}", step));
  return false;
}

bool Settler::BeAGuest() {
  const std::string host = GameManager::VisitHomeModule().visitPersonInfo.userid();
  // Counted for each host apart, so being a guest of one friend doesn't use up the visit to
  // another on the same day.
  if (!IsTimeTo("be a guest of " + host, kOnceADay)) return false;
  Note("is a guest");
  if (person.Sees("FriendUI/likeBtn")) person.Tap("FriendUI/likeBtn");
  test.Play(1);
  if (person.Sees("FriendUI/orderHelpBtn") && person.Tap("FriendUI/orderHelpBtn")) {
    test.Play(1.5);
    Note("does something for a friend");
    if (person.Sees("PlaneDialog/helpOtherBtn")) person.Tap("PlaneDialog/helpOtherBtn");
    test.Play(1.5);
  }
  // Closes what the help has opened, as the soils below must be free to be touched.
  Leave();
  // Only the first plant that can be harvested is touched. The loop ends there, whether or not the
  // windows that follow were shown.
  for (const Soil* soil : Soil::GetSoils(OnIsland::Visited)) {
    if (!soil->plant || !soil->plant->CanHarvest(true)) continue;
    Touch(*soil->object);
    for (const std::string_view way : {"BubbleCropStealDispatch/dispatchBtn", "VisitPromptDialog/confirm"}) {
      if (person.Sees(way)) person.Tap(way);
      test.Play(1.5);
    }
    break;
  }
  return true;
}

// Sails to the expedition's island, when it is open.
bool Settler::SetSail() {
  const auto* event = GameManager::ActivityModule().GetActivityConfByType(int(ActivityType::IsLand));
  if (!IsOpen(UnlockModuleType::IsLand) || !event || !IsTimeTo("set sail", kOnceADay)) return false;
  Note("sets sail");
  if (!person.Tap("activityBtn") || !person.WaitFor("ActivityDialog", 3)) {
    Leave();
    return true;
  }
  test.Play(1);
  const std::vector<int> ids = GameManager::ActivityModule().GetActivityList();
  // The dialog's rows are taken to be in the order of this list, so the place in it is the number
  // of the row to tap.
  const int row = int(std::ranges::find(ids, event->id()) - ids.begin());
  // Looked for by its type instead of taken from the top, since other windows may lie over it. Up
  // to five of them are closed before its list is moved.
  auto* events = GameManager::UIModule().FindDialog<ActivityDialog>();
  // What events that have ended leave to the player lies on top.
  for (int i = 0; i < 5 && events && GameManager::UIModule().GetTopDialog() != events; ++i) {
    person.PressBack();
    test.Play(1);
  }
  if (events) events->rows->ScrollTo(row);
  test.Play(0.5);
  if (!TapSoon(fmt::format("ActivityDialog/rows/{}/goButton", row))) {
    Note("finds no ship");
    Leave();
    return true;
  }
  person.WaitFor("IsLandUi/quitButton", 20);
  test.Play(3);
  PlayRound();
  return true;
}

bool Settler::LookAround() {
  for (const HomeEntry& entry : HomeEntry::All()) {
    // Hidden entries are skipped before they are counted, so one that appears later in the visit
    // still gets its one look.
    if (!entry.IsShown() || ++taken_[fmt::format("button {}", entry.name)] > 1) continue;
    Note(fmt::format("looks behind {}", entry.name));
    person.Tap(entry.name);
    test.Play(1);
    Browse();
    return true;
  }
  return false;
}

bool Settler::WalkThroughTown() {
  for (const auto& [uid, unit] : Run::Get<BuildDataManager>().builtConstructions) {
    const Construction* house = Run::Get<BuildDataManager>().GetConstruction(uid);
    // A record can be there without its construction, which then has nothing to touch. Only
    // special buildings are worth the walk.
    if (!house || BuildDataManager::GetBuildTypeByUnitId(unit.unitId) != BuildingType::Special) continue;
    // Counted by the kind of building and not by its uid, so of two alike only one is visited.
    // When all have had their turn, Act() finds nothing more to do.
    if (++taken_[fmt::format("house {}", unit.unitId)] > 1) continue;
    Note("walks to " + house->object->name);
    Touch(*house->object);
    Browse();
    return true;
  }
  return false;
}

}  // namespace game
