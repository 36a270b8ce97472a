// The administrator's login at the library server. It is kept in memory only.
#pragma once

#include "editor/server/ServerMailData.h"

#include <QString>

namespace zephora {

struct Login
{
    bool isLoggedIn() const { return adminId != 0; }

    QString adminLogin;
    QString adminPassword;
    int adminId = 0;
    bool certifiedLibrary = true; // files are sent to the server as certified
    ServerMailData serverMailData;
};

} // namespace zephora
