/*
 * Holds the addresses in variables, so that one call of SetServer redirects the probes and the
 * tournaments together.
 */
#include "services/addresses.h"

namespace {

std::vector<std::string> probes{"http://www.example.com/", "http://www.example.net/",
                                "http://www.example.org/", "http://www.example.edu/"};
std::string tournaments = "http://tournaments.orvanta.example/v1";

}

const std::vector<std::string>& Addresses::Probes() {
  return probes;
}
const std::string& Addresses::Tournaments() {
  return tournaments;
}

void Addresses::SetServer(const std::string& address) {
  // The number of probes stays the same, but they all become one page.
  probes.assign(probes.size(), address + "/");
  tournaments = address + "/tournaments/v1";
}
