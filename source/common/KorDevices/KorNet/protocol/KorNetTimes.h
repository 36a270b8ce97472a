#pragma once

#include <cstdint>

// How long the program waits for an interface on Ethernet, in milliseconds of the library's clock.
//
// Answers on the command link are waited for in tries of a second. Tries multiply: a chunk of a file is sent up to
// kSendsOfFileChunk times, and each time its acknowledgement gets the tries of the family's LinkRules, so a silent
// Bront1 is given up after 3 x 10 x 1 s. When another thread closes the device, every wait ends within one try.
namespace KorNet {

constexpr int kTryTime = 1000;

// An interface ends a session in which it hears nothing.
constexpr int kKeepAlivePeriod = 5000;
constexpr int kKeepAliveTries = 3;

// Finding interfaces. An enumeration allows ten times what the first answer took, within these limits.
constexpr int kShortestSearch = 2000;
constexpr int kLongestSearch = 7000;
constexpr int kSearchFactor = 10;
constexpr int kPollPeriod = 15000; // between two polls of all networks
constexpr int kReachableTime = 1000;
constexpr int kIdentityTime = 2000; // before an opening that needs a new answer
constexpr int kPollPause = 100;     // between two polls of one interface

// Setting up a command link: what each request is given, the pause before the next one included.
constexpr unsigned kRequestTimes[] = {1600, 2400, 3200};
constexpr unsigned kTimeAfterFailedSend = 300;
// After this long without the cable the link counts as lost, also for models that acknowledge nothing.
constexpr int kDeliveryTime = 20000;

// Commands
constexpr int kModeTries = 10;
constexpr int kEraseTries = 300;
constexpr int kSendsOfFileChunk = 3;
constexpr int kSendsOfImageChunk = 5;
constexpr int kReadTime = 10000; // for each chunk of a file or an image
// A closing device waits no longer than this for the last answer: its interface may be gone.
constexpr int kFarewellTime = 500;

// Coming back after a restart, a change of address or an update: rounds of a poll and this pause.
constexpr int kRoundTime = 500;
constexpr int kRestartRounds = 11;
constexpr int kAddressRounds = 6;
constexpr std::int64_t kUpdateTime = 600000;

// The link for remote control
constexpr int kRemoteSocketTime = 5000;
constexpr int kRemoteChunkTime = 3000;

} // namespace KorNet
