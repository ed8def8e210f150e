// Every message that the client and the social server exchange.
#pragma once
#include "game/protocol/social/chat.pb.h"
#include "game/protocol/social/envelope.pb.h"
#include "game/protocol/social/friend.pb.h"
#include "game/protocol/social/group.pb.h"
#include "game/protocol/social/notification.pb.h"
#include "game/protocol/social/record.pb.h"
#include "game/protocol/social/user.pb.h"
