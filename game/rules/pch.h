// Precompiled for client and server: what seldom changes, and the messages, which are slow to read.
#pragma once
#include "engine/pch.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Signal.h"
#include "game/protocol/game/common.pb.h"
#include "game/protocol/game/content.pb.h"
#include "game/protocol/game/envelope.pb.h"
#include "game/protocol/game/events.pb.h"
#include "game/protocol/game/friends.pb.h"
#include "game/protocol/game/groups.pb.h"
#include "game/protocol/game/island.pb.h"
#include "game/protocol/game/messaging.pb.h"
#include "game/protocol/game/minigames.pb.h"
#include "game/protocol/game/npc.pb.h"
#include "game/protocol/game/orders.pb.h"
#include "game/protocol/game/production.pb.h"
#include "game/protocol/game/records.pb.h"
#include "game/protocol/game/session.pb.h"
#include "game/protocol/game/shop.pb.h"
#include "game/protocol/game/tasks.pb.h"
#include "game/protocol/social/chat.pb.h"
#include "game/protocol/social/envelope.pb.h"
#include "game/protocol/social/friend.pb.h"
#include "game/protocol/social/group.pb.h"
#include "game/protocol/social/notification.pb.h"
#include "game/protocol/social/record.pb.h"
#include "game/protocol/social/user.pb.h"

namespace game {
using namespace engine;
}
