// The social client's connection. One that is lost comes back by itself while the game's own holds. Each
// sign-in or reconnect of the game makes a new one.
#pragma once
#include "game/net/ConnClient.h"
#include "game/net/Underway.h"
#include "game/socialsdk/SocialSdk.h"

namespace game {

class SocialWebsocketImpl : public WebsocketInterface {
 public:
  // Run::Get<SocialWebsocketImpl::Settings>()
  struct Settings {
    bool debugEnable = false;  // logs each request's event
  };

  std::function<void()> onConnectedAction;

  void Connect() override;
  void Close() override;
  Task<bool> InsureConnect() override { return Reconnect(1, false); }
  int GetIdentifierConstForSendMsg() const override { return 1003; }
  bool SendMessage(const std::string& bytes) override;
  std::string GetConnHeader() const override;

  ConnConfig GetConnConfig() const;
  bool IsConnected() const { return connClient_ && connClient_->State() == ConnStates::Open; }
  Task<bool> Reconnect(int times, bool mute);
  // Takes over a connection, whose callbacks stay its maker's.
  void SetConnection(std::unique_ptr<ConnClient> client);
  bool Send(const std::string& bytes);
  bool Send(std::string_view event, const google::protobuf::MessageLite* message);
  // Called after the social client, in place of an earlier callback for that event.
  void RegisterEvents(const std::string& event, std::function<void(const sdk::GeneralMsgData&)> callback) {
    events_[event] = std::move(callback);
  }

 private:
  void Adopt(std::unique_ptr<ConnClient> client);
  Task<> ConnectAgain(std::stop_token stop);
  Task<> Pump(std::stop_token stop);
  void OnMessageCallback(const std::string& bytes);
  void OnConned();
  void AskAgain();

  std::unique_ptr<ConnClient> connClient_;
  bool hasAskedAgain_ = false;  // what had waited for this connection
  std::map<std::string, std::function<void(const sdk::GeneralMsgData&)>> events_;
  StopScope receiving_, reconnecting_;
};

}  // namespace game
