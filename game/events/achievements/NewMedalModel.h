// The medals of a player's page. Each has one number as its progress, and its stage follows from that.
#pragma once
#include <map>
#include <string>

#include "engine/core/Phrase.h"
#include "game/config/records/AchievementConfig.h"
#include "game/protocol/GameFwd.h"

namespace game {

struct NewMedalModel {
  std::map<int, ws::MedalInfoV2> MedalDataDic;  // by id
  int LastChangeMedalId = -1;

  // All that there are, in their order, without progress.
  static std::vector<ws::MedalInfoV2> All();
  void Init();
  // Null for a medal that the player knows nothing of.
  const ws::MedalInfoV2* GetMedalInfoV2ByMedalId(int medalId) const {
    return MedalDataDic.contains(medalId) ? &MedalDataDic.at(medalId) : nullptr;
  }
  // Null when the configuration has no such medal.
  static const MedalInfoConfData* GetMedalInfoConfData(int medalId);

  // 0 before the first. `nextProgress` becomes what the next stage takes, or the last one at the end; a good
  // rank leads to none.
  static int GetMedalStage(MedalType type, int progress, const std::vector<int>& thresholds,
                           int& nextProgress);
  // What the player has done for that stage, or has to do for the first one.
  static Phrase TextOf(const MedalInfoConfData& medal, int stage);
  // Empty for a stage that there isn't.
  static std::string GetMedalStageIcon(int medalId, int stage, bool isUnLock);
};

}  // namespace game
