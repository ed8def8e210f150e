// A self-signed certificate, for tests of encrypted connections.
#pragma once
#include "server/WebServer.h"

// `host` as in "DNS:example.org" or "IP:127.0.0.1".
server::Identity MakeCertificate(const char* host);
