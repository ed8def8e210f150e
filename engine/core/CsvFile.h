// Rows of comma-separated values: cells in double quotes may hold commas, line breaks and, doubled, quotes.
#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace engine {

using CsvRow = std::vector<std::string>;

// Takes the next row from the front of the text, passing over empty lines. False at the end.
// Throws when a quoted cell never closes.
bool TakeCsvRow(std::string_view& text, CsvRow& row);

}  // namespace engine
