// The workers whom a player has hired. Workers.cpp has their levels, skills and clothes, Shifts.cpp when they
// work and rest.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/rules/WorkerRules.h"
#include "server/Realm.h"

namespace server {

struct Worker {
  int level = 0;
  int target = 0;
  std::map<int, int> skills;  // levels by game::SkillType
  std::vector<int> worn, owned;
  // Stamina as it was at `since`, when they began to work or to rest.
  int energy = 0;
  Moment since = 0;
  bool isWorking = false;
  FIELDS(level, target, skills, worn, owned, energy, since, isWorking)

  int SkillLevel(game::SkillType skill) const {
    return skills.contains(int(skill)) ? skills.at(int(skill)) : 0;
  }
};

struct Workers {
  std::map<int, Worker> hired;  // by their ids
  Moment reviewAt = 0;          // the next moment at which somebody may begin or stop; 0: none
  FIELDS(hired, reviewAt)
};

game::WorkerRules RulesOfWorkers();
// Refuses for who isn't hired.
Worker& EditWorker(Player& player, int npcId);
ws::NpcInfo DescribeWorker(int npcId, const Worker& worker);
// Gives the worker the next level, without a price. The first level is the hiring.
void Promote(Player& player, int npcId);

int MaxEnergy(int npcId, const Worker& worker);
int EnergyAt(int npcId, const Worker& worker, Moment time);
// Lets `change` alter what their work is worth or how long they last. What they have done until now counts
// as it was, and they go on if they can.
void Retrain(Player& player, int npcId, const std::function<void(Worker&)>& change);

}  // namespace server
