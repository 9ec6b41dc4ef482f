// Includes the HTTP library with TLS, as Debian compiles it. Without this definition, its classes would have
// a different memory layout.
#pragma once

#define CPPHTTPLIB_OPENSSL_SUPPORT
#include <httplib.h>
