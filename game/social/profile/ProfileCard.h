// What the player's own page and those of others have in common.
#pragma once
#include "engine/core/Phrase.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/guild/clan/GuildAvatarBox.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/social/profile/MedalInfoDialog.h"

namespace game {

class ProfileCard : public View {
 public:
  Part<Image> avatar, leagueIcon;
  Part<Object> noClan;
  Part<GuildAvatarBox> guildAvatarBox;
  Part<Text> nameText, userIdText, levelText, likeText, peopleText, decorText, clanName, clanRole, leagueName,
      leagueScore;
  Part<Button> levelBtn, likeBtn, friendBtn, decorBtn;
  Part<Button> clanBtn;  // where it leads is up to the page
  List<AchievementMedal> medals;
  FIELDS(avatar, leagueIcon, noClan, guildAvatarBox, nameText, userIdText, levelText, likeText, peopleText,
         decorText, clanName, clanRole, leagueName, leagueScore, levelBtn, likeBtn, friendBtn, decorBtn,
         clanBtn, medals)

  void Start() override;
  void ShowPlayer(const ws::VisitUserSelfInfoResp& page);
  // Without a badge: in no clan.
  void ShowClan(const Phrase& name, const Phrase& role, std::string_view badge);

  // At least ten places, in full rows of five.
  static int MedalSlots(int medals) { return (std::max(10, medals) + 4) / 5 * 5; }

 private:
  void ShowLeague(int roomLevel, int score);
  void ShowMedals(const Repeated<ws::MedalInfoV2>& won);

  int beauty_ = 0;
};

}  // namespace game
