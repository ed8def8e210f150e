// A farm whose player calls on others, and what they see there.
#pragma once
#include <string>

#include "game/config/language/LanguageManager.h"
#include "game/player/NewPlayerData.h"
#include "game/shell/GameManager.h"
#include "game/social/VisitHomeModule.h"
#include "server/Directory.h"
#include "tests/game/scene/Farm.h"

namespace game {

class Caller : protected Farm {
 protected:
  using Farm::Farm;

  // In both languages, so that the critic reads both.
  void Look(const std::string& name) {
    test.Play(0.4);
    album.Add(name);
    LanguageManager::SelectLang("zh");
    test.Play(0.4);
    album.Add(name + "-zh");
    LanguageManager::SelectLang("en");
    test.Play(0.2);
  }
  void SetOut(int host) {
    ws::UserInfo user;
    server::GetPerson(realm, host).ToMessage(user);
    Visit().CallOnPerson(user);
    test.Play(4);
  }

  static VisitHomeModule& Visit() { return GameManager::VisitHomeModule(); }
  static int Count(int item) { return GameManager::PlayerData().GetItemNum(item); }

  server::Realm& realm = test.server.realm;
};

}  // namespace game
