// How a task reads and looks, wherever it is listed. All follows from its condition.
#pragma once
#include <string>

#include "engine/core/Phrase.h"
#include "game/tasks/TaskInfo.h"

namespace game {

struct TaskTitles {
  static constexpr int kWhole = 100;  // the number of a hint whose progress is in percent

  static Phrase GetTaskTitle(const TaskCondition& condition);
  // Why they would make or build that, and how many people it still takes; empty where nothing is to be said.
  static Phrase GetReason(const TaskCondition& condition);
  // What one more of that building or decoration brings, in a few words; empty for homes.
  static Phrase GainOf(int unitId);
  // The text `key`, filled with what a title of that type takes: the count, a name, or both.
  static Phrase GetTaskNameDefault(const TaskCondition& condition, std::string_view key);
  // It names something large to build, and the coins for it as its progress.
  static bool IsSavedFor(const TaskCondition& condition);
  static bool LacksCoins(const TaskCondition& condition);  // they aren't there yet, nor its level
  // How far the player is, in percent, or would be with so many coins less.
  static int PercentSaved(const TaskCondition& condition, int spent = 0);
  static Phrase Savings(const TaskCondition& condition, int spent = 0);
  // It leads back to what the player has last begun.
  static bool IsBegun(const TaskCondition& condition);
  // More land or a larger warehouse that can't be paid yet.
  static bool IsRoomSavedFor(const TaskCondition& condition);
  // Saved for, or the next worker: the player gets there in the days to come, not now.
  static bool IsGoal(const TaskCondition& condition);
  // " (3/10)"
  static std::string GetProgressText(const TaskCondition& condition);
  // Of a building or an item.
  static Phrase GetNeedIdName(int id);
  // "TaskTypeBuild", which is the key of the usual title; empty for a number that is no type.
  static std::string GetConstantName(TaskType type);
  // As Image::sprite takes it.
  static std::string GetTaskIcon(const TaskCondition& condition);
  // Goods would look larger than the rest in the player's own tasks, and buildings smaller in the hall.
  static float GetTaskIconScale(const TaskCondition& condition, bool isInHall = false);

  // --- Who offers it in the hall ---
  static int GetTaskNpcType(const TaskCondition& condition);  // from 1
  static std::string GetTaskNpcIcon(const TaskCondition& condition);
  static Phrase GetTaskNpcName(const TaskCondition& condition);
  static Phrase GetTaskTaskNpcReqContent(const TaskCondition& condition);  // their greeting
  // The text of the request, where `line` is the key that came with the offer.
  static Phrase GetTaskDesc(const TaskCondition& condition, std::string_view line);

  // Of plain text: its first `most` characters and "...", when it has more.
  static std::string TruncateStringByLength(std::string_view text, int most);
};

}  // namespace game
