// Tells the thread sanitizer how Qt orders threads. Linked into every program with Qt of the "threads" build, and into
// no other.
//
// The system's Qt is not instrumented and waits on futexes, so the sanitizer would take everything that passes through
// it for a race. Each function here replaces Qt's own for callers outside that library, calls it, and reports the order
// that it guarantees. Code that begins to use another of Qt's means for threads needs a few lines here.
#include <QCoreApplication>
#include <QFutureWatcher>
#include <QMutex>
#include <QSemaphore>
#include <QThread>
#include <QThreadPool>
#include <QtConcurrent/qtconcurrentthreadengine.h>

#include <dlfcn.h>
#include <sanitizer/tsan_interface.h>

extern "C" const char* __tsan_default_suppressions();
extern "C" const char* __tsan_default_suppressions()
{
    return
        // Of Qt's own work the sanitizer sees the calls of malloc, free and memcpy, but not the locks and reference
        // counts that guard them. Our code is checked in full, also where Qt calls it.
        "called_from_lib:libQt5Core.so\n"
        "called_from_lib:libQt5Gui.so\n"
        "called_from_lib:libQt5DBus.so\n"
        "called_from_lib:libdbus-1.so\n"
        "called_from_lib:libglib-2.0.so\n" // Qt's event loop
        // Qt copies the arguments of a queued signal after QMetaObject::activate below has reported the order.
        "race:QtMetaTypePrivate::QMetaTypeFunctionHelper<*>::Construct\n"
        // The last thread of a map deletes Qt's engine; the count of its threads is hidden in Qt.
        "race:QtConcurrent::ThreadEngine<*>::asynchronousFinish\n";
}

namespace {

// What a thread did before happensBefore(key) is visible to a thread after happensAfter(key).
void happensBefore(const void* key)
{
    __tsan_release(const_cast<void*>(key));
}

void happensAfter(const void* key)
{
    __tsan_acquire(const_cast<void*>(key));
}

// Keys for what has no address that both sides know.
int anySignal;
int anyAwaitedCall;
int anyFuture;

// Calls the function of Qt that has this symbol. The object of a member function is the first argument.
template <class Result = void, class... Arguments>
Result callQt(const char* symbol, Arguments... arguments)
{
    return reinterpret_cast<Result (*)(Arguments...)>(dlsym(RTLD_NEXT, symbol))(arguments...);
}

} // namespace

// --- Locks ---

void QMutex::lock() noexcept
{
    callQt("_ZN6QMutex4lockEv", this);
    happensAfter(this);
}

void QMutex::unlock() noexcept
{
    happensBefore(this);
    callQt("_ZN6QMutex6unlockEv", this);
}

void QSemaphore::release(int count)
{
    happensBefore(this);
    callQt("_ZN10QSemaphore7releaseEi", this, count);
}

void QSemaphore::acquire(int count)
{
    callQt("_ZN10QSemaphore7acquireEi", this, count);
    happensAfter(this);
}

bool QSemaphore::tryAcquire(int count)
{
    return tryAcquire(count, 0);
}

bool QSemaphore::tryAcquire(int count, int timeout)
{
    const bool acquired = callQt<bool>("_ZN10QSemaphore10tryAcquireEii", this, count, timeout);
    if (acquired) happensAfter(this);
    return acquired;
}

// --- The end of a thread. The sanitizer sees its start by itself. ---

void QThread::start(Priority priority)
{
    connect(this, &QThread::finished, [this] { happensBefore(this); });
    callQt("_ZN7QThread5startENS_8PriorityE", this, priority);
}

bool QThread::wait(QDeadlineTimer deadline)
{
    const bool ended = callQt<bool>("_ZN7QThread4waitE14QDeadlineTimer", this, deadline);
    if (ended) happensAfter(this);
    return ended;
}

bool QThread::isFinished() const
{
    const bool ended = callQt<bool>("_ZNK7QThread10isFinishedEv", this);
    if (ended) happensAfter(this);
    return ended;
}

// --- Queued signals and calls ---

