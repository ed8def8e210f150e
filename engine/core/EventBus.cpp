/*
 * Holds the logging for Publish, so that the header needs no Log.h.
 */
#include "engine/core/EventBus.h"

#include "engine/core/Log.h"

namespace engine::detail {

void DropNestedEvent() { LogWarning("an event was dropped: events publish each other too deep"); }

}  // namespace engine::detail
