/*
 * Plays the kernel's part for libusb within the test's own process. plug() describes a device to
 * umockdev's testbed and attaches a handler to its node, through which libusb's ioctls reach
 * Node::handle(). A submitted transfer is only put in a list; the simulated device is asked for
 * its answer when libusb tries to reap, and again at each further attempt while the answer is
 * pending. unplug() sets a flag that ends waiting transfers and refuses most new requests, then
 * removes the device from the testbed. All this needs umockdev's library preloaded, so the program
 * restarts itself before main() if it isn't.
 */
#include "tests/libusb/MockedKernel.h"

#include "runtime/VAK_Text.h"

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <functional>

#include <linux/usbdevice_fs.h>
#include <sys/ioctl.h>
#include <umockdev.h>
#include <unistd.h>

namespace {

// Starts the program anew with umockdev's library between it and the system. The address sanitizer wants to be the
// first one, but works behind it.
[[gnu::constructor]] void startUnderUmockdev(int, char** arguments, char**)
{
    // Keeps what the variable already holds and adds the text after a colon, which separates
    // entries in both variables. An unset LD_PRELOAD becomes ":libumockdev-preload.so.0".
    const auto append = [](const char* variable, const char* text) {
        const char* old = getenv(variable);
        setenv(variable, (std::string(old ? old : "") + ':' + text).c_str(), 1);
    };
    constexpr const char* kLibrary = "libumockdev-preload.so.0";
    const char* preloaded = getenv("LD_PRELOAD");
    // Ends the cycle: the restarted program finds the library here and goes on to main().
    if (preloaded && strstr(preloaded, kLibrary)) return;
    append("LD_PRELOAD", kLibrary);
    append("ASAN_OPTIONS", "verify_asan_link_order=0");
    // The new image gets the same arguments and the environment as changed above. This call
    // returns only if it fails.
    execv("/proc/self/exe", arguments);
}

using Bytes = std::vector<std::uint8_t>;

// Without the leading /sys, as the "P:" line of a description wants it; unplug() puts that in
// front.
const std::string kSysPath = "/devices/1-1";
// The buffer of a control transfer begins with the setup packet; the data follows it.
constexpr std::size_t kSetupSize = 8;
constexpr std::uint8_t kFromDevice = 0x80;
constexpr std::uint8_t kStandardRequests = 0x60; // no bit of these set
// The device descriptor refers to its texts by these two numbers, and textDescriptor() is asked
// for them.
constexpr std::uint8_t kProductText = 2;
constexpr std::uint8_t kSerialText = 3;
constexpr int kPause = 200; // microseconds between two looks at a transfer that waits for its device

// A transfer that libusb has handed over and not taken back.
struct Urb
{
    UMockdevIoctlClient* client; // who has opened the device, for each opening another one
    // libusb's usbdevfs_urb. Its client_addr is the address by which libusb knows the transfer.
    UMockdevIoctlData* record;
    UMockdevIoctlData* buffer;
    // A discarded transfer stays in the list, because libusb still has to reap it.
    bool discarded = false;
};

} // namespace

// The file of a plugged device, /dev/bus/usb/001/002.
struct MockedKernel::Node
{
    const std::string path;
    const std::shared_ptr<SimulatedUsbDevice> hardware;
    // Set on the thread that calls unplug(), read on the handler's.
    std::atomic<bool> unplugged{false};
    // Only the handler's thread uses these.
    std::list<Urb> urbs;
    UMockdevIoctlClient* owner = nullptr; // of the interface
    // NodeHandler points to this member and the lambda holds this, so a Node must never move. The
    // std::list of nodes guarantees that.
    const std::function<bool(UMockdevIoctlClient*)> onRequest = [this](UMockdevIoctlClient* client) {
        return handle(client);
    };

    Node(std::string path, std::shared_ptr<SimulatedUsbDevice> hardware)
        : path(std::move(path)), hardware(std::move(hardware))
    {
    }
    ~Node()
    {
        // Transfers that were never reaped still hold their references.
        for (Urb& urb : urbs)
            release(urb);
    }

    // Gives back the three references that submit() took. Urb has no destructor, so whoever drops
    // one from the list must call this first.
    static void release(Urb& urb)
    {
        g_object_unref(urb.client);
        g_object_unref(urb.buffer);
        g_object_unref(urb.record);
    }

