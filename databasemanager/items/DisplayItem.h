#pragma once

#include <memory>
#include <string>

namespace quorvel {

class tQuorDataItems;

// While set, the items of the system database may be edited like the user's. Written by TQvDatabase.
inline bool DeveloperMode = false;

// The three databases whose items a kind holds at the same time. A later one hides the identifiers of an earlier one.
enum tQvCollectionNode { qvSysNode, qvUserNode, qvExtraNode };
inline constexpr tQvCollectionNode AllNodes[] = {qvSysNode, qvUserNode, qvExtraNode};

template <class Object>
class Handle;

// What an item tree shows: a node (the items of one kind from one file), a group or an item.
class tDisplayItem {
 public:
  tDisplayItem() = default;
  tDisplayItem(const tDisplayItem&) = delete;
  tDisplayItem& operator=(const tDisplayItem&) = delete;
  virtual ~tDisplayItem() = default;

  virtual std::string Caption() const = 0;

  // The node in which it lies; a node lies in itself, a detached item in none.
  virtual tQuorDataItems* ParentItems() const = 0;
  bool IsSystemItem() const { return LiesIn(qvSysNode); }
  bool IsUserItem() const { return LiesIn(qvUserNode); }
  bool IsAdditionalItem() const { return LiesIn(qvExtraNode); }

  virtual bool DragAllow() const = 0;
  // Whether the object may be dropped onto this one, and the drop. A group that is moved does not outlive it.
  virtual bool DragAccept(const tDisplayItem&) const { return false; }
  virtual void DragDrop(tDisplayItem&) {}

 protected:
  void DropHandles() { fLife = std::make_shared<Life>(); }

 private:
  template <class Object>
  friend class Handle;
  struct Life {};

  bool LiesIn(tQvCollectionNode node) const;

  std::shared_ptr<Life> fLife = std::make_shared<Life>();
};

inline tQvCollectionNode QvNodeOfItem(const tDisplayItem& object) {
  if (object.IsSystemItem()) return qvSysNode;
  return object.IsUserItem() ? qvUserNode : qvExtraNode;
}

// How a view refers to a node, a group or an item: it gives none once the object has left its database.
template <class Object>
class Handle {
 public:
  Handle() = default;
  Handle(Object* object) : object_(object) {
    if (object) life_ = object->fLife;
  }

  Object* Get() const { return life_.expired() ? nullptr : object_; }

 private:
  Object* object_ = nullptr;
  std::weak_ptr<void> life_;
};

}  // namespace quorvel
