// The stamina of all who are hired. Only the server begins their work.
#pragma once
#include "game/npc/stamina/NpcStaminaData.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

class NpcStaminaModule : public BaseModule {
 public:
  NpcStaminaModule() : BaseModule(ModuleType::Farm) {}
  void ModuleUpdate() override;

  // Null for who has none. Good until the next sign-in.
  NpcStaminaData* GetNpcStaminaData(int npcId);
  std::vector<int> GetNpcStaminaList() const;  // their ids, rising
  // Since when somebody works for that target, in Unix seconds; 0: nobody does.
  int64_t GetNpcStaminaStartTime(int targetId);

  // Buys a full bar for so many gems. Nothing changes before the answer.
  static void SendNpcStaminaExchangeReq(int npcId, int num);

  // --- The server's word ---
  void UpdateNpcStaminaData(const ws::NpcInfo& info);
  void AcceptNpcStaminaDataUpdateEvent(const ws::NpcInfo& info) { UpdateNpcStaminaData(info); }
  void AcceptNpcStaminaExchangeResp(const ws::Resp& resp);

 private:
  std::map<int, NpcStaminaData> records_;
  int tickedAt_ = 0;
};

}  // namespace game