    bool handle(UMockdevIoctlClient* client)
    {
        const unsigned long request = umockdev_ioctl_client_get_request(client);
        UMockdevIoctlData* argument = umockdev_ioctl_client_get_arg(client);
        long result = 0;
        int error = 0;
        // Transfers that were under way can still be discarded and reaped after the unplugging;
        // finish() then ends them with -ENODEV.
        if (unplugged && request != USBDEVFS_REAPURBNDELAY && request != USBDEVFS_DISCARDURB)
            error = ENODEV;
        else
            switch (request) {
            case USBDEVFS_GET_CAPABILITIES: {
                // With no capability offered, libusb keeps to the basic requests.
                std::uint32_t none = 0;
                UMockdevIoctlData* answer = umockdev_ioctl_data_resolve(argument, 0, sizeof none, nullptr);
                umockdev_ioctl_data_update(answer, 0, reinterpret_cast<guint8*>(&none), sizeof none);
                g_object_unref(answer);
                break;
            }
            case USBDEVFS_SUBMITURB:
                submit(client, argument);
                break;
            case USBDEVFS_DISCARDURB:
                error = discard(addressIn(argument)) ? 0 : EINVAL;
                break;
            case USBDEVFS_REAPURBNDELAY:
                error = reap(client, argument) ? 0 : EAGAIN;
                break;
            case USBDEVFS_GETDRIVER:
            case USBDEVFS_IOCTL: // would take the device from a driver
                // Says that no driver holds the interface, so there is nothing to detach.
                error = ENODATA;
                break;
            case USBDEVFS_CLAIMINTERFACE:
                // Another opening of the same node is refused until the owner releases the
                // interface; a repeated claim by the owner succeeds.
                if (owner != nullptr && owner != client)
                    error = EBUSY;
                else
                    owner = client;
                break;
            case USBDEVFS_RELEASEINTERFACE:
                if (owner == client) owner = nullptr;
                break;
            case USBDEVFS_CLEAR_HALT:
            case USBDEVFS_RESET:
                break;
            default:
                // What Linux answers to an ioctl that a file doesn't know.
                error = ENOTTY;
            }
        if (error != 0) result = -1;
        umockdev_ioctl_client_complete(client, result, error);
        return true;
    }

    static unsigned long addressIn(UMockdevIoctlData* argument)
    {
        // For a discard, the ioctl's argument is itself the address of the urb. It is only
        // compared as a number and never followed.
        unsigned long address = 0;
        std::memcpy(&address, argument->data, sizeof address);
        return address;
    }

    void submit(UMockdevIoctlClient* client, UMockdevIoctlData* argument)
    {
        // Two pointers are followed into libusb's memory: from the argument to the urb, then from
        // the urb's buffer field to as many bytes as buffer_length says.
        UMockdevIoctlData* record = umockdev_ioctl_data_resolve(argument, 0, sizeof(usbdevfs_urb), nullptr);
        const auto* urb = reinterpret_cast<const usbdevfs_urb*>(record->data);
        UMockdevIoctlData* buffer =
            umockdev_ioctl_data_resolve(record, offsetof(usbdevfs_urb, buffer), urb->buffer_length, nullptr);
        // The list needs its own reference to the client, as the transfer outlives this request.
        urbs.push_back({static_cast<UMockdevIoctlClient*>(g_object_ref(client)), record, buffer});
    }

    bool discard(unsigned long address)
    {
        const auto found =
            std::find_if(urbs.begin(), urbs.end(), [=](const Urb& urb) { return urb.record->client_addr == address; });
        if (found == urbs.end()) return false;
        found->discarded = true;
        return true;
    }

    // Hands back the first transfer that has ended.
    bool reap(UMockdevIoctlClient* client, UMockdevIoctlData* argument)
    {
        for (auto urb = urbs.begin(); urb != urbs.end(); ++urb) {
            // Transfers of other openings are left alone, and one that still waits doesn't hold up
            // those behind it.
            if (urb->client != client || !finish(*urb)) continue;
            UMockdevIoctlData* place = umockdev_ioctl_data_resolve(argument, 0, sizeof(void*), nullptr);
            // libusb gets back the address of its own urb and recognises the transfer by it.
            // finish() has filled in status, length and data by then.
            umockdev_ioctl_data_set_ptr(place, 0, urb->record);
            g_object_unref(place);
            release(*urb);
            urbs.erase(urb);
            return true;
        }
        // Slows down a caller that asks again at once while its transfers wait.
        g_usleep(kPause);
        return false;
    }

