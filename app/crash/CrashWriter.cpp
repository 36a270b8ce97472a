/*
 * Catches the signals of a crash and writes a text dump with the registers, the backtrace and the
 * memory map. The constructor installs the handlers; a fatal signal then goes through onSignal to
 * writeDumpFile and on to the callback, whose answer decides whether the process ends there. An
 * uncaught exception takes the same way through abort, once its message is stored. writeDump uses
 * the same writer without a crash. The handler works from static buffers filled beforehand and
 * reads and writes files by plain system calls, since the heap may be damaged by then.
 */
#include "app/crash/CrashWriter.h"

#include <QUuid>

#include <atomic>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <exception>
#include <execinfo.h>
#include <fcntl.h>
#include <sys/syscall.h>
#include <ucontext.h>
#include <unistd.h>

namespace {

constexpr int kSignals[] = {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT};
constexpr size_t kSignalCount = sizeof kSignals / sizeof *kSignals;
constexpr size_t kPathSize = 4096;
constexpr size_t kAlternateStackSize = 64 * 1024;

// A signal handler is given no object, so its state has to be global.
CrashWriter::Callback g_callback = nullptr;
char g_folder[kPathSize] = "";
// The 36 characters of a UUID without braces, and the closing zero.
char g_id[37] = "";
char g_exception[256] = "";
alignas(16) char g_stack[kAlternateStackSize];
struct sigaction g_previous[kSignalCount];
std::terminate_handler g_previousTerminate = nullptr;
// The thread that writes the crash dump; 0 as long as there is none.
std::atomic<long> g_crashingThread{0};

// Text output that needs nothing but write().
class Out
{
public:
    explicit Out(int file) : file_(file) {}
    ~Out() { flush(); }

    Out& operator<<(const char* text)
    {
        while (*text)
            put(*text++);
        return *this;
    }
    // Collects the digits from the lowest up and puts them out in reverse. `digits` is the least
    // width, at most 16: 0x2f with 4 digits gives "002f".
    Out& hex(unsigned long long value, int digits = 1)
    {
        char text[16];
        int count = 0;
        do {
            text[count++] = "0123456789abcdef"[value % 16];
            value /= 16;
        } while (value || count < digits);
        while (count)
            put(text[--count]);
        return *this;
    }
    Out& decimal(long long value)
    {
        if (value < 0) put('-');
        // Negated as unsigned, because the smallest long long has no positive counterpart. The
        // largest magnitude has 19 digits, so text has room.
        unsigned long long rest = value < 0 ? 0ULL - static_cast<unsigned long long>(value) : value;
        char text[20];
        int count = 0;
        do {
            text[count++] = static_cast<char>('0' + rest % 10);
            rest /= 10;
        } while (rest);
        while (count)
            put(text[--count]);
        return *this;
    }
    bool good()
    {
        flush();
        return good_;
    }

private:
    void put(char character)
    {
        if (used_ == sizeof buffer_) flush();
        buffer_[used_++] = character;
    }
    void flush()
    {
        // write() may take only a part, so the loop goes on from there. After a failure good_
        // stays false and later text is dropped.
        for (size_t done = 0; done < used_ && good_;) {
            const ssize_t count = ::write(file_, buffer_ + done, used_ - done);
            if (count > 0)
                done += static_cast<size_t>(count);
            else
                good_ = false;
        }
        used_ = 0;
    }

    int file_;
    char buffer_[512];
    size_t used_ = 0;
    bool good_ = true;
};

// The lines of /proc/self/maps, one after the other.
class MapReader
{
public:
    MapReader() : file_(::open("/proc/self/maps", O_RDONLY | O_CLOEXEC)) {}
    ~MapReader()
    {
        if (file_ >= 0) ::close(file_);
    }

    // Cuts a line to size - 1 characters but still reads it to its end, so that the next call
    // starts at a new line.
    bool next(char* line, size_t size)
    {
        size_t length = 0;
        for (char character; read(character);) {
            if (character == '\n') {
                line[length] = 0;
                return true;
            }
            if (length + 1 < size) line[length++] = character;
        }
        return false;
    }

private:
    bool read(char& character)
    {
        if (position_ == filled_) {
            // A file that could not be opened reads as an empty one.
            const ssize_t count = file_ < 0 ? 0 : ::read(file_, buffer_, sizeof buffer_);
            if (count <= 0) return false;
            filled_ = static_cast<size_t>(count);
            position_ = 0;
        }
        character = buffer_[position_++];
        return true;
    }

