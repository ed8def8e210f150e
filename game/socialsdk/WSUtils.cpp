#include "game/socialsdk/WSUtils.h"

#include "engine/core/Random.h"

namespace game {

std::string WSUtils::Wrap(std::string_view event, const google::protobuf::MessageLite* message) {
  return Wrap(event, message ? message->SerializeAsString() : "");
}

std::string WSUtils::Wrap(std::string_view event, std::string data) {
  sdk::Req request({.identifier = SocialSdk::Get().websocket->GetIdentifierConstForSendMsg()});
  request.mutable_sendmsgreq()->set_event(std::string(event));
  request.mutable_sendmsgreq()->set_data(std::move(data));
  return request.SerializeAsString();
}

bool WSUtils::SendEvent(std::string_view event, const google::protobuf::MessageLite& message) {
  WebsocketInterface* websocket = SocialSdk::Get().websocket;
  return websocket && websocket->SendMessage(Wrap(event, &message));
}

std::string SocialHelper::NewOperationId() {
  return std::to_string(GetMillionSeconds() + Run::Get<Random>().Range(0, INT32_MAX));
}

sdk::CommID SocialHelper::SelfCommId() {
  return sdk::CommID({.opuserid = UserId(), .operationid = NewOperationId(), .fromuserid = UserId()});
}

}  // namespace game