    bool finish(Urb& urb)
    {
        // Works on copies, so a transfer that is still pending leaves libusb's memory untouched
        // and can be tried afresh at the next reap.
        auto record = *reinterpret_cast<usbdevfs_urb*>(urb.record->data);
        Bytes buffer(urb.buffer->data, urb.buffer->data + urb.buffer->data_len);
        // Unplugging takes precedence over a discard, and either ends the transfer without asking
        // the device.
        std::int32_t result = UsbCancelled;
        if (unplugged)
            result = UsbDisconnected;
        else if (!urb.discarded)
            result = record.type == USBDEVFS_URB_TYPE_CONTROL ? control(buffer, record.actual_length)
                                                              : bulk(record.endpoint, buffer, record.actual_length);
        if (result == UsbPending) return false;
        record.status = statusOf(result);
        if (!buffer.empty()) umockdev_ioctl_data_update(urb.buffer, 0, buffer.data(), buffer.size());
        umockdev_ioctl_data_update(urb.record, 0, reinterpret_cast<guint8*>(&record), sizeof record);
        return true;
    }

    static int statusOf(std::int32_t result)
    {
        // The negative errno values that Linux puts into a urb's status, from which libusb tells
        // how the transfer ended.
        switch (result) {
        case UsbSuccess:
            return 0;
        case UsbStalled:
            return -EPIPE;
        case UsbCancelled:
            return -ENOENT;
        case UsbDisconnected:
            return -ENODEV;
        default:
            return -EPROTO;
        }
    }

    std::int32_t control(Bytes& buffer, int& moved)
    {
        const std::uint8_t type = buffer[0];
        // Words in the setup packet have their low byte first: the bytes 3, 3 give the value
        // 0x0303.
        const UsbConnection::Request request{(type & kFromDevice) != 0, buffer[1],
                                             std::uint16_t(buffer[2] | buffer[3] << 8),
                                             std::uint16_t(buffer[4] | buffer[5] << 8)};
        Bytes data(buffer.begin() + kSetupSize, buffer.end());
        std::int32_t result = UsbSuccess;
        // A standard request is taken as one for a text, and the low byte of its value selects
        // which: 0x0303 asks for text 3, the serial number. Other requests go to the simulated
        // device as endpoint 0.
        if ((type & kStandardRequests) == 0)
            data = textDescriptor(request.value & 0xFF, data.size());
        else
            result = hardware->answer(0, request, data);
        return moveBack(result, request.fromDevice, data, buffer, kSetupSize, moved);
    }

    std::int32_t bulk(std::uint8_t endpoint, Bytes& buffer, int& moved)
    {
        // The device works on a copy. The size that it leaves there counts as the number of bytes
        // moved, while the transfer's own buffer keeps its length.
        Bytes data = buffer;
        const std::int32_t result = hardware->answer(endpoint, {}, data);
        return moveBack(result, endpoint & kFromDevice, data, buffer, 0, moved);
    }

    static std::int32_t moveBack(std::int32_t result, bool reads, const Bytes& data, Bytes& buffer, std::size_t offset,
                                 int& moved)
    {
        if (result != UsbSuccess) return result;
        // The setup packet doesn't count. A read of the 8-byte clock has a buffer of 16 bytes; its
        // data goes in from offset 8, and moved is 8. The data must fit behind the offset, since
        // the buffer doesn't grow.
        moved = static_cast<int>(data.size());
        if (reads) std::copy(data.begin(), data.end(), buffer.begin() + offset);
        return result;
    }

    Bytes textDescriptor(int index, std::size_t room)
    {
        const std::string& text = index == kSerialText ? hardware->serialNumber : hardware->productName;
        // Length, type 3, then two bytes for each letter, low byte first. A text of 7 letters
        // makes 2 + 2 * 7 = 16 bytes.
        Bytes descriptor{std::uint8_t(2 + 2 * text.size()), 3};
        for (const char letter : text)
            descriptor.insert(descriptor.end(), {std::uint8_t(letter), 0});
        // If there is less room, the text is cut off, but the first byte still tells the full
        // length.
        descriptor.resize(std::min(room, descriptor.size()));
        return descriptor;
    }
};

