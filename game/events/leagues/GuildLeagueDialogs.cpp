/*
 * Fills the league's dialogs: the clan's history by room, and the list of all rooms. The history
 * is asked for when its dialog opens and drawn when the answer arrives as an event; the rooms come
 * straight from the module. Names and pictures of a room are derived from its level in both.
 */
#include "game/events/leagues/GuildLeagueDialogs.h"

namespace game {

VIEW(GuildLeagueHistoryItem, View)
VIEW(GuildLeagueHistoryDialog, UI::Dialog)
VIEW(GuildLeagueRoomLevelItem, View)
VIEW(GuildLeagueRoomLevelDialog, UI::Dialog)
VIEW(TreasureChestBubbleItem, View)

// --- Earlier seasons ---

void GuildLeagueHistoryItem::RefreshData(const ws::RoomLevelRank& room) {
  rankIcon->sprite = GuildLeagueModule::GetGuildLeagueRoomLevelIcon(room.roomlevel());
  rankName->Set(GuildLeagueModule::GetGuildLeagueRoomName(room.roomlevel()));
  Text* places[] = {firstPlace, secondPlace, thirdPlace};
  // The answer may lack a rank, and a reused row would then keep an older number.
  for (Text* place : places) place->Set("0");
  // Ranks count from 1, so rank 2 goes to places[1]. Ranks outside the three texts are skipped.
  for (const ws::RankCount& count : room.rankcounts())
    if (count.rank() >= 1 && count.rank() <= std::ssize(places))
      places[count.rank() - 1]->Set(std::to_string(count.rankcount()));
}

void GuildLeagueHistoryDialog::ShowDialog() { UI::Show<GuildLeagueHistoryDialog>(); }

void GuildLeagueHistoryDialog::ShowStart() {
  // Listening starts before the request goes out, so that the answer can't be missed.
  Listen<RefreshGuildLeagueHistoryDialogEvent>([this](const RefreshGuildLeagueHistoryDialogEvent& history) {
    std::vector<ws::RoomLevelRank> rooms = history.RoomLevelRankList;
    // Highest room first. The event is const, so a copy is sorted.
    std::ranges::stable_sort(rooms, std::greater(), &ws::RoomLevelRank::roomlevel);
    // Has to be read before the list is moved away below.
    phase->SetCurrentState(rooms.empty() ? "Empty" : "Shown");
    rows.Show(std::move(rooms), &ws::RoomLevelRank::roomlevel,
              [](GuildLeagueHistoryItem& row, const ws::RoomLevelRank& room) { row.RefreshData(room); });
  });
  GuildLeagueModule::SendGetGuildLeagueHistoryReq();
}

// --- The rooms ---

void GuildLeagueRoomLevelDialog::ShowDialog() { UI::Show<GuildLeagueRoomLevelDialog>(); }

void GuildLeagueRoomLevelDialog::ShowStart() {
  std::vector<int> levels;
  // Levels start at 1 and include the highest one.
  for (int level = 1; level <= GuildLeagueModule::MaxRoomLevel(); ++level) levels.push_back(level);
  rooms.Show(std::move(levels), [](GuildLeagueRoomLevelItem& cell, int level) {
    cell.leagueRankIcon->sprite = GuildLeagueModule::GetGuildLeagueRoomLevelIcon(level);
    cell.leagueRankName->Set(GuildLeagueModule::GetGuildLeagueRoomName(level));
  });
}

// The picture's name is taken by value and moved on, so a caller may hand over a temporary.
void TreasureChestBubbleItem::RefreshData(std::string sprite, int number) {
  icon->sprite = std::move(sprite);
  count->Set(std::to_string(number));
}

}  // namespace game
