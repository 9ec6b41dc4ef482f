/*
 * Links components to the network view of their object and sends their calls through it.
 * CallWith() looks up the handler in the list of the component's class, then passes the listed
 * name and the view to the room client's objects.
 */
#include "services/rooms/network_view.h"

#include "services/rooms/room_client.h"

void NetworkView::SetId(int id) {
  id_ = id;
  // The id must be set first, as Register() is given only the view.
  RoomClient::Get().objects.Register(*this);
}

bool NetworkView::IsControlled() const {
  return owner_ == 0 ? Rooms::IsMaster() : owner_ == Rooms::LocalPlayer()->actorNumber;
}

const Ref<NetworkView>& NetworkComponent::View() const {
  // If no view is found, nothing is remembered and the next call searches again.
  if (!view_) view_ = Owner().GetAbove<NetworkView>();
  return view_;
}

const CallList::Entry* CallList::Find(std::string_view name) const {
  const auto found =
      std::find_if(entries_.begin(), entries_.end(), [&](const Entry& entry) { return entry.name == name; });
  return found == entries_.end() ? nullptr : &*found;
}

const CallList::Entry* CallList::Find(const Key& handler) const {
  const auto found = std::find_if(entries_.begin(), entries_.end(),
                                  [&](const Entry& entry) { return entry.handler == handler; });
  return found == entries_.end() ? nullptr : &*found;
}

void NetworkComponent::CallWith(const CallList::Key& handler, To to, Kept kept, const Values& arguments) {
  const auto* listed = RoomObjects::CallsOf(*this).Find(handler);
  // Thrown before anything is sent, so a missing entry shows up in the caller's own game.
  if (!listed) throw std::logic_error(Description() + " calls an operation that it doesn't list");
  RoomClient::Get().objects.Call(*View(), listed->name, to, kept, arguments);
}
