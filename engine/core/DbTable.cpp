/*
 * Translates between records, described by their Fields, and SQL rows, on behalf of the templates
 * in DbTable.h. Narrow and Order gather a query's conditions and order as pieces of SQL; Read,
 * CountRows and DeleteRows put them together through Select and run the statement. Names enter the
 * SQL quoted, values only through "?". The places in where_ and the entries of values_ must
 * therefore stay equal in number and order.
 */
#include "engine/core/DbTable.h"

#include <fmt/ranges.h>
#include <strings.h>

namespace engine {
namespace {

using Kind = FieldType::Kind;

// A quote within the name is doubled, so a"b becomes "a""b" and can't end the name early.
std::string Quoted(std::string_view name) {
  std::string quoted = "\"";
  for (const char letter : name) quoted.append(letter == '"' ? 2 : 1, letter);
  return quoted + '"';
}

// "a", "b", with that behind each name.
std::string Columns(std::span<const Field> fields, std::string_view behind = "") {
  std::vector<std::string> columns;
  for (const Field& field : fields) columns.push_back(Quoted(field.name).append(behind));
  return fmt::to_string(fmt::join(columns, ", "));
}

// Joins the characters of a string of question marks: 3 gives "?, ?, ?". For 0 it is empty, and
// SQLite takes IN () as matching nothing.
std::string Places(size_t count) { return fmt::to_string(fmt::join(std::string(count, '?'), ", ")); }

// Runs only for columns that are still to be made, so a field of an unfit kind throws at that
// point.
std::string Declared(const Field& field) {
  const Kind kind = field.type->kind;
  if (kind == Kind::Bool || kind == Kind::Int) return Quoted(field.name) + " INTEGER";
  if (kind == Kind::Float) return Quoted(field.name) + " REAL";
  if (kind == Kind::Text) return Quoted(field.name) + " TEXT";
  throw DatabaseError(fmt::format("the field '{}' fits into no column", field.name));
}

// A cell that is empty or of another kind leaves the field's default.
void Store(DbValue& cell, const FieldType& type, void* field) {
  const auto* whole = std::get_if<int64_t>(&cell);
  const auto* real = std::get_if<double>(&cell);
  auto* text = std::get_if<std::string>(&cell);
  if (type.kind == Kind::Bool && whole) *static_cast<bool*>(field) = *whole != 0;
  if (type.kind == Kind::Int && whole) std::memcpy(field, whole, type.size);  // the low bytes come first
  if (type.kind == Kind::Text && text) *static_cast<std::string*>(field) = std::move(*text);
  if (type.kind == Kind::Float && real) {
    if (type.size == sizeof(float))
      *static_cast<float*>(field) = float(*real);
    else
      *static_cast<double*>(field) = *real;
  }
}

}  // namespace

// The column list is shared because each step of a query copies the whole object.
DbRows::DbRows(Database& database, const Record& record, std::string_view name)
    : record_(&record),
      database_(&database),
      columns_(std::make_shared<std::string>(Columns(record.Fields()))),
      table_(Quoted(name)) {}

DbValue DbRows::ValueOf(const FieldType& type, const void* value) {
  if (type.kind == Kind::Text) return *static_cast<const std::string*>(value);
  if (type.kind == Kind::Float)
    return type.size == sizeof(float) ? *static_cast<const float*>(value)
                                      : *static_cast<const double*>(value);
  int64_t whole = 0;
  std::memcpy(&whole, value, type.size);
  // Widens a signed number by moving its sign bit to the top and back. A one-byte -1 arrives as
  // 255; shifted by 56 both ways it is -1 again, while an unsigned 255 stays.
  const int unused = 64 - 8 * type.size;
  return type.isSigned ? whole << unused >> unused : whole;
}

// Compares the record with the table's present columns and only adds: columns that the record no
// longer has stay, and types and key remain as first made.
void DbRows::MakeOrWiden(size_t keyFields) const {
  const std::span<const Field> fields = record_->Fields();
  std::vector<std::string> there;
  // The second column of table_info is the name. A table that doesn't exist gives no rows.
  database_->Execute(fmt::format("PRAGMA table_info({})", table_), {},
                     [&](std::span<DbValue> column) { there.push_back(std::get<std::string>(column[1])); });
  std::vector<std::string> missing;
  for (const Field& field : fields) {
    // SQLite ignores case in column names, so adding "Id" beside "id" would fail as a duplicate.
    const auto isIt = [name = std::string(field.name)](const std::string& column) {
      return strcasecmp(column.c_str(), name.c_str()) == 0;
    };
    if (std::ranges::none_of(there, isIt)) missing.push_back(Declared(field));
  }
  // With no table every field counts as missing, so the list holds all the columns to create.
  if (there.empty())
    return database_->Execute(fmt::format("CREATE TABLE {} ({}, PRIMARY KEY ({}))", table_,
                                          fmt::join(missing, ", "), Columns(fields.first(keyFields))));
  for (const std::string& column : missing)
    database_->Execute(fmt::format("ALTER TABLE {} ADD COLUMN {}", table_, column));
}

void DbRows::MakeIndex(std::initializer_list<Field> fields) const {
  const std::string columns = Columns(fields);
  // The name is made of table and columns, so asking for the same index again finds it and does
  // nothing.
  database_->Execute(
      fmt::format("CREATE INDEX IF NOT EXISTS {} ON {} ({})", Quoted(table_ + columns), table_, columns));
}

std::vector<DbValue> DbRows::Cells(const void* row) const {
  std::vector<DbValue> cells;
  for (const Field& field : record_->Fields()) cells.push_back(ValueOf(*field.type, field.In(row)));
  return cells;
}

// Column list, places and cells all follow the order of record_->Fields(), which is what matches
// each value to its column.
void DbRows::Write(std::string_view verb, const void* row) const {
  const std::span<const Field> fields = record_->Fields();
  database_->Execute(
      fmt::format("{} INTO {} ({}) VALUES ({})", verb, table_, *columns_, Places(fields.size())), Cells(row));
}

int DbRows::Overwrite(const void* row) const {
  std::vector<DbValue> values = Cells(row);
  // SET stands before WHERE in the statement, so the record's values go first. With three fields
  // and a key of one, the fourth value is the key.
  values.insert(values.end(), values_.begin(), values_.end());
  database_->Execute(
      fmt::format("UPDATE {} SET {} WHERE {}", table_, Columns(record_->Fields(), " = ?"), where_), values);
  return database_->Changes();
}

// The templates turn a member pointer into its offset, which identifies the field here.
const Field& DbRows::FieldAt(size_t offset) const {
  const auto found = std::ranges::find(record_->Fields(), offset, &Field::offset);
  if (found == record_->Fields().end()) throw DatabaseError(table_ + " has no column for that member");
  return *found;
}

// where_ begins as "1", so each condition can simply be appended: 1 AND "id" IN (?).
void DbRows::Narrow(const Field& field, std::vector<DbValue> oneOf) {
  where_ += fmt::format(" AND {} IN ({})", Quoted(field.name), Places(oneOf.size()));
  std::ranges::move(oneOf, std::back_inserter(values_));
}

void DbRows::Narrow(const Field& field, std::string_view comparison, DbValue value) {
  where_ += fmt::format(" AND {} {} ?", Quoted(field.name), comparison);
  values_.push_back(std::move(value));
}

// The comma at the end is needed, as Select puts rowid behind it, which also settles the order
// among equals.
void DbRows::Order(const Field& field, bool descending) {
  order_ += Quoted(field.name) + (descending ? " DESC, " : ", ");
}

// SQLite reads a negative limit as none, so the initial -1 gives all rows.
std::string DbRows::Select(std::string_view columns) const {
  return fmt::format("SELECT {} FROM {} WHERE {} ORDER BY {}rowid LIMIT {}", columns, table_, where_, order_,
                     limit_);
}

// Each pointer from `add` is used only until the next call, so the caller's vector may move its
// rows as it grows.
void DbRows::Read(const std::function<void*()>& add) const {
  const std::span<const Field> fields = record_->Fields();
  database_->Execute(Select(*columns_), values_, [&](std::span<DbValue> cells) {
    void* row = add();
    for (size_t i = 0; i < fields.size(); ++i) Store(cells[i], *fields[i].type, fields[i].In(row));
  });
}

int DbRows::CountRows() const {
  int count = 0;
  // The inner query applies the limit before counting: 50 matching rows with Take(20) count as 20.
  database_->Execute(fmt::format("SELECT count(*) FROM ({})", Select("1")), values_,
                     [&](std::span<DbValue> cells) { count = int(std::get<int64_t>(cells[0])); });
  return count;
}

int DbRows::DeleteRows() const {
  // Choosing the rows by an inner query makes order and limit hold for deleting too.
  database_->Execute(fmt::format("DELETE FROM {} WHERE rowid IN ({})", table_, Select("rowid")), values_);
  return database_->Changes();
}

}  // namespace engine
