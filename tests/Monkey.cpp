/*
 * Plays the game with a simulated finger: each step draws one deed by weight, picks a target among
 * what the scenes hold, and acts through the person or the test's clock and line. Targets come
 * from the finders near the end, which share one count of past choices so that seldom chosen names
 * win. Trouble on the line outlasts the step that made it, until the line is mended, which is also
 * the first thing done on the way home. Chance comes from a single dice, so one more or one fewer
 * throw changes the rest of a seed's game.
 */
#include "tests/Monkey.h"

#include "engine/scene/World.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Pointer.h"
#include "game/account/login/SplashPanel.h"
#include "game/net/Underway.h"
#include "game/net/WebsocketClient.h"
#include "game/protocol/game/session.pb.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/scene/GamePlayScenes.h"
#include "game/scene/Selectable.h"
#include "game/scene/bubbles/Bubble.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/camera/TheCamera.h"
#include "game/ui/UIModule.h"
#include "game/ui/general/AnimatedButton.h"

using namespace engine;
using namespace game;

namespace {

constexpr size_t kDiaryLines = 40;
// When no try succeeds, the pauses alone take 300 × 0.4 s + 300 × 1.2 s = 480 s of the game's
// time.
constexpr int kTriesToGetHome = 600;

Vec2 Screen() { return Run::Get<Canvases>().Window(); }
bool IsOnScreen(Vec2 at) { return Rect{0, 0, Screen().x, Screen().y}.Contains(at); }

// T may be an interface that doesn't derive from Component, hence the dynamic_cast. Its result is
// used unchecked, so whatever implements T must also be a Component.
template <class T>
std::vector<Object*> AllWith() {
  std::vector<Object*> objects;
  const auto add = [&](T* found) { return objects.push_back(dynamic_cast<Component*>(found)->object), true; };
  for (const auto& scene : Run::Get<World>().Scenes()) {
    for (const Object* root : scene->Roots()) root->ForEach<T>(add);
  }
  return objects;
}

}  // namespace

void Monkey::TolerateNeighbours(Critic& critic) {
  for (const char* tooLate :
       {"no longer for sale", "something else grows there", "the owner is playing", "no help is needed there",
        "of the stall isn't like that", "this order is there already", "a friend has filled this order"})
    critic.Tolerate(tooLate);
}

void Monkey::Step() {
  using Deed = void (Monkey::*)();
  // The weights add up to 99, or 104 with trouble, so a tap on a widget comes about four times in
  // ten. A weight of 0 puts no lot in, and the deed can't be drawn.
  const std::pair<int, Deed> deeds[] = {
      {40, &Monkey::TapWidget},  {3, &Monkey::HoldWidget}, {16, &Monkey::DragWidget},
      {16, &Monkey::TapThing},   {2, &Monkey::HoldThing},  {3, &Monkey::DragThing},
      {9, &Monkey::Wander},      {2, &Monkey::MoveCamera}, {4, &Monkey::PressBack},
      {3, &Monkey::LetTimePass}, {1, &Monkey::Leave},      {trouble_ ? 5 : 0, &Monkey::MakeTrouble}};
  std::vector<Deed> lots;
  for (const auto& [weight, deed] : deeds) lots.insert(lots.end(), size_t(weight), deed);
  (this->*lots[Below(lots.size())])();
  // 0.4 stands twice and so comes two times in five. After a pause of 0 the next deed may meet a
  // window that is still opening.
  constexpr double kPauses[] = {0, 0.1, 0.4, 0.4, 1};
  person_.Wait(kPauses[Below(std::size(kPauses))]);
  // When the line goes at the start of a round of 25 steps, this adds up to 250 s, less 10 s for
  // each step that ends while a scene loads.
  constexpr double kPauseInTunnel = 10;  // so that it is minutes long
  if (isInTunnel_ && GameManager::InitGameModule().isLoadCompleted) test_.clock.Step(kPauseInTunnel);
}

// --- Fingers ---

