// What two friends build together on the shore of their islands: the present of their next heart. With each
// point of their friendship it gains pieces, and a tap tells what brings more of them today. On a visit it is
// the host's and the player's. At home it is that with the closest friend, and stays theirs until such a
// thing is finished, whoever comes closer meanwhile.
//
// What friends have finished stays on the shore and has room for two. Each kind of present has a place of its
// own there, and a tap names all with whom the player has built one.
#pragma once
#include <array>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/core/Phrase.h"
#include "engine/core/Signal.h"
#include "game/protocol/GameFwd.h"
#include "game/scene/Selectable.h"
#include "game/scene/bubbles/ShortcutBubbles.h"
#include "game/social/friends/IntimacyDialog.h"

namespace game {

// Over it. A tap unfolds it: with whom they build, how far they are, and what the two can do there. When
// something is finished, one of them chooses for both what comes next.
class FriendsSign : public ShortcutBubble {
 public:
  FriendsSign() : ShortcutBubble({.kind = "FriendsSign", .layer = BubbleLayer::Call}) {}
  Part<Text> label, today;
  Part<Button> deed;  // to the one that the line names
  Part<IntimacyDay> together;
  Part<Object> next;
  std::array<Part<Button>, 2> choices;
  std::array<Part<Image>, 2> pictures;
  FIELDS_OF(ShortcutBubble, label, today, deed, together, next, choices, pictures)

  void Offer(bool choice);  // of what comes next

 protected:
  void Begin() override;
  void OnClickTarget(bool onIt) override;

 private:
  void Unfold(bool on);

  bool isUnfolded_ = false, offers_ = false;
};

class FinishedPresent : public SelectableBase {
 public:
  explicit FinishedPresent(int unit) : unit(unit) {}
  const int unit;
  std::vector<std::string> builders;  // the ids of these friends, the closest first

 protected:
  void OnShortClickEvent() override;
};

class FriendsSite : public SelectableBase {
 public:
  static void Create(Object& ground);
  // Whether the player and that friend have built something yet.
  static bool HasSeat(const std::string& friendId);
  // What those two have finished last, on the shore in sight. Null when the player is yet to see it there.
  static Object* SeatWith(const std::string& friendId);
  // Where somebody sits already: it stands there at once, though the player hasn't seen it grow.
  static Object* SeatAt(int unit);
  // To what the two have finished. Null once the player has looked there.
  static std::function<void()> WayToFinished(const ws::UserInfo& theirFriend);

  // What waits for the two tomorrow, for whoever leaves the game. Empty without a friend.
  Phrase Farewell() const;

  // How far the two are, so that both see the same.
  void AskAgain() const;

  void Awake() override;
  void Update() override;

 protected:
  void OnShortClickEvent() override;

 private:
  // Where what friends have finished stands. Null while the player is at a game.
  static Object* BankFor(int unit);
  static Object* FindPresent(int unit);
  // With whom the player builds here. Null when there is nobody.
  const ws::UserInfoEx* Partner() const;
  void AskWhatTheyDid() const;
  void Look();  // whether there is anything new
  void ShowNews(const ws::UserInfoEx& theirFriend);
  void Show(const ws::UserInfoEx& theirFriend, int count);
  void ShowFinished();
  void Describe(const ws::UserInfoEx& theirFriend, int count);
  void Clear();

  Subscriptions subscriptions_;
  bool hasNews_ = true;               // of friends
  std::string friendId_, host_;       // whose island was in sight at the last look
  int chosenUpTo_ = 0;                // the heart
  int shown_ = 0;                     // of the friendship's points
  std::map<std::string, int> heard_;  // points of each friendship, which may be yet to be seen
  Ref<Object> thing_;
  std::vector<Ref<Object>> banks_;  // one for each heart
};

}  // namespace game
