#include "services/rooms/network_view.h"

#include "services/rooms/room_client.h"

void NetworkView::SetId(int id) {
  id_ = id;
  RoomClient::Get().objects.Register(*this);
}

bool NetworkView::IsControlled() const {
  return owner_ == 0 ? Rooms::IsMaster() : owner_ == Rooms::LocalPlayer()->actorNumber;
}

void NetworkView::CallWith(std::string_view name, To to, Kept kept, const Values& arguments) {
  RoomClient::Get().objects.Call(*this, name, to, kept, arguments);
}

Ref<NetworkView> NetworkComponent::View() const {
  return Owner().GetAbove<NetworkView>();
}

const CallList::Entry* CallList::Find(std::string_view name) const {
  const auto found =
      std::find_if(entries_.begin(), entries_.end(), [&](const Entry& entry) { return entry.name == name; });
  return found == entries_.end() ? nullptr : &*found;
}