    int file_;
    char buffer_[1024];
    size_t position_ = 0;
    size_t filled_ = 0;
};

// Stops at the first character that is not a lower-case hex digit and leaves text there; callers
// step over that separator themselves.
unsigned long long readHex(const char*& text)
{
    unsigned long long value = 0;
    for (;; ++text) {
        if (*text >= '0' && *text <= '9')
            value = value * 16 + static_cast<unsigned>(*text - '0');
        else if (*text >= 'a' && *text <= 'f')
            value = value * 16 + static_cast<unsigned>(*text - 'a' + 10);
        else
            return value;
    }
}

// An address as the file it belongs to and the offset in it, which tools turn into a source line.
void writeFrame(Out& out, unsigned long long address)
{
    out << "  0x";
    out.hex(address, 12);
    MapReader maps;
    char line[512];
    while (maps.next(line, sizeof line)) {
        // A line looks like "7f10a000-7f10c000 r-xp 00002000 08:01 42 /lib/x.so": range, rights,
        // offset in the file, device, inode, path. For address 7f10a010 this gives 0x10 + 0x2000,
        // so "/lib/x.so+0x2010". The end of the range is exclusive. A mapping without a slash,
        // such as [stack], leaves the bare address.
        const char* text = line;
        const unsigned long long begin = readHex(text);
        const unsigned long long end = readHex(++text);
        if (address < begin || address >= end) continue;
        const char* offset = std::strchr(++text, ' ');
        const char* file = std::strchr(line, '/');
        if (offset && file) {
            const unsigned long long fileOffset = readHex(++offset);
            out << " " << file << "+0x";
            out.hex(address - begin + fileOffset);
        }
        break;
    }
    out << "\n";
}

void writeRegisters(Out& out, const ucontext_t& context)
{
#if defined(__x86_64__)
    // The names must keep the order of the indices in gregs, since the loop pairs them by
    // position.
    static constexpr const char* kNames[] = {"r8",  "r9",  "r10", "r11", "r12", "r13", "r14", "r15", "rdi",
                                             "rsi", "rbp", "rbx", "rdx", "rax", "rcx", "rsp", "rip", "efl"};
    for (size_t i = 0; i < sizeof kNames / sizeof *kNames; ++i) {
        out << "  " << kNames[i] << " 0x";
        out.hex(static_cast<unsigned long long>(context.uc_mcontext.gregs[i]), 16) << "\n";
    }
#elif defined(__aarch64__)
    for (int i = 0; i < 31; ++i) {
        out << "  x";
        out.decimal(i) << " 0x";
        out.hex(context.uc_mcontext.regs[i], 16) << "\n";
    }
    out << "  sp 0x";
    out.hex(context.uc_mcontext.sp, 16) << "\n  pc 0x";
    out.hex(context.uc_mcontext.pc, 16) << "\n";
#else
    (void)context;
#endif
}

// info and context are null when there is no crash; the parts that need them are then left out.
bool writeDumpFile(int signal, const siginfo_t* info, const ucontext_t* context)
{
    char path[kPathSize + 64];
    std::snprintf(path, sizeof path, "%s//%s.dmp", g_folder, g_id);
    const int file = ::open(path, O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (file < 0) return false;
    bool good;
    {
        Out out(file);
        out << "signal ";
        out.decimal(signal);
        if (info) {
            out << " code ";
            out.decimal(info->si_code) << " address 0x";
            out.hex(reinterpret_cast<unsigned long long>(info->si_addr));
        }
        out << "\nprocess ";
        out.decimal(::getpid()) << " thread ";
        out.decimal(::syscall(SYS_gettid)) << "\n";
        if (*g_exception) out << "exception " << g_exception << "\n";
        if (context) {
            out << "registers\n";
            writeRegisters(out, *context);
        }
        out << "backtrace\n";
        void* frames[64];
        const int count = ::backtrace(frames, 64);
        for (int i = 0; i < count; ++i)
            writeFrame(out, reinterpret_cast<unsigned long long>(frames[i]));
        out << "memory map\n";
        MapReader maps;
        char line[512];
        while (maps.next(line, sizeof line))
            out << "  " << line << "\n";
        // good() flushes first, so the answer covers the last bytes too.
        good = out.good();
    }
    return ::close(file) == 0 && good;
}

// Makes the next dump's name in advance, since creating it allocates memory.
void prepareNextId()
{
    std::snprintf(g_id, sizeof g_id, "%s", QUuid::createUuid().toByteArray(QUuid::WithoutBraces).constData());
}

void restoreSignals()
{
    for (size_t i = 0; i < kSignalCount; ++i)
        ::sigaction(kSignals[i], &g_previous[i], nullptr);
}

// The first thread to get here writes. When the callback returns true the process ends with 128 +
// signal, 139 for SIGSEGV (11). Otherwise the signal raised at the end stays blocked until this
// handler returns, and then meets the restored handling.
void onSignal(int signal, siginfo_t* info, void* context)
{
    const long thread = ::syscall(SYS_gettid);
    long writer = 0;
    // On failure the exchange puts the writing thread's id into writer, which tells a second
    // thread from the writer itself crashing again.
    if (!g_crashingThread.compare_exchange_strong(writer, thread)) {
        // Another thread is writing already: it ends the process.
        while (writer != thread)
            ::pause();
        // The writing itself went wrong.
        restoreSignals();
        return;
    }
    const bool written = writeDumpFile(signal, info, static_cast<ucontext_t*>(context));
    // Not by _exit: the address sanitizer allocates memory before it, and the crash may have been in malloc.
    if (g_callback && g_callback(g_folder, g_id, written)) ::syscall(SYS_exit_group, 128 + signal);
    // The faulty instruction runs again, or the signal is raised again, and meets the system's own handling.
    restoreSignals();
    ::raise(signal);
}

// Throws the exception again to get at its text. abort() then raises SIGABRT, and the dump written
// for it includes that text. Without a current exception the buffer stays as it is.
void onTerminate()
{
    if (const std::exception_ptr current = std::current_exception()) {
        try {
            std::rethrow_exception(current);
        } catch (const std::exception& error) {
            std::snprintf(g_exception, sizeof g_exception, "%s", error.what());
        } catch (...) {
            std::snprintf(g_exception, sizeof g_exception, "of unknown type");
        }
    }
    std::abort();
}

} // namespace

// One object at a time: a second would save this one's handlers as the previous ones. The id and
// the backtrace library are ready before the first handler is installed.
CrashWriter::CrashWriter(Callback callback)
{
    g_callback = callback;
    prepareNextId();
    // The first backtrace of a process loads a library: not after a crash.
    void* frame;
    ::backtrace(&frame, 1);

    // A stack of its own, so that an overflow of the GUI thread's stack is reported too.
    stack_t stack = {};
    stack.ss_sp = g_stack;
    stack.ss_size = sizeof g_stack;
    ::sigaltstack(&stack, nullptr);

    struct sigaction action = {};
    action.sa_sigaction = onSignal;
    // SA_SIGINFO passes the fault address and registers. SA_ONSTACK takes the alternate stack,
    // which sigaltstack sets for the calling thread only.
    action.sa_flags = SA_SIGINFO | SA_ONSTACK;
    // The other signals stay unblocked, so a different fault during the writing enters onSignal
    // again and is noticed there.
    sigemptyset(&action.sa_mask);
    for (size_t i = 0; i < kSignalCount; ++i)
        ::sigaction(kSignals[i], &action, &g_previous[i]);
    g_previousTerminate = std::set_terminate(onTerminate);
}

// The alternate stack stays registered; its memory is static and remains valid.
CrashWriter::~CrashWriter()
{
    restoreSignals();
    std::set_terminate(g_previousTerminate);
    g_callback = nullptr;
}

void CrashWriter::setDumpFolder(const std::string& folder)
{
    std::snprintf(g_folder, sizeof g_folder, "%s", folder.c_str());
    prepareNextId();
}

// Signal 0 stands for no crash.
bool CrashWriter::writeDump()
{
    const bool written = writeDumpFile(0, nullptr, nullptr);
    const bool handled = g_callback ? g_callback(g_folder, g_id, written) : written;
    // A fresh id, or the next dump would overwrite this one.
    prepareNextId();
    return handled;
}
