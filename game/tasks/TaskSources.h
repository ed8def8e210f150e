// What tasks and hints ask of the features that they lead to, in their own terms.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Phrase.h"
#include "engine/scene/Object.h"
#include "game/protocol/GameFwd.h"

namespace game {

struct TaskSources {
  // --- Closed areas, and land ---
  // One that waits for the player's tap; else the one of the lowest level that they could open now; 0 for
  // none.
  static int GetAreaTask();
  static bool IsRepaired(int areaId);  // only the player's tap is missing
  // A plot that is cleared and waits for the player's tap, or null.
  static Object* ClearedPlot();
  // The building that it brings, or 0.
  static int GetBuildIdByAreaId(int areaId);

  // --- The market ---
  static bool HasFreeStall();

  // --- Workers and visitors ---
  // Either is null when it isn't there.
  struct Person {
    Object* figure = nullptr;
    Object* bubble = nullptr;
  };
  static Person Npc(int npcId);
  static Person NpcOfTask(int npcTaskId);
  static Phrase NpcName(int npcId);
  static std::string NpcIcon(int npcId);
  // A visitor's request, or null; and all that have a bubble.
  static const ws::TaskCommonInfo* NpcTask(int npcTaskId);
  static std::vector<const ws::TaskCommonInfo*> ShownNpcTasks();
  // One who wants to talk, or 0.
  static int NpcWithTip();
  // Somebody can be hired or trained.
  static bool CanDevelopNpc();

  // --- Friends ---
  static Phrase FriendName(int userId);
  struct Gifts {
    int given = 0;    // by the player today
    int left = 0;     // that they may still send
    int friends = 0;  // who haven't got one today
    int owedTo = 0;   // the one of those who has sent one last, or 0
  };
  static Gifts GiftsToSend();
  // Of those that lie on the island.
  static std::optional<int> FirstGift();
  static Object* GiftBox(int giftId);
  // The player's own thief is done and waits to be called back.
  static bool HasThiefToRecall();
};

}  // namespace game
