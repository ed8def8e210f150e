// The table of a record in a Database, and queries over it. Database.h has an example.
#pragma once
#include "engine/core/Database.h"
#include "engine/core/Fields.h"
#include "engine/core/Names.h"

namespace engine {

// What tables and queries do whatever their record is, so that it is compiled once.
class DbRows {
 protected:
  DbRows(Database& database, const Record& record, std::string_view name);

  void MakeOrWiden(size_t keyFields) const;
  void MakeIndex(std::initializer_list<Field> fields) const;
  void Write(std::string_view verb, const void* row) const;
  // Returns how many rows it has touched.
  int Overwrite(const void* row) const;

  const Field& FieldAt(size_t offset) const;
  void Narrow(const Field& field, std::vector<DbValue> oneOf);
  void Narrow(const Field& field, std::string_view comparison, DbValue value);
  void Order(const Field& field, bool descending);
  // `add` makes a record to read into.
  void Read(const std::function<void*()>& add) const;
  int CountRows() const;
  int DeleteRows() const;
  static DbValue ValueOf(const FieldType& type, const void* value);

  const Record* record_;
  int limit_ = -1;

 private:
  std::vector<DbValue> Cells(const void* row) const;
  std::string Select(std::string_view columns) const;

  Database* database_;
  std::shared_ptr<const std::string> columns_;  // all of them, as SQL
  std::string table_, where_ = "1", order_;
  std::vector<DbValue> values_;  // of where_
};

// Some rows of a table. Nothing is read before All, First or Count, and each of them reads anew.
template <class T>
class DbQuery : protected DbRows {
 public:
  template <class F>
  DbQuery Where(F T::*field, std::type_identity_t<F> value) const {
    return WhereIn(field, {std::move(value)});
  }
  template <class F>
  DbQuery WhereIn(F T::*field, const std::vector<std::type_identity_t<F>>& oneOf) const {
    std::vector<DbValue> values;
    for (const F& value : oneOf) values.push_back(ValueOf(FieldKind<F>::type, &value));
    DbQuery query = *this;
    query.Narrow(FieldOf(field), std::move(values));
    return query;
  }
  template <class F>
  DbQuery WhereAbove(F T::*field, std::type_identity_t<F> value) const {
    return Compared(field, ">", value);
  }
  template <class F>
  DbQuery WhereAtMost(F T::*field, std::type_identity_t<F> value) const {
    return Compared(field, "<=", value);
  }
  // A second order decides among the equals of the first; the rest stay as they were written.
  template <class F>
  DbQuery OrderBy(F T::*field, bool descending = false) const {
    DbQuery query = *this;
    query.Order(FieldOf(field), descending);
    return query;
  }
  template <class F>
  DbQuery OrderByDescending(F T::*field) const {
    return OrderBy(field, true);
  }
  DbQuery Take(int count) const {
    DbQuery query = *this;
    query.limit_ = std::max(0, limit_ < 0 ? count : std::min(count, limit_));
    return query;
  }

  std::vector<T> All() const {
    std::vector<T> rows;
    Read([&] { return &rows.emplace_back(); });
    return rows;
  }
  std::optional<T> First() const {
    std::optional<T> row;
    Take(1).Read([&] { return &row.emplace(); });
    return row;
  }
  int Count() const { return CountRows(); }
  // Returns how many there were.
  int Delete() const { return DeleteRows(); }

 protected:
  DbQuery(Database& database, std::string_view name) : DbRows(database, RecordOf<T>(), name) {}

  template <class F>
  const Field& FieldOf(F T::*field) const {
    const T sample{};
    return FieldAt(
        size_t(reinterpret_cast<const char*>(&(sample.*field)) - reinterpret_cast<const char*>(&sample)));
  }

 private:
  template <class F>
  DbQuery Compared(F T::*field, std::string_view comparison, const F& value) const {
    DbQuery query = *this;
    query.Narrow(FieldOf(field), comparison, ValueOf(FieldKind<F>::type, &value));
    return query;
  }
};

// As a query it stands for all its rows. The first KeyFields fields of T are the key.
template <class T, size_t KeyFields = 1>
class DbTable : public DbQuery<T> {
 public:
  // Makes the table, or adds the columns that it lacks: in older rows those read as the fields' defaults.
  explicit DbTable(Database& database, std::string_view name = TypeName<T>()) : DbQuery<T>(database, name) {
    this->MakeOrWiden(KeyFields);
  }

  // Makes queries fast that ask for the first of these fields and order by, or compare, the next.
  template <class... F>
  void Index(F T::*... fields) {
    this->MakeIndex({this->FieldOf(fields)...});
  }

  // Throws when there is a row with its key.
  void Insert(const T& row) { this->Write("INSERT", &row); }
  // In place of the row with its key, if there is one.
  void Put(const T& row) { this->Write("REPLACE", &row); }
  // False when there is no row with its key.
  bool Update(const T& row) { return WithKeyOf(row).Overwrite(&row) > 0; }
  // The row with the key of that record: table.Get({.id = 7}).
  std::optional<T> Get(const T& key) const { return WithKeyOf(key).First(); }
  // False when there is no row with the key of that record.
  bool Erase(const T& key) { return WithKeyOf(key).Delete() > 0; }

 private:
  DbTable WithKeyOf(const T& row) const {
    DbTable one = *this;
    for (const Field& field : this->record_->Fields().first(KeyFields))
      one.Narrow(field, {this->ValueOf(*field.type, field.In(&row))});
    return one;
  }
};

}  // namespace engine
