#include "tests/main/PrivateNetwork.h"

#include <net/if.h>
#include <sched.h>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cstring>
#include <fstream>

namespace {

// Only root may make a network namespace directly. Others need a user namespace around it, in which they keep their
// ids.
bool enterNamespace()
{
    if (unshare(CLONE_NEWNET) == 0) return true;
    const uid_t user = geteuid();
    const gid_t group = getegid();
    if (unshare(CLONE_NEWUSER | CLONE_NEWNET) != 0) return false;
    std::ofstream("/proc/self/setgroups") << "deny";
    std::ofstream("/proc/self/uid_map") << user << ' ' << user << " 1";
    std::ofstream("/proc/self/gid_map") << group << ' ' << group << " 1";
    return true;
}

bool bringLoopbackUp()
{
    ifreq request{};
    std::strcpy(request.ifr_name, "lo");
    request.ifr_flags = IFF_UP | IFF_LOOPBACK | IFF_RUNNING;
    const int control = socket(AF_INET, SOCK_DGRAM, 0);
    const bool up = ioctl(control, SIOCSIFFLAGS, &request) == 0;
    close(control);
    return up;
}

// Set before main(): a process that has started threads can't enter a user namespace.
const bool isPrivate = enterNamespace() && bringLoopbackUp();

} // namespace

bool hasPrivateNetwork()
{
    return isPrivate;
}

bool enterNewNetwork()
{
    return unshare(CLONE_NEWNET) == 0 && bringLoopbackUp();
}
