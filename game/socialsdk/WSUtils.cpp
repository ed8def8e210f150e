#include "game/socialsdk/WSUtils.h"

#include "engine/core/Random.h"

namespace game {

std::string WSUtils::Wrap(std::string_view event, const google::protobuf::MessageLite* message) {
  sdk::Req request({.identifier = SocialSdk::Get().websocket->GetIdentifierConstForSendMsg()});
  request.mutable_sendmsgreq()->set_event(std::string(event));
  if (message) message->SerializeToString(request.mutable_sendmsgreq()->mutable_data());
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
