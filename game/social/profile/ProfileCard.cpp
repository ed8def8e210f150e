#include "game/social/profile/ProfileCard.h"
#include "engine/core/Phrase.h"
#include "engine/ui/Button.h"
#include "engine/ui/View.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/GoldenPassModule.h"
#include "game/events/LeagueMatchModule.h"
#include "game/events/achievements/NewMedalModel.h"
#include "game/map/BeautyTexts.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/GameManager.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SocialViews.h"
#include "game/social/profile/MedalInfoDialog.h"
#include "game/ui/bubbles/CommonBaseBubble.h"
#include "game/ui/bubbles/CommonInfoBubble.h"

namespace game {

VIEW(ProfileCard, View)

namespace {

constexpr std::string_view kNoData = "--";

Phrase OrNoData(const Phrase& text) { return text.empty() ? Phrase(kNoData) : text; }

void Explain(Button& button, const Phrase& text) {
  CommonBaseBubble::Open<CommonInfoBubble>(*button.object, {.Des = text}, CommonBaseBubble::Side::Up);
}
void ExplainOnTap(Button& button, std::string_view key) {
  button.onClick.Add([&button, key] { Explain(button, LanguageHelper::Text(key)); });
}

}  // namespace

void ProfileCard::Start() {
  ExplainOnTap(*levelBtn, "profile_tip_level");
  ExplainOnTap(*likeBtn, "profile_tip_like");
  ExplainOnTap(*friendBtn, "profile_tip_friend");
  decorBtn->onClick.Add([this] { Explain(*decorBtn, BeautyTexts::About(beauty_)); });
}

void ProfileCard::ShowPlayer(const ws::VisitUserSelfInfoResp& page) {
  const ws::UserInfo& user = page.userinfo();
  avatar->sprite = FaceOf(user);
  nameText->Set(user.nickname());
  GameManager::GoldenPassModule().SetBpGoldenName(*nameText,
                                                  FriendsDataManager::GetUserExData(user).goldenName);
  userIdText->Set(LanguageHelper::Format("profile_id", user.userid()));
  levelText->Set(std::to_string(page.levelinfo().userlevel()));
  likeText->Set(std::to_string(page.likecount()));
  peopleText->Set(std::to_string(page.peoplecount()));
  beauty_ = page.decorationscores();
  decorText->Set(std::to_string(beauty_));
  ShowLeague(page.leaguematchroomlevel(), page.leaguematchscore());
  ShowMedals(page.newmedalinfos());
}

void ProfileCard::ShowClan(const Phrase& name, const Phrase& role, std::string_view badge) {
  noClan->SetActive(badge.empty());
  guildAvatarBox->object->SetActive(!badge.empty());
  guildAvatarBox->SetGuildAvatar(badge);
  clanName->Set(OrNoData(name));
  clanRole->Set(OrNoData(role));
}

void ProfileCard::ShowLeague(int roomLevel, int score) {
  const LeagueMatchModule& leagues = GameManager::LeagueMatchModule();
  const bool plays = roomLevel >= 1;
  leagueIcon->sprite = plays ? leagues.GetRoomIconByRoomLevel(roomLevel) : "trophy";
  leagueName->Set(plays ? leagues.GetRoomNameByRoomLevel(roomLevel) : Phrase(kNoData));
  leagueScore->Set(plays ? std::to_string(score) : std::string(kNoData));
}

// All medals there are, each as far as the player has come with it. Of two with one id the later counts.
void ProfileCard::ShowMedals(const Repeated<ws::MedalInfoV2>& won) {
  std::vector<ws::MedalInfoV2> slots = NewMedalModel::All();
  for (const ws::MedalInfoV2& medal : won) {
    const auto earlier = std::ranges::find(slots, medal.medalid(), &ws::MedalInfoV2::medalid);
    (earlier == slots.end() ? slots.emplace_back() : *earlier) = medal;
  }
  slots.resize(size_t(MedalSlots(int(slots.size()))));
  medals.Show(std::move(slots), &ws::MedalInfoV2::medalid,
              [](AchievementMedal& slot, const ws::MedalInfoV2& medal) { slot.SetMedalData(medal); });
}

}  // namespace game