namespace {

struct NodeHandler
{
    // Has to be the first member: GObject treats a pointer to the handler as one to its parent.
    UMockdevIoctlBase parent;
    // Borrowed from a Node, and set by plug() right after the handler is made.
    const std::function<bool(UMockdevIoctlClient*)>* handle;
};
struct NodeHandlerClass
{
    UMockdevIoctlBaseClass parent;
};

G_DEFINE_TYPE(NodeHandler, node_handler, UMOCKDEV_TYPE_IOCTL_BASE)

void node_handler_init(NodeHandler*) {}
void node_handler_class_init(NodeHandlerClass* type)
{
    type->parent.handle_ioctl = [](UMockdevIoctlBase* base, UMockdevIoctlClient* client) -> gboolean {
        return (*reinterpret_cast<NodeHandler*>(base)->handle)(client);
    };
}

// Of the device, its configuration, its interface and four bulk endpoints.
Bytes makeDescriptors(const SimulatedUsbDevice& hardware)
{
    const auto low = [](std::uint16_t word) { return std::uint8_t(word); };
    const auto high = [](std::uint16_t word) { return std::uint8_t(word >> 8); };
    // Numbers of two bytes go in with the low one first, so vendor 0x6244 becomes 0x44, 0x62.
    // Class 0xFF means vendor-specific, and the last byte is the count of configurations.
    Bytes bytes{18,
                1,
                0,
                2,
                0xFF,
                0,
                0,
                64,
                low(hardware.vendorId),
                high(hardware.vendorId),
                low(hardware.productId),
                high(hardware.productId),
                low(hardware.revision),
                high(hardware.revision),
                0,
                kProductText,
                kSerialText,
                1};
    // The third byte is the total length of configuration, interface and endpoints: 9 + 9 + 4 * 7
    // = 46. Another endpoint changes this sum and the count of 4 in the interface below.
    bytes.insert(bytes.end(), {9, 2, 9 + 9 + 4 * 7, 0, 1, 1, 0, 0x80, 50});
    bytes.insert(bytes.end(), {9, 4, 0, 0, 4, 0xFF, 0, 0, 0});
    // Type 5 is an endpoint, attribute 2 means bulk, and 64 is the largest packet.
    for (const std::uint8_t endpoint : {0x02, 0x82, 0x05, 0x85})
        bytes.insert(bytes.end(), {7, 5, endpoint, 2, 64, 0, 0});
    return bytes;
}

} // namespace

MockedKernel::MockedKernel() : testbed(umockdev_testbed_new()) {}

MockedKernel::~MockedKernel()
{
    unplug();
    // Old nodes stay attached after their unplugging, as the program may still use them. They must
    // be detached before the list is destroyed, because the handlers point into it.
    for (const Node& node : nodes)
        umockdev_testbed_detach_ioctl(testbed, node.path.c_str(), nullptr);
    g_object_unref(testbed);
}

void MockedKernel::plug(std::shared_ptr<SimulatedUsbDevice> hardware)
{
    // Nodes are never removed from the list, so no number comes twice: the first plug gets 002,
    // the second 003.
    const int number = static_cast<int>(nodes.size()) + 2; // the hub is 1
    const std::string name = formatString("bus/usb/001/%03d", number);
    std::string description = "P: " + kSysPath + "\nN: " + name +
                              "\nE: SUBSYSTEM=usb\nE: DEVTYPE=usb_device\nE: DEVNAME=/dev/" + name +
                              "\nA: busnum=1\nA: devnum=" + std::to_string(number) +
                              "\nA: speed=12\nA: bConfigurationValue=1\nH: descriptors=";
    // Must come before the hardware is moved into the node below.
    for (const std::uint8_t byte : makeDescriptors(*hardware))
        description += formatString("%02X", byte);

    Node& node = nodes.emplace_back("/dev/" + name, std::move(hardware));
    auto* handler = static_cast<NodeHandler*>(g_object_new(node_handler_get_type(), nullptr));
    handler->handle = &node.onRequest;
    // Done before the testbed gets the device, so that whoever opens it at once already meets the
    // handler.
    umockdev_testbed_attach_ioctl(testbed, node.path.c_str(), &handler->parent, nullptr);
    g_object_unref(handler);
    umockdev_testbed_add_from_string(testbed, (description + '\n').c_str(), nullptr);
    isPlugged = true;
}

void MockedKernel::unplug()
{
    // The destructor calls this too, perhaps after a test has already pulled the plug.
    if (!isPlugged) return;
    isPlugged = false;
    // Set before the notice goes out, so a program that reacts to the notice already finds the
    // device gone.
    nodes.back().unplugged = true;
    umockdev_testbed_uevent(testbed, ("/sys" + kSysPath).c_str(), "remove");
    umockdev_testbed_remove_device(testbed, ("/sys" + kSysPath).c_str());
}