namespace {

// Qt calls this before it delivers an event; the second argument is the event.
bool beforeEvent(void** arguments)
{
    if (static_cast<QEvent*>(arguments[1])->type() == QEvent::MetaCall) happensAfter(&anySignal);
    return false;
}

const bool watchesEvents = QInternal::registerCallback(QInternal::EventNotifyCallback, beforeEvent);

// Stands in for a function that one thread hands to Qt, another calls, and either destroys.
class OrderedCall : public QtPrivate::QSlotObjectBase
{
public:
    OrderedCall(QSlotObjectBase* function, Qt::ConnectionType type)
        : QSlotObjectBase(&perform), function_(function), isAwaited_(type == Qt::BlockingQueuedConnection)
    {
        happensBefore(this);
    }

private:
    static void perform(int operation, QSlotObjectBase* base, QObject* receiver, void** arguments, bool* isEqual)
    {
        auto* self = static_cast<OrderedCall*>(base);
        happensAfter(self);
        if (operation == Call) {
            self->function_->call(receiver, arguments);
            if (self->isAwaited_) happensBefore(&anyAwaitedCall);
            happensBefore(self);
        } else if (operation == Compare) {
            *isEqual = self->function_->compare(arguments);
        } else if (operation == Destroy) {
            self->function_->destroyIfLastRef();
            delete self;
        }
    }

    QSlotObjectBase* function_;
    bool isAwaited_;
};

} // namespace

QMetaObject::Connection QObject::connectImpl(const QObject* sender, void** signal, const QObject* receiver, void** slot,
                                             QtPrivate::QSlotObjectBase* function, Qt::ConnectionType type,
                                             const int* argumentTypes, const QMetaObject* senderType)
{
    if (type == Qt::BlockingQueuedConnection) function = new OrderedCall(function, type);
    return callQt<QMetaObject::Connection>(
        "_ZN7QObject11connectImplEPKS_PPvS1_S3_PN9QtPrivate15QSlotObjectBaseEN2Qt14ConnectionTypeEPKiPK11QMetaObject",
        sender, signal, receiver, slot, function, type, argumentTypes, senderType);
}

void QMetaObject::activate(QObject* sender, const QMetaObject* senderType, int signal, void** arguments)
{
    happensBefore(&anySignal);
    callQt("_ZN11QMetaObject8activateEP7QObjectPKS_iPPv", sender, senderType, signal, arguments);
    happensAfter(&anyAwaitedCall);
}

bool QMetaObject::invokeMethodImpl(QObject* receiver, QtPrivate::QSlotObjectBase* function, Qt::ConnectionType type,
                                   void* result)
{
    const bool invoked = callQt<bool>(
        "_ZN11QMetaObject16invokeMethodImplEP7QObjectPN9QtPrivate15QSlotObjectBaseEN2Qt14ConnectionTypeEPv", receiver,
        new OrderedCall(function, type), type, result);
    if (type == Qt::BlockingQueuedConnection) happensAfter(&anyAwaitedCall);
    return invoked;
}

// --- QtConcurrent ---

namespace {

class OrderedTask : public QRunnable
{
public:
    explicit OrderedTask(QRunnable* task) : task_(task) { happensBefore(this); }

    void run() override
    {
        happensAfter(this);
        const bool isOwned = task_->autoDelete();
        task_->run();
        if (isOwned) delete task_;
    }

private:
    QRunnable* task_;
};

} // namespace

void QThreadPool::start(QRunnable* task, int priority)
{
    callQt("_ZN11QThreadPool5startEP9QRunnablei", this, new OrderedTask(task), priority);
}

void QFutureInterfaceBase::reportFinished()
{
    happensBefore(&anyFuture);
    callQt("_ZN20QFutureInterfaceBase14reportFinishedEv", this);
}

void QFutureWatcherBase::waitForFinished()
{
    callQt("_ZN18QFutureWatcherBase15waitForFinishedEv", this);
    happensAfter(&anyFuture);
}

bool QFutureWatcherBase::isRunning() const
{
    const bool isRunning = callQt<bool>("_ZNK18QFutureWatcherBase9isRunningEv", this);
    if (!isRunning) happensAfter(&anyFuture);
    return isRunning;
}

void QFutureInterfaceBase::waitForFinished()
{
    callQt("_ZN20QFutureInterfaceBase15waitForFinishedEv", this);
    happensAfter(&anyFuture);
}

// The engine of a map starts further threads of the pool with itself as their task.
bool QThreadPool::tryStart(QRunnable* engine)
{
    happensBefore(engine);
    return callQt<bool>("_ZN11QThreadPool8tryStartEP9QRunnable", this, engine);
}

void QtConcurrent::ThreadEngineBase::run()
{
    happensAfter(this);
    callQt("_ZN12QtConcurrent16ThreadEngineBase3runEv", this);
}

// Each of them asks this after every batch of items. The end of run() is too late: the caller is awake by then.
bool QtConcurrent::ThreadEngineBase::isCanceled()
{
    happensBefore(&anyFuture);
    return callQt<bool>("_ZN12QtConcurrent16ThreadEngineBase10isCanceledEv", this);
}
