/*
 * Runs device operations again and again while the cable falls out one request later in each
 * round, and checks that the device recovers. pullAtEachRequestOf() drives the rounds;
 * reconnect(), writeShows(), testMemory() and commitSettings() hand it an operation, a check and
 * in some cases a preparation. The operation runs on a second thread, so that the calling thread
 * can plug the cable in while the operation is still busy. Subclasses supply the cable, the
 * playback and the view of what the device has stored.
 */
#include "tests/KorDevices/LooseCable.h"

#include "StandAlone/transfer/VAK_DmxComputedStandAloneInterface.h"
#include "devices/interfaces/VAK_FileManagerInterface.h"
#include "runtime/threads/VAK_Thread.h"
#include "simulators/WaitUntil.h"
#include "tests/KorDevices/SmallShow.h"

#include <future>

namespace {

constexpr int kTimeToNotice = 1000; // milliseconds
constexpr char kConfiguration[] = "Show1\\conf.ini";
// Left out of the comparisons in writeShows(), because two writes of the same show at different
// times don't give the same bytes here.
constexpr const char* kFilesWithTheTime[] = {"Show1\\timestamp.sdp2", "Show1\\show_map.xml"};

} // namespace

void LooseCable::pullAtEachRequestOf(const std::function<bool()>& operation, const std::function<void(bool)>& check,
                                     const std::function<void()>& prepare)
{
    bool pulled = true;
    for (int request = 0; pulled && !testing::Test::HasFailure(); ++request) {
        // The two flags go through their four combinations: request 0 is at once and in the same
        // place, 1 elsewhere, 2 late, 3 both, and 4 begins anew.
        const bool elsewhere = request % 2 != 0;
        const bool late = request / 2 % 2 != 0;
        SCOPED_TRACE("pulled at request " + std::to_string(request) + (elsewhere ? ", plugged in elsewhere" : "") +
                     (late ? ", later" : ""));
        if (prepare) prepare();
        pullAtRequest(request);
        std::future<bool> result = std::async(std::launch::async, operation);
        // Waits for whichever comes first. An operation that ends before it reaches request number
        // `request` leaves the cable in, and that makes this the last round.
        waitUntil([&] { return isPulled() || result.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
        // Held before it is plugged in, so that the requests of the recovery don't pull the cable
        // again.
        pulled = holdCable();
        if (pulled && late) VAK_Thread::sleep(kTimeToNotice);
        if (pulled) plugIn(elsewhere);

        // Waits for the end of the operation, so that playsAgain() and `check` don't run beside it
        // on the same device.
        const bool succeeded = result.get();
        EXPECT_TRUE(playsAgain());
        // Only a pulled cable excuses a failure. In the last round the operation has to succeed.
        EXPECT_TRUE(succeeded || pulled);
        check(succeeded);
    }
}

void LooseCable::reconnect(VAK_KorDmxDevice& device)
{
    SCOPED_TRACE("reconnect");
    const auto open = [&] {
        device.close(VAK_Device::Disconnected);
        device.open(true);
        return true; // when it failed, the playback tries again
    };
    pullAtEachRequestOf(open, [](bool) {});
}

void LooseCable::writeShows(VAK_KorDmxDevice& device)
{
    auto* memory = device.findInterface<VAK_DmxComputedStandAloneInterface>();
    if (!memory) return;
    SCOPED_TRACE("write");

    const std::unique_ptr<VAK_CsaShow> shows[] = {makeSmallShow(1), makeSmallShow(2)};
    const auto write = [&](int number) { return memory->writeShow(*shows[number], "Show1", true); };
    auto* files = device.findInterface<VAK_FileManagerInterface>();
    const Bytes settings(200, 1);
    ASSERT_TRUE(!files || files->writeSettingsFile(kConfiguration, settings));
    const auto readMemory = [this] {
        Storage storage = readStorage();
        for (const char* file : kFilesWithTheTime)
            storage.files.erase(file);
        return storage;
    };
    // What each show leaves in the storage when the cable stays in. The later rounds are compared
    // with these.
    Storage written[2];
    for (const int number : {0, 1}) {
        ASSERT_TRUE(write(number));
        written[number] = readMemory();
    }

    int number = 0;
    Storage before;
    const auto prepare = [&] {
        before = readMemory();
        // The rounds write the two shows in turn, beginning with index 1. `write` and `check` read
        // the same variable, so they agree on the show.
        number = 1 - number;
    };
    const auto check = [&](bool succeeded) {
        const Storage after = readMemory();
        // After a failure the memory must be as `prepare` found it, unless the device itself
        // reports the show as broken.
        const Storage& expected = succeeded ? written[number] : before;
        EXPECT_TRUE((!succeeded && memory->isShowBroken()) ||
                    (after.files == expected.files && after.image == expected.image));
        Bytes read;
        // The settings file lies in the folder of the show, and writing a show must not take it
        // away.
        EXPECT_TRUE(!files || (files->readSettingsFile(kConfiguration, read) && read == settings));
    };
    pullAtEachRequestOf([&] { return write(number); }, check, prepare);
}

void LooseCable::testMemory(VAK_KorDmxDevice& device)
{
    auto* memory = device.findInterface<VAK_DmxComputedStandAloneInterface>();
    if (!memory) return;
    SCOPED_TRACE("test");
    pullAtEachRequestOf([&] { return memory->startTest() && memory->stopTest(); }, [](bool) {});
}

void LooseCable::commitSettings(VAK_KorDmxDevice& device)
{
    SCOPED_TRACE("commit");
    auto* files = device.findInterface<VAK_FileManagerInterface>();
    const Bytes settings(200, 1);
    ASSERT_TRUE(!files || files->writeSettingsFile(kConfiguration, settings));
    std::string name;
    int round = 0;
    const auto change = [&] {
        // A new name for each round, "N1", "N2" and so on, so that the name of an earlier round
        // can't pass for the one that this commit should have stored.
        name = "N" + std::to_string(++round);
        VAK_MutexLocker locker(device); // whoever opens it makes the items anew
        device.setNameParameter(name);
        if (VAK_SettingItem* dimmer = device.getSettingItemByName("Dimmer")) dimmer->setValue(round % 2, false);
    };
    const auto check = [&](bool succeeded) {
        EXPECT_TRUE(!succeeded || readStorage().name == name);
        Bytes read;
        EXPECT_TRUE(!files || (files->readSettingsFile(kConfiguration, read) && read.size() == settings.size()));
    };
    pullAtEachRequestOf([&] { return device.commitSettings(); }, check, change);
}
