/*
 * Fills two windows from the card configuration and the progress tracks: the current season with a
 * row for each album, and a single album with its cards. A row opens its album's window, where the
 * arrows swap the album in place. Both windows load when they start and again on every progress
 * change, so loading has to bear being repeated. Season and albums share the chest helper, which
 * finds the right track by theme id.
 */
#include "game/minigames/hub/island/IsLandCardSeasonDialog.h"

#include "engine/ui/ViewBuilder.h"
#include "game/config/language/LanguageHelper.h"
#include "game/minigames/hub/island/IsLandProgressRewardDialog.h"
#include "game/minigames/hub/island/IslandCardConfig.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(IsLandSubTheme, View)
VIEW(IsLandCardSeasonDialog, UI::Dialog)
VIEW(IsLandCardSeasonBubble, View)
VIEW(IsLandSubCard, View)
VIEW(IsLandSubDialog, UI::Dialog)

namespace {

void ShowTrack(Slider& slider, int theme) {
  const int now = ProgressTracks().GetIslandCardSeasonSlider(theme),
            goal = ProgressTracks().GetIslandCardSeasonMaxSlider(theme);
  // A goal of 0 gives an empty bar instead of a division by zero. At 12 of 9 the bar stops at
  // full, while the text still reads 12/9.
  slider.value = goal > 0 ? std::min(float(now) / float(goal), 1.f) : 0;
  slider.text = fmt::format("{}/{}", now, goal);
}

// Of a season or an album: they have one each.
void ShowChest(IslandChestItem& chest, int theme) {
  const ProgDataItem& track = ProgressTracks().GetProgDataItemBySeasonId(theme);
  // Without stages there is no first one to read, and the chest stays as it was.
  if (track.stageInfo.empty()) return;
  const ProgDataItem::Stage& first = track.stageInfo.front();
  chest.SetChestState(
      track.StateOf(first.prog), first.rewards, [theme] { IslandGame().GetThemeReward(theme); },
      CommonBaseBubble::Side::Up);
}

}  // namespace

// --- The season ---

void IsLandSubTheme::InitIsLandSubTheme(const ThemeInfo& album) {
  icon->sprite = album.IconPath();
  nameText->Set(LanguageHelper::Text(album.IconPath()));
  ShowTrack(*slider, album.themeId);
  ShowChest(*chestItem, album.themeId);
  // The card ids are captured by value, so the function doesn't depend on the album reference
  // after this call.
  newCards->Follow([cards = album.cardIds] {
    return Waiting{.toCollect = IslandGame().GetNewCardCount(cards), .isDot = true};
  });
  // Set, where the windows' ShowStart uses Add: a row is filled again on each reload, and added
  // handlers would pile up.
  button->onClick.Set([id = album.themeId] { IsLandSubDialog::ShowDialog(id); });
}

void IsLandCardSeasonDialog::ShowStart() {
  seasonBut->onClick.Add([this] { ShowSeasonBubble(); });
  subscriptions_ += ProgressTracks().OnProgChange.Subscribe([this] { LoadThemes(); });
  LoadThemes();
}

void IsLandCardSeasonDialog::LoadThemes() {
  const ThemeInfo& season = IslandCardConfig::GetCurMainThemeInfoConfig();
  seasonTitle->Set(LanguageHelper::Text(season.IconPath()));
  // The end of the season closes every window, so an album opened from here goes as well.
  countdownTimer->Until(season.endTime, [] { GameManager::UIModule().CloseAllUIDialogAndFrame(); });
  ShowTrack(*slider, season.themeId);
  ShowChest(*chestItem, season.themeId);
  albums.Show(IslandCardConfig::GetSubThemeInfosByThemeId(season.themeId), &ThemeInfo::themeId,
              [](IsLandSubTheme& cell, const ThemeInfo* album) { cell.InitIsLandSubTheme(*album); });
}

void IsLandCardSeasonDialog::Update() {
  // Goes through the rows that exist in this frame, so those that a reload adds or removes need no
  // registering.
  for (const IsLandSubTheme* album : albums->object->GetAllInChildren<IsLandSubTheme>())
    album->chestItem->RefreshVfx(*albums->object);
}

void IsLandCardSeasonDialog::ShowSeasonBubble() {
  CommonBaseBubble::CreateBubble<IsLandCardSeasonBubble>(*seasonBut->object)->SetBubbleData();
}

void IsLandCardSeasonBubble::SetBubbleData() {
  // Rows are only added here, so this is for a bubble that has just been created, as in
  // ShowSeasonBubble.
  for (const ThemeInfo* season : IslandCardConfig::GetSeasonsSoFar())
    Run::Get<Views>().Open<SeasonItem>(itemParent)->SetData(*season);
}

// --- An album ---

void IsLandSubCard::SetCardConfig(const CardConfig& card, int count) {
  look->SetCurrentState(count > 0 ? "Unlocked" : "Locked");
  icon->sprite = ItemArt::GetItemSprite(card.id);
  nameText->Set(LanguageHelper::Text(card.Name()));
  // The number appears from the second copy on; a single card shows none.
  countText->object->SetActive(count > 1);
  countText->Set(std::to_string(count));
  // Sibling indexes start at 0, so a card of three stars shows the children 0, 1 and 2.
  for (Object* star : starsParent->Children()) star->SetActive(star->SiblingIndex() < card.star);
  isLandSubCardRedBut->SetCard(card.id);
}

void IsLandSubDialog::ShowStart() {
  // The album is looked up at the click, because Turn changes the id in dialogContext. An album
  // captured here would make each turn start from the first one.
  leftArrow->onClick.Add([this] {
    if (const ThemeInfo* album = IslandCardConfig::GetThemeInfo(dialogContext.themeId))
      Turn(IslandCardConfig::GetLeftConfig(*album));
  });
  rightArrow->onClick.Add([this] {
    if (const ThemeInfo* album = IslandCardConfig::GetThemeInfo(dialogContext.themeId))
      Turn(IslandCardConfig::GetRightConfig(*album));
  });
  getCardsButton->onClick.Add([] { IsLandProgressRewardDialog::ShowDialog(); });
  subscriptions_ += ProgressTracks().OnProgChange.Subscribe([this] { LoadSubTheme(); });
  LoadSubTheme();
  if (const ThemeInfo* album = IslandCardConfig::GetThemeInfo(dialogContext.themeId))
    IslandGame().SetLocalCardInfo(*album);
}

void IsLandSubDialog::Turn(const ThemeInfo& album) {
  // Has to be set before LoadSubTheme, which reads the id from here, as do later reloads and the
  // arrows.
  dialogContext.themeId = album.themeId;
  LoadSubTheme();
}

void IsLandSubDialog::LoadSubTheme() {
  const ThemeInfo* album = IslandCardConfig::GetThemeInfo(dialogContext.themeId);
  if (!album) return;
  seasonTitle->Set(LanguageHelper::Text(album->IconPath()));
  // An album's window lasts as long as the season: the time comes from the season's entry, not
  // from the album's.
  countdownTimer->Until(IslandCardConfig::GetCurMainThemeInfoConfig().endTime, [this] { Close(); });
  ShowChest(*chestItem, album->themeId);
  cards.Show(IslandCardConfig::GetCardConfigsByThemeId(album->themeId),
             [](IsLandSubCard& cell, const CardConfig* card) {
               cell.SetCardConfig(*card, IslandGame().isLandCardModel.GetCardCount(card->id));
             });
}

}  // namespace game
