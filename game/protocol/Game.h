// Every message that the client and the game server exchange. They take the compiler seconds, and again
// whenever one of them changes: where a file needs one subject, include that alone.
#pragma once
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
