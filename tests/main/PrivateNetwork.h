// Every test program, and the benchmarks, move into a network namespace of their own before main() runs. It has only
// the loopback, so no broadcast leaves the machine and every fixed port is free. Programs that a test starts inherit
// it.
#pragma once

// False on a system that allows no namespaces. Tests that broadcast on every adapter must not run there.
bool hasPrivateNetwork();

// Moves this thread, and the threads and programs that it starts from now on, into another private network. Whatever an
// earlier test has left running in this process holds no port there.
bool enterNewNetwork();
