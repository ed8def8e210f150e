// What both sides must know about the raccoons that steal crops.
#pragma once

namespace game {

enum class CropStealingState { Idle = -1, Stealing, Success, Failure, DefenseSuccessful };

// Why a theft has ended before it began.
enum class BeDefencedType { TriggerPropItem = 1 };

}  // namespace game
