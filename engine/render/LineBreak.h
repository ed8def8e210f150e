// Where a line of text may end.
#pragma once

namespace engine {

// Whether a line may end between two neighbouring characters: after spaces and hyphens, and between Chinese
// or Japanese characters unless that parts a bracket or a full stop from its text.
bool MayBreakBetween(char32_t left, char32_t right);

// White space that is not seen at the end of a line. A no-break space is none.
bool IsBreakingSpace(char32_t c);

}  // namespace engine
