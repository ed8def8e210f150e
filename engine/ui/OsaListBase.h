// A RecyclingList with the data of its rows. A feature says how a row is filled:
//
//   class MailList : public OsaListBase<Mail, MailRow> {
//     void SetViewsHolderData(const Holder& holder, const Mail& mail) override { holder.cell->Show(mail); }
//     int KindOf(const Mail& mail) const override { return mail.hasGift; }   // only with several kinds
//   };
//   WIDGET(MailList)                           mails stretch spacing=0,12
//   Part<MailList> mails;                        MailRow size=900x120 column fitHeight
//   mails->SetItems(inbox);                      MailRow size=900x200
//
// Rows of different classes have a common base as their Cell, or View. Filling must not change the list.
#pragma once
#include "engine/ui/RecyclingList.h"

namespace engine {

// A row in view; good until the list scrolls or changes.
template <class Cell>
struct OsaListViewHolder {
  Object* root;
  Cell* cell;  // the first of its class on the root or below it
  int ItemIndex;
};

template <class Item, class Cell>
class OsaListBase : public RecyclingList {
 public:
  using Holder = OsaListViewHolder<Cell>;

  const std::vector<Item>& Data() const { return data_; }

  // keepEnd, here and below: a list that shows its end, as an empty one does, goes on showing it. Otherwise
  // it stays where it is, and the rows in view stay the same objects.
  void SetItems(std::vector<Item> items, bool keepEnd = false) {
    data_ = std::move(items);
    RowsReset(int(data_.size()), keepEnd);
  }
  // Indices beyond the list count as its ends.
  void AddItemsAt(int index, const std::vector<Item>& items, bool keepEnd = false) {
    index = std::clamp(index, 0, Count());
    data_.insert(data_.begin() + index, items.begin(), items.end());
    RowsInserted(index, int(items.size()), keepEnd);
  }
  void InsertItemsAtEnd(const std::vector<Item>& items, bool keepEnd = false) {
    AddItemsAt(Count(), items, keepEnd);
  }
  void RemoveItemsFrom(int index, int count, bool keepEnd = false) {
    index = std::clamp(index, 0, Count());
    count = std::clamp(count, 0, Count() - index);
    data_.erase(data_.begin() + index, data_.begin() + index + count);
    RowsRemoved(index, count, keepEnd);
  }
  // Throws std::out_of_range when there is no such row.
  void SetItem(int index, Item item) {
    data_.at(size_t(index)) = std::move(item);
    Refresh(index);
  }

  // Runs on every row object that is made from now on, before it is first filled.
  void SetInitHandler(std::function<void(const Holder&)> handler) { initHandler_ = std::move(handler); }
  // The first row in view whose item satisfies it.
  std::optional<Holder> GetVisibleHolderByCond(const std::function<bool(const Item&)>& predicate) const {
    for (const int index : VisibleRows()) {
      if (predicate(data_[size_t(index)])) return HolderOf(*Row(index), index);
    }
    return std::nullopt;
  }

 protected:
  virtual void SetViewsHolderData(const Holder& holder, const Item& item) = 0;
  // The place of its kind of row among the template's lines.
  virtual int KindOf(const Item&) const { return 0; }
  virtual void OnCreateViewsHolderComplete(const Holder& holder) {
    if (initHandler_) initHandler_(holder);
  }

 private:
  static Holder HolderOf(Object& row, int index) { return {&row, row.GetInChildren<Cell>(true), index}; }

  int KindOfRow(int index) const final { return KindOf(data_[size_t(index)]); }
  void RowCreated(Object& row, int index) final { OnCreateViewsHolderComplete(HolderOf(row, index)); }
  void FillRow(Object& row, int index) final {
    Box::Of(&row)->about = TopicOf(data_[size_t(index)]);
    SetViewsHolderData(HolderOf(row, index), data_[size_t(index)]);
  }

  std::vector<Item> data_;
  std::function<void(const Holder&)> initHandler_;
};

}  // namespace engine
