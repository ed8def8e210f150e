// "environment_config": the light of each time of the day.
#pragma once
#include "game/config/records/ConfigRows.h"

namespace game {

struct MapValue {
  std::string key;          // parameter
  std::string value;        // as valueType asks
  std::string excessValue;  // more of them, between "&", through which the night goes
  int valueType =
      0;  // 0 whole number, 1 number, 2 colour, 3 texture scale "x,y", 4 texture offset, 5 texture
  FIELDS(key, value, excessValue, valueType)
};
struct MatData {
  std::string key;
  std::vector<MapValue> matValues;
  FIELDS(key, matValues)
};
// Colours are "r,g,b" or "r,g,b,a", each from 0 to 1.
struct EnvironmentData {
  int isOpenLight = 0;
  std::string lightColor;
  float lightIntensity = 0;
  std::string ambientSkyColor, ambientEquatorColor, ambientGroundColor;
  int redOutRedInValue = 0, redOutGreenInValue = 0, redOutBlueInValue = 0;
  int blueOutRedInValue = 0, blueOutGreenInValue = 0, blueOutBlueInValue = 0;
  std::string skyBoxMatPath;
  std::vector<MatData> matDatas;
  FIELDS(isOpenLight, lightColor, lightIntensity, ambientSkyColor, ambientEquatorColor, ambientGroundColor,
         redOutRedInValue, redOutGreenInValue, redOutBlueInValue, blueOutRedInValue, blueOutGreenInValue,
         blueOutBlueInValue, skyBoxMatPath, matDatas)
};
struct EnvironmentMode {
  struct Environment {
    int environmentType = 0;  // as EnvironmentConfData::id
    EnvironmentData environmentData;
    FIELDS(environmentType, environmentData)
  };
  int modeId = 0;
  Environment environments;
  FIELDS(modeId, environments)
};
using ModeConfig = Details<EnvironmentMode>;

struct EnvironmentConfig {
  ModeConfig modeConfig;
  FIELDS(modeConfig)
  void Init() {}
};

}  // namespace game