void Monkey::TapWidget() {
  const Target widget = AnyWidget<PressTarget>();
  Write("taps " + widget.name);
  person_.TapAt(widget.at);
  // The second tap goes to the same point, not to the same widget: it hits whatever the first one
  // has brought there.
  if (OneIn(10)) person_.TapAt(widget.at);
  // Any focused field will do, also one that an earlier tap has focused.
  if (std::ranges::any_of(AllWith<InputField>(),
                          [](const Object* field) { return field->Get<InputField>()->IsFocused(); }))
    Type();
}

void Monkey::HoldWidget() {
  const Target widget = OneIn(2) ? AnyWidget<UGMButton>() : AnyWidget<PressTarget>();
  Write("holds " + widget.name);
  person_.HoldAt(widget.at, 0.8);
}

void Monkey::DragWidget() {
  const Target widget = AnyWidget<DragTarget>();
  // One drag in three goes straight to a widget. The others are split evenly between a thing and a
  // widget as their end.
  if (OneIn(3)) return Drag({widget, AnyWidget<PressTarget>()});
  // The drag leads across the middle of the screen, where a window tends to have what it is about.
  Drag({widget, {Screen() / 2.f, "the middle"}, OneIn(2) ? AnyThing() : AnyWidget<PressTarget>()});
}

void Monkey::TapThing() {
  const Target thing = AnyThing();
  Write("taps " + thing.name);
  person_.TapAt(thing.at);
}

void Monkey::HoldThing() {
  const Target thing = AnyThing();
  Write("holds " + thing.name);
  person_.HoldAt(thing.at, OneIn(4) ? 0.5 : 1.6);
}

void Monkey::DragThing() { Drag({OneIn(2) ? AnyThing() : Target{Screen() / 2.f, "the middle"}, AnyPoint()}); }

// Needs at least one target, for the diary names the first and the last. Points between them are
// passed but not written down.
void Monkey::Drag(const std::vector<Target>& way) {
  Write(fmt::format("drags {} to {}", way.front().name, way.back().name));
  std::vector<Vec2> points;
  for (const Target& target : way) points.push_back(target.at);
  person_.DragAlong(points);
}

// Brings another part of the island into view at once: dragging the view there would take many steps.
void Monkey::Wander() {
  // A default target has no thing, and neither has the mere point that comes back when the island
  // offers nothing. Both end in a tap on a widget instead.
  const Target place = HasNothingOpen() ? AnyPlace() : Target();
  if (!place.thing) return TapWidget();
  Write("goes to " + place.name);
  const auto* bubble = place.thing->Get<BubblePrefabBase>();
  // For a bubble the camera goes to what the bubble belongs to, and the tap then looks for the
  // bubble's own box.
  const Object* goal = bubble ? bubble->Target() : place.thing.Get();
  Run::Get<CameraPerspective>().FocusCameraOnGameObject(goal->Position(), {.seconds = 0});
  person_.Wait(0.1);
  // The thing is asked for again because the bubble may have gone during the wait. From here on
  // the bubble's pointer is only compared with null, not followed.
  const Box* sign = bubble && place.thing ? Box::Of(place.thing) : nullptr;
  const Vec2 middle = Screen() / 2.f, at = sign ? sign->OnScreen().Center() : middle;
  person_.TapAt(IsOnScreen(at) ? at : middle);
}

void Monkey::MoveCamera() {
  const Vec2 at = AnyPoint().at, first = AnyPoint().at, last = AnyPoint().at;
  if (OneIn(2)) {
    Write("turns the wheel");
    // From -3 to 3, so one turn in seven is by nothing.
    return person_.TurnWheel(at, float(Below(7) - 3));
  }
  Write("moves two fingers");
  // One finger rests while the other goes from first, at part 0, to last, at part 1.
  person_.MoveTwoFingers([&](float part) { return std::array{at, glm::mix(first, last, part)}; }, 0.2);
}

void Monkey::PressBack() {
  Write("presses Escape");
  person_.PressBack();
}

