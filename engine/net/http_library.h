// The HTTP library as Debian compiles it: with TLS. Without this definition its classes would have another
// layout.
#pragma once

#define CPPHTTPLIB_OPENSSL_SUPPORT
#include <httplib.h>
