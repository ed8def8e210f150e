// A player who is far enough for clans and chat, on an island where the neighbours keep quiet.
#pragma once
#include "game/guild/GuildModule.h"
#include "game/guild/chat/ChatContent.h"
#include "game/player/NewPlayerData.h"
#include "game/shell/GameManager.h"
#include "server/features/Items.h"
#include "server/neighbours/Habits.h"
#include "server/social/Chat.h"
#include "tests/game/scene/Farm.h"

namespace game {

class Clansman : public testing::Test, public Farm {
 protected:
  explicit Clansman(int level = 12) : Farm(Level{level}) {
    EXPECT_TRUE(test.PlayToHome());
    OnServer([&] { server::QuietenNeighbours(realm); });
    person.Wait(1);
  }

  void OnServer(const std::function<void()>& action) {
    realm.Do(action);
    person.Wait(0.8);
  }
  // Taps one after the other, with time for the server's answers.
  Person::Result Taps(std::initializer_list<std::string_view> paths) {
    for (const std::string_view path : paths) {
      if (Person::Result tapped = person.Tap(path); !tapped) return tapped;
      person.Wait(0.6);
    }
    return testing::AssertionSuccess();
  }
  void JoinClan(int id = 1) {
    OnServer([&] {
      server::Group clan = *server::FindGroup(realm, id);
      server::Admit(realm, clan, ServerPlayer().id);
    });
  }
  Person::Result Write(const std::string& text) {
    const Person::Result typed = person.Type("chatInputField", text);
    return typed ? Taps({"sendButton"}) : typed;
  }
  ChatList& Messages() { return *person.Find("chatList")->Get<ChatList>(); }
  const MsgStruct& Last() { return Messages().Data().at(size_t(Messages().Count() - 1)).message; }
  // Taps this part of the newest message.
  template <class Row, class Kind>
  void TapLast(Part<Kind> Row::*part) {
    const Row* row = Messages().Row(Messages().Count() - 1)->Get<Row>();
    person.TapAt((row->*part)->GetBox().OnScreen().Center());
    person.Wait(0.6);
  }
  static int Count(int item) { return GameManager::PlayerData().GetItemNum(item); }

  server::Realm& realm = test.server.realm;
};

}  // namespace game
