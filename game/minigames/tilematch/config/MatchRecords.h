// The rows of the tables of animal tiles.
#pragma once
#include <string>
#include <vector>

#include "engine/core/Fields.h"

namespace game::AnimalMatch {

// A kind of piece, or what else may stand on the board: see ChessId.
struct ChessConfigData {
  int ID = 0;
  std::string Name;
  std::string ModelPath;
  int PositionMaterialType = 0;  // of the tile below
  FIELDS(ID, Name, ModelPath, PositionMaterialType)
};

enum class CommonResourcesType { Sprite, GameObject, Sounds, Text, Video };
struct CommonResourcesConfig {
  std::string ID;  // the resource's number in four digits, and two for its use
  std::string Name;
  CommonResourcesType Type = CommonResourcesType::Sprite;
  std::string PathName;  // of an asset; of a text its key
  FIELDS(ID, Name, Type, PathName)
};

// A row of the board, as ParseStringUtil reads it.
struct LevelInfoConfig {
  int ID = 0, Name = 0;
  std::string ChessIndex;
  FIELDS(ID, Name, ChessIndex)
};
// A row of a template, as RandomLevelsNew reads it.
struct LevelTemplateConfigData {
  int ID = 0, Name = 0;
  std::string ChessRandomTable;
  FIELDS(ID, Name, ChessRandomTable)
};

struct RewardConfigData {
  int ID = 0;
  std::string Name;
  int RewardCoinNum = 0;
  std::vector<int> AnimalList;
  FIELDS(ID, Name, RewardCoinNum, AnimalList)
};
struct TreasureConfigData {
  int MapLevel = 0, Money = 0, hourGlassNum = 0, balloonNum = 0, loudSpeakerNum = 0, roboticNum = 0;
  FIELDS(MapLevel, Money, hourGlassNum, balloonNum, loudSpeakerNum, roboticNum)
};

}  // namespace game::AnimalMatch
