/*
 * Sets up the device, the store and the local web answers, then either hosts the services in this
 * process or points the game to a server. StartServices() runs these steps in order, and both ways
 * end with a shared BackendClient. A hosted ServiceHost lives in Hosted() until EndServices()
 * destroys it; the mounted addresses, the frame's steps and the ticket check all refer to it.
 */
#include "app/services.h"

#include "app/local_addresses.h"
#include "app/server_address.h"
#include "app/service_host.h"
#include "app/troubles.h"
#include "engine/base/text.h"
#include "engine/net/http.h"
#include "engine/net/own_address.h"
#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "engine/storage/files.h"
#include "game/account/purchases/in_apps.h"
#include "game/framework/platform/apps_configuration.h"
#include "services/addresses.h"
#include "services/adverts/adverts.h"
#include "services/backend/client.h"
#include "services/device/device.h"
#include "services/device/dialogs.h"
#include "services/device/notifications.h"
#include "services/device/remote_settings.h"
#include "services/rooms/client.h"
#include "services/store/store.h"

namespace {

void StartDevice(bool developer) {
  Device::ReadMachine();
  // Changes a copy and sets it again, so that the other facts stay as they were read.
  DeviceFacts facts = Device::Facts();
  facts.debugBuild = developer;
  Device::SetFacts(std::move(facts));
  Device::SetOpener(Device::OpenOnDesktop);
  Notifications::SetAnnouncer(Device::NotifyOnDesktop);
  RemoteSettings::Update();
}

// The amount for titles like "400 Golds", if the item contains nothing but currency. Otherwise 0.
int CurrencyIn(const CatalogItem& item) {
  if (!item.Bundle || !item.Bundle->items->empty()) return 0;
  // Takes the first positive amount. A bundle of 400 of one currency gives 400; with an item
  // added, it would give 0 above.
  for (const auto& [code, amount] : item.Bundle->currencies) {
    if (amount > 0) return static_cast<int>(amount);
  }
  return 0;
}

// For a weapon's skin, the name of the weapon: "Kestrun::WeaponSkin::GunID1::Flames" belongs to gun 1.
std::string WearerOf(const CatalogItem& item, const Economy& economy) {
  constexpr std::string_view kGun = "::WeaponSkin::GunID";
  const std::string id = item.Bundle && item.Bundle->items->size() == 1 ? item.Bundle->items->front() : "";
  const auto at = id.find(kGun);
  if (at == id.npos) return {};
  // In the example, "1::Flames" follows the marker, and its first part is "1". An unreadable
  // number or an unknown gun gives an empty name.
  const auto number = ToInt(Split(id.substr(at + kGun.size()), "::").front());
  const CatalogItem* gun = number ? economy.FindGun(*number) : nullptr;
  return gun ? gun->DisplayName : std::string();
}

void FillStore(const Economy& economy) {
  // Must come before the loop, which dereferences the result of Find() for each remaining product.
  InApps::KeepOnly([&](const std::string& id) { return economy.Find(id) != nullptr; });
  std::vector<Store::Offer> offers;
  for (const auto& product : InApps::ALL_INAPPS()) {
    const CatalogItem& item = *economy.Find(product->ProductID);
    offers.push_back({item.ItemId, item.DisplayName, item.Description, product->Dollars, CurrencyIn(item),
                      WearerOf(item, economy)});
  }
  Store::SetOffers(std::move(offers));
  Adverts::SetOffers(InApps::ByPlacement());
}

// Empty when the game uses a server, so that EndServices() then does nothing.
std::unique_ptr<ServiceHost>& Hosted() {
  static std::unique_ptr<ServiceHost> host;
  return host;
}

TicketCheck HostServices(const EconomyContent& economy, const ServiceOptions& options) {
  Hosted() =
      std::make_unique<ServiceHost>(options.folder, economy, HostOptions{.developer = options.developer});
  // The functions below keep this reference, so none of them may be called after EndServices().
  ServiceHost& host = *Hosted();
  Http::Mount(Addresses::Tournaments(),
              [&host](const HttpRequest& request) { return host.AnswerTournaments(request); });
  BackendClient::SetShared(std::make_unique<BackendClient>(host.Backend()));
  Rooms::SetOthersCanCome(false);
  Scenes::OnChanged.Add([&host](const SceneInfo&, const SceneInfo&) { host.KeepCopies(); });
  Frame::At(Phase::Messages, [&host] {
    if (host.IsDataLost()) Troubles::TellDamage();
  });
  return [&host](std::string_view application, std::string_view player, std::string_view ticket) {
    return host.TakeRoomTicket(application, player, ticket);
  };
}

void UseServer(const std::string& address) {
  const std::string whole = address.find("://") == address.npos ? "http://" + address : address;
  Addresses::SetServer(whole);
  AppsConfiguration::INVITATION_URL = "--server " + ForFriends(address, OwnAddress());
  BackendClient::SetShared(std::make_unique<BackendClient>(whole));
}

}

TicketCheck StartServices(const ServiceOptions& options) {
  EconomyContent economy = LoadEconomy();
  // Must precede HostServices(), because ServiceHost keeps its own copy of the economy and
  // wouldn't notice a later change.
  if (options.cupMinutes > 0) economy.tournaments.StartEvery(options.cupMinutes);
  StartDevice(options.developer);
  FillStore(economy.backend);
  MountLocalAddresses(options.server.empty());
  // Stays empty with a server, since room tickets are then not checked in this process.
  TicketCheck check;
  if (options.server.empty()) {
    check = HostServices(economy, options);
  } else {
    UseServer(options.server);
  }
  // Both branches have set the shared client by now; before them, there is none from this function
  // to receive the country.
  BackendClient::Shared().SetCountry(Device::Facts().country);
  return check;
}

void EndServices() {
  Hosted().reset();
}
