// The player's state in animal tiles, in a file on this device. What the server knows too is brought
// up to date before each visit; see MatchValues.h.
#pragma once
#include <map>
#include <string>

#include "engine/core/Fields.h"

namespace game::AnimalMatch {

struct PropsItemInfo {
  std::string typeName = "Functions.AnimalMatch.PropsItemInfo, island";
  int balloonNum = 2, hourGlassNum = 2, roboticArmNum = 2, loudSpeakerNum = 2;
  FIELDS(Named("$type", typeName), balloonNum, hourGlassNum, roboticArmNum, loudSpeakerNum)
};

// Some fields are only written, as coinNum: the files have them.
struct UserData {
  std::string typeName = "Functions.AnimalMatch.UserData, island";
  std::string name;
  int currentlevel = 0, coinNum = 0, heartNum = 0, starNum = 0;
  PropsItemInfo allPropsItem;
  std::string timeStampLeave, lostHeartTimeStamp;  // ISO 8601, of the device's clock
  int currentMoney = 0;
  bool musicState = false, soundState = false, dialogueGuide = true, firstGuide = true;
  int tasksCompletedNumber = 0, frontDeskLevel = 0;
  FIELDS(Named("$type", typeName), Named("Name", name), Named("Currentlevel", currentlevel),
         Named("CoinNum", coinNum), Named("HeartNum", heartNum), Named("StarNum", starNum),
         Named("AllPropsItem", allPropsItem), Named("TimeStampLeave", timeStampLeave),
         Named("LostHeartTimeStamp", lostHeartTimeStamp), Named("CurrentMoney", currentMoney),
         Named("MusicState", musicState), Named("SoundState", soundState),
         Named("DialogueGuide", dialogueGuide), Named("FirstGuide", firstGuide),
         Named("TasksCompletedNumber", tasksCompletedNumber), Named("FrontDeskLevel", frontDeskLevel))

  void FirstInit(const std::string& userName);
};

class SaveSystem {
 public:
  // Empty before the first LoadUserData.
  UserData& Instance() { return *instance_; }

  // From memory, else from the file, else new and written at once. A file that can't be read is put aside as
  // NAME.json.broken, and the player begins anew with what the server knows.
  UserData& LoadUserData(const std::string& userName);
  // After each change.
  void SaveUserData();
  // While it is off nothing is written.
  bool isCanSave = true;

  static std::string UserPath();

 private:
  std::map<std::string, UserData> usersData_;
  UserData empty_;
  UserData* instance_ = &empty_;
};

}  // namespace game::AnimalMatch
