// A friend in person, as one of the people of an island: the host of a visit, or a friend who has come to the
// player's own. They stand before a house in view, wave, and are glad of what is done for them. The words at
// their feet tell what they do: nobody is made to say what they haven't written. While a sign hangs over them
// they stay there; else they stroll as villagers do. Where a decoration has room for two, the player joins
// them.
#pragma once
#include <functional>

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/npc/fsm/NpcActionController.h"
#include "game/protocol/GameFwd.h"
#include "game/scene/bubbles/Bubble.h"

namespace game_social_sdk {
class SitDown;
}

namespace game {

// At their feet: who they are, and what they say.
class BubbleIslander : public BubblePrefabBase {
 public:
  BubbleIslander()
      : BubblePrefabBase({.kind = "Islander", .layer = BubbleLayer::News, .spot = BubbleSpot::Foot}) {}
  Part<Image> face;
  Part<Text> nameText, words;
  Part<Object> speech;
  FIELDS_OF(BubblePrefabBase, face, nameText, words, speech)

  void Say(Phrase text);  // nothing: is silent again
};

class Islander : public Component {
 public:
  // `island` holds its buildings. Null while there is none, or nobody comes to islands yet.
  static Islander* Create(const ws::UserInfo& player, Object* island);
  // Somebody has come to the player's island, or has done something else there. Some time after the last news
  // of them they say good-bye.
  static void Visit(const ws::SocialNotifyInfo& news);
  static bool IsHere(const std::string& userId);  // in sight
  // They are on the player's island now. The server says so every few seconds, until they leave.
  static void Stay(const ws::UserInfo& guest);
  // They are somewhere else now.
  static void Depart(const ws::UserInfo& guest);
  // The player sits down there for a while, if it has a free seat for two: wherever a friend is on the
  // island, and on what friends have built also alone. All who are there see it by the server's word, and the
  // friend is called.
  static void SitDown(const Object& decoration);
  // A raccoon has come: a friend who is there wants to chase it with the player. False without any.
  static bool CallToChase();
  // Somebody has sat down on that island, and calls for the other.
  static void ShowSeated(const ws::SitDown& news, const Object& island);
  // To the free seat beside them. Null while there is none.
  static std::function<void()> WayToSeat(const ws::UserInfo& player);
  // The player has done something for them, who may be in sight.
  static void Thank(const std::string& userId);

  const std::string& UserId() const { return userId_; }
  void Say(Phrase words, NpcPose pose = NpcPose::Wave);
  // To a tap. The pose that goes with it.
  NpcPose Answer();

  void Update() override;
  void OnDestroy() override { GetUp(); }

 private:
  NpcActionController& Figure() const { return *object->Get<NpcActionController>(); }
  bool IsHost() const;  // of the visit
  void Look();          // whether to stay, and what with
  void KeepLooking();
  void StayAWhile(float seconds = 60);
  void Leave();
  void Sit(Object& seat, double seconds);
  void GetUp();

  std::string userId_;
  Ref<BubbleIslander> sign_;
  NpcPose pose_ = NpcPose::Idle;
  double speaksUntil_ = 0, sitsUntil_ = 0;
  Ref<Object> thing_;  // on which they sit
  Ref<Object> seat_;   // whose usual sitter is out of sight meanwhile
};

}  // namespace game