void Monkey::Type() {
  constexpr const char* kWords[] = {"Anna", "7", "-1", " ", "海岛", "<b>{0}", "a@b.c"};
  const std::string words = kWords[Below(std::size(kWords))];
  Write(fmt::format("types \"{}\"", words));
  Run::Get<Input>().Push(InputEvent::Type(words));
  person_.Wait(0.05);
}

// --- Time and the line ---

void Monkey::LetTimePass() {
  constexpr int kSeconds[] = {3, 20, 60, 600, 7200};
  const int seconds = kSeconds[Below(std::size(kSeconds))];
  // Written before it is known whether the clock may leap, so the diary names these seconds even
  // when a loading scene prevents it.
  Write(fmt::format("waits {} s", seconds));
  HearAnswers();
  // All seconds pass in one frame. While a scene is being loaded, such a leap would count as a time-out.
  if (GameManager::InitGameModule().isLoadCompleted) test_.clock.Step(seconds);
}

// To all requests, also to those that follow from other answers. A day later they would be refused.
void Monkey::HearAnswers() {
  // The delay of a slow line is waited out first, at most 3 s. Then the requests get 3 s more, and
  // whatever is still open after that is left so.
  person_.Wait(0.2 + test_.web.faults.delay);
  person_.WaitUntil([] { return Run::Get<Underway>().Requests().empty(); }, 3);
}

void Monkey::Leave() {
  constexpr int kSeconds[] = {1, 10, 60, 400, 90'000};
  const int seconds = kSeconds[Below(std::size(kSeconds))];
  const bool cut = trouble_ && OneIn(2);
  Write(fmt::format("is away for {} s{}", seconds, cut ? ", and the line is cut" : ""));
  // Of the times above only 90'000 s, which is 25 hours, is long enough for this.
  if (seconds > 3600) HearAnswers();
  Run::Get<World>().Pause(true);
  test_.clock.Sleep(seconds);
  // Between the two calls of Pause, so that the game finds the line cut only when it goes on.
  if (cut) test_.web.Cut();
  Run::Get<World>().Pause(false);
}

void Monkey::MakeTrouble() {
  // Mending would end the tunnel early; only the way home does that.
  if (isInTunnel_) return;
  // Troubles don't add up: each starts from a good line and lasts until the next is drawn or the
  // monkey goes home.
  MendLine();
  switch (Below(7)) {
    case 0:
      Write("the line is cut");
      return test_.web.Cut();
    case 1:
      Write("the answers are lost, and then the line");
      // The loss must be set before the deed and the cut must follow it, so that the deed's
      // requests go out but stay without an answer. Mending then lets later answers through.
      test_.web.faults.lose = INT32_MAX;
      OneIn(2) ? TapWidget() : DragWidget();
      test_.web.Cut();
      return MendLine();
    case 2:
      // Between 0.2 × 1 = 0.2 s and 0.2 × 15 = 3 s.
      test_.web.faults.delay = 0.2 * (1 + Below(15));
      return Write(fmt::format("the line takes {:.1f} s", test_.web.faults.delay));
    case 3:
    case 4:
      Write("the server refuses");
      for (const std::string& event : test_.server.game.Events()) {
        constexpr int kCodes[] = {NetWorkErrorCode::StateError, NetWorkErrorCode::ParamError,
                                  NetWorkErrorCode::ResourceError};
        // Neither the player's whole state nor their board is refused: each is asked for once after a lost
        // line, and client and server couldn't agree again without it.
        if (event != "user.asset.get" && event != "social.message.info" && OneIn(2))
          test_.server.game.refused[event] = kCodes[Below(std::size(kCodes))];
      }
      return;
    case 5:
      return LoseLine();
    default:
      return Write("the line is good");
  }
}

void Monkey::LoseLine() {
  // During loading nothing happens, not even a line in the diary, and the caller isn't told.
  if (!GameManager::InitGameModule().isLoadCompleted) return;
  HearAnswers();
  Write("the line is gone");
  // Unlike a cut, this lasts: the line stays away until it is started again in MendLine.
  test_.web.Stop();
  isInTunnel_ = true;
}

// Also called when nothing is broken, so each of these steps must do no harm when repeated.
void Monkey::MendLine() {
  isInTunnel_ = false;
  test_.web.Start();
  test_.web.faults = {};
  test_.server.game.refused.clear();
}

// --- The way home ---

bool Monkey::HasNothingOpen() const {
  const UIModule& ui = GameManager::UIModule();
  return GameManager::InitGameModule().isLoadCompleted && !Run::Get<SplashPanel>().IsShow() &&
         !ui.HasDialogOpen() && !ui.HasFrameOpen();
}

bool Monkey::IsHome() const {
  return test_.game.IsInGameScene() && Run::Get<GamePlayScenes>().GetIsMainGamePlay() && HasNothingOpen();
}

// The island answers when the camera follows a finger and the home screen is there.
bool Monkey::IslandAnswers() {
  // Expects the monkey to be at home. A false may only mean an unlucky point, such as one under a
  // button, so GoHome asks again with another.
  const Vec3 before = Run::Get<TheCamera>().ViewCenter();
  const Vec2 from = AnyPoint().at;
  if (Run::Get<Canvases>().Touched(from)) return false;
  person_.DragAt(from, Screen() / 2.f, 0.15);
  if (Run::Get<TheCamera>().ViewCenter() == before || !person_.Tap("PlayerUI/settingBtn")) return false;
  person_.Wait(0.3);
  if (!person_.Tap("SettingBubble/settingBtn")) return false;
  // Remembered before Escape, which is meant to close the dialog again.
  const bool opens = person_.WaitUntil([] { return GameManager::UIModule().HasDialogOpen(); }, 1);
  person_.Wait(0.5);
  person_.PressBack();
  return opens;
}

// False where Escape only asks whether to quit: then the way out is a button.
bool Monkey::GoesBack() {
  const int open = GameManager::UIModule().GetDiaLogCount();
  PressBack();
  // If Escape leads from 0 dialogs to 1, it has opened one instead of closing something, and a
  // second Escape takes that back.
  if (GameManager::UIModule().GetDiaLogCount() <= open) return true;
  PressBack();
  return false;
}

bool Monkey::GoHome() {
  Write("goes home");
  MendLine();
  // On the way home the monkey also presses buttons that it has pressed often.
  const auto chosen = std::exchange(chosen_, {});
  // The try at which Escape is due again. After an Escape at try 0 that is try 4, or try 20 where
  // Escape only raised a question, which leaves up to 19 tries for finding a button.
  int nextBack = 0;
  for (int tries = 0; tries < kTriesToGetHome; ++tries) {
    if (!IsHome()) {
      if (tries >= nextBack)
        nextBack = tries + (GoesBack() ? 4 : 20);
      else
        OneIn(8) ? TapThing() : TapWidget();
    } else if (!Run::Get<WebsocketClient>().IfWebSocketConnected()) {
      // The monkey has closed the question whether to connect again. The next request brings that question
      // back.
      WebsocketClient::SendEvent("user.server.time", ws::PushServerTimeToClientReq());
    } else if (IslandAnswers()) {
      // A window may still open or the line may fall just after the island has answered, so both
      // are checked again after this wait.
      person_.Wait(1.5);
      if (IsHome() && Run::Get<WebsocketClient>().IfWebSocketConnected()) return chosen_ = chosen, true;
    } else if (tries > 10) {
      // The game may be waiting for a certain touch, as a tutorial does.
      OneIn(3) ? DragWidget() : OneIn(2) ? TapThing() : TapWidget();
    }
    // Who gets nowhere by haste slows down: quick taps don't count for a window that has just opened.
    person_.Wait(tries < kTriesToGetHome / 2 ? 0.4 : 1.2);
  }
  return false;
}

// --- Eyes ---

template <class Interface>
Monkey::Target Monkey::AnyWidget() {
  // Layouts still in the queue could move the boxes that are read below.
  Run::Get<LayoutQueue>().Run();
  std::vector<Target> widgets;
  for (const Object* widget : AllWith<Interface>()) {
    const Box* box = Box::Of(widget);
    if (!box) continue;
    const Vec2 at = box->OnScreen().Center();
    const Object* touched = IsOnScreen(at) ? Run::Get<Canvases>().Touched(at) : nullptr;
    // A touch may land on a child, such as a button's label. A widget whose centre is covered by
    // something else is left out, as a finger wouldn't reach it.
    if (touched && touched->IsChildOf(widget)) widgets.push_back({at, PathOf(*widget)});
  }
  return AnyOf(widgets);
}

// Without a camera or a free thing in view, three times in four a widget takes its place.
// Otherwise the empty list becomes any point.
Monkey::Target Monkey::AnyThing() {
  const Camera* camera = Run::Get<Stage>().MainCamera();
  std::vector<Target> things;
  for (const Object* thing : camera ? AllWith<SelectableBase>() : std::vector<Object*>()) {
    const Vec2 at(camera->ToWindow(thing->Position()));
    if (IsOnScreen(at) && !Run::Get<Canvases>().Touched(at)) things.push_back({at, thing->name});
  }
  // Behind a window there are none. A touch beside the window would close it, and often too soon.
  return things.empty() && !OneIn(4) ? AnyWidget<PressTarget>() : AnyOf(things);
}

Monkey::Target Monkey::AnyPoint() {
  // Braces throw the dice from left to right, x before y. As arguments in parentheses their order
  // would be up to the compiler, and a seed could lead to another game.
  const Vec2 at{Below(size_t(Screen().x)), Below(size_t(Screen().y))};
  return {at, fmt::format("{},{}", at.x, at.y)};
}

// Takes in what is off the screen too, and leaves the position at its default: the camera has to
// go there before a tap makes sense.
Monkey::Target Monkey::AnyPlace() {
  std::vector<Target> things, bubbles;
  for (Object* thing : AllWith<SelectableBase>()) things.push_back({{}, thing->name, thing});
  for (const Object* thing : AllWith<BubbleAnchor>())
    for (const BubblePrefabBase* bubble : thing->Get<BubbleAnchor>()->Bubbles())
      bubbles.push_back({{}, bubble->object->name, bubble->object});
  return AnyOf(bubbles.empty() || OneIn(2) ? things : bubbles);
}

Monkey::Target Monkey::AnyOf(const std::vector<Target>& targets) {
  // Returns before anything is counted, so names made of coordinates don't fill the counts.
  if (targets.empty()) return AnyPoint();
  // Sorted by name, so the same throw finds the same name in each run. The keys and pointers refer
  // to the given targets, which stay in place until the copy is returned.
  std::map<std::string_view, std::vector<const Target*>> byName;
  for (const Target& target : targets) byName[target.name].push_back(&target);
  const auto any = [&] {
    const auto& namesakes = std::next(byName.begin(), Below(byName.size()))->second;
    return namesakes[Below(namesakes.size())];
  };
  constexpr int kCandidates = 4;
  const Target* target = any();
  // Names drawn with counts of 5, 2, 2 and 0: the first 2 replaces the 5, the second doesn't
  // replace its equal, and the 0 wins and becomes 1. A name not seen before counts as 0.
  for (int i = 1; i < kCandidates; ++i)
    if (const Target* other = any(); chosen_[other->name] < chosen_[target->name]) target = other;
  ++chosen_[target->name];
  return *target;
}

// --- The diary ---

void Monkey::Write(std::string deed) {
  LogInfo("the monkey {}", deed);
  diary_.push_back(fmt::format("{:9.2f} s  {}", test_.clock.RealTime(), deed));
  if (diary_.size() > kDiaryLines) diary_.pop_front();
}

std::string Monkey::Diary() const {
  std::string text;
  for (const std::string& line : diary_) text += line + "\n";
  return text;
}
