/*
 * Shows how much of the interface's memory the current show takes, and runs the commands that
 * write, read, erase and test that memory. A refresh collects the limits under the playback lock,
 * fills the channel list and ends in OnChangeParam, which recounts the show and decides whether
 * Write is on. The size of the memory is asked in the background and corrects the counts when it
 * arrives. Commands go through transfer or test, which reserve the interface and work behind a
 * BusyDialog, and end with an error code that report turns into a message. While progressDialog_
 * is set, refreshes do nothing.
 */
#include "views/standalone/QViewStandAlone.h"

#include "Core/show/CORVShow.h"
#include "Core/show/QORVTimerLocker.h"
#include "StandAlone/computed/VAK_CsaShow.h"
#include "app/MainWindowInterface.h"
#include "app/ORV.h"
#include "app/playback/DmxInterface.h"
#include "devices/VAK_Device.h"
#include "runtime/VAK_Error.h"
#include "runtime/VAK_Tables.h"
#include "support/ARACrypt.h"
#include "support/QtTralex.h"
#include "support/dialogs/BusyDialog.h"
#include "support/dialogs/Dialogs.h"
#include "views/Margins.h"
#include "views/standalone/MemoryTexts.h"
#include "views/standalone/ShowConversion.h"

#include <QComboBox>
#include <QCryptographicHash>
#include <QFormLayout>
#include <QLabel>
#include <QPainter>
#include <QPixmapCache>
#include <QProgressBar>
#include <QPushButton>
#include <QScopedValueRollback>
#include <QStyle>
#include <QSvgRenderer>
#include <QtConcurrentRun>

#include <optional>

namespace {

constexpr int kChannelStep = 4;
constexpr QSize kRenderedPicture(400, 400);
constexpr int kPictureHeight = 250;
constexpr int kPictureFrame = 300;
constexpr int kCapacityBarHeight = 14; // as high as a row, an empty bar looks like a text field
// The copy of the show file that travels with a sampled show.
constexpr char kShowFileEntry[] = "show.kwm";
constexpr std::size_t kBront2ASceneLamps = 8;

VAK_Device* firstDevice()
{
    return theApp()->getDmxInterface()->getDevice(0);
}

VAK_DmxComputedStandAloneInterface* firstMemory()
{
    return theApp()->getDmxInterface()->getStandAloneInterface(0);
}

// Decides the form of a transfer: with a file manager the show file travels along and is read
// back, without one the show is rebuilt from the image.
bool keepsFiles()
{
    return theApp()->getDmxInterface()->getFileManagerInterface(0) != nullptr;
}

// On the thread that does the work.
int errorOf(const std::function<bool()>& work)
{
    createError(VAK_UnknownError); // a failure may record nothing, and the thread has served others
    return work() ? VAK_NoError : lastError();
}

bool isShowBroken()
{
    return firstMemory() && firstMemory()->isShowBroken();
}

// A device can be listed and still be closed, so both are checked.
bool isDeviceOpen()
{
    return firstDevice() && firstDevice()->isOpen();
}

QLabel* makeCount(const char* name, const char* text)
{
    auto* label = new QLabel(QtTralex::tr(text));
    label->setObjectName(name);
    return label;
}

// The style sheet marks what is beyond its limit: it is why Write is off.
void showCount(QLabel& label, const MemoryUse::Count& count)
{
    label.setText(QString("%1/%2").arg(count.used).arg(count.maximum));
    label.setProperty("exceeded", !count.fits());
    // Qt evaluates the property selectors of a style sheet when a widget is polished. Without this
    // pair the label would keep its old look after "exceeded" has changed.
    label.style()->unpolish(&label);
    label.style()->polish(&label);
}

} // namespace

// The widgets are made without a parent; the layouts below hand them over to the panel and the
// form. The counts show placeholders until OnChangeParam fills them in.
QViewStandAlone::QViewStandAlone(QWidget* parent)
    : QFrame(parent), picture_(new QLabel), writeButton_(makeButton("Write memory...", &QViewStandAlone::OnWrite)),
      eraseButton_(makeButton("Erase memory", &QViewStandAlone::OnErase)),
      readButton_(makeButton("Read memory...", &QViewStandAlone::OnRead)),
      testButton_(makeButton("Test", &QViewStandAlone::OnTest)), firstChannel_(new QComboBox),
      lastChannel_(new QComboBox), portTriggers_(makeCount("portTriggers", "0/255")),
      timeTriggers_(makeCount("timeTriggers", "0/40")), scenes_(makeCount("scenes", "0/255")),
      steps_(makeCount("steps", "0/255")), capacity_(new QProgressBar), obstacle_(new QLabel)
{
    setObjectName("mainView");
    setMinimumHeight(10);
    picture_->setFixedSize(kPictureFrame, kPictureHeight);
    picture_->setAlignment(Qt::AlignCenter);
    firstChannel_->addItem("1");
    lastChannel_->setObjectName("lastChannel");
    capacity_->setTextVisible(false);
    capacity_->setFixedHeight(kCapacityBarHeight);
    obstacle_->setObjectName("obstacle");
    obstacle_->setWordWrap(true); // the longest must not widen the row of buttons
    // Room for two sentences. Qt would ask for twice as much, and the faders of a laptop would cover the last line.
    obstacle_->setMinimumHeight(2 * obstacle_->fontMetrics().height());
    obstacle_->setProperty("exceeded", true);

    auto* panel = new QFrame;
    panel->setObjectName("standAlonePanel");
    auto* grid = new QGridLayout(panel);
    grid->setSizeConstraint(QLayout::SetMinimumSize); // the splitter covers rows instead of crushing them
    grid->addWidget(picture_, 0, 0, 2, 1);
    int column = 1;
    // The buttons take columns 1 to 4, which the form below them spans. The column then stands at
    // 5, where the spacer takes the spare width.
    for (QPushButton* button : {writeButton_, eraseButton_, readButton_, testButton_})
        grid->addWidget(button, 0, column++);
    grid->addWidget(makeForm(), 1, 1, 1, 4);
    grid->addItem(new QSpacerItem(40, 20, QSizePolicy::Expanding, QSizePolicy::Minimum), 0, column, 2, 1);
    grid->setRowStretch(2, 1);

    auto* title = new QLabel(QtTralex::tr("Control your lights without computer..."));
    title->setObjectName("labelTitle");
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(kViewMargins);
    layout->addWidget(title);
    layout->addWidget(panel, 1);

    connect(lastChannel_, qOverload<int>(&QComboBox::currentIndexChanged), this, &QViewStandAlone::OnChangeParam);
    // The signal is emitted in the thread of the transfer. As this object lives in the GUI thread,
    // Qt queues the call, and the slot may touch the dialog.
    connect(this, &QViewStandAlone::progressDialogUpdate, this, &QViewStandAlone::OnProgressDialogUpdate);
    connect(&sizeReader_, &QFutureWatcherBase::finished, this, &QViewStandAlone::takeMemorySize);
    // Asked here directly, so that the first refresh already has a size to compare with; later
    // queries go through askMemorySize.
    if (Memory* memory = firstMemory()) memorySize_ = memory->getMemorySize();
}

QViewStandAlone::~QViewStandAlone()
{
    // A size query may still be running in the pool, and it uses the memory of the interface. It
    // must not outlive the view.
    sizeReader_.waitForFinished();
}

QPushButton* QViewStandAlone::makeButton(const char* text, void (QViewStandAlone::*slot)())
{
    auto* button = new QPushButton(QtTralex::tr(text));
    button->setObjectName("viewStandAlone");
    connect(button, &QPushButton::clicked, this, slot);
    return button;
}

QWidget* QViewStandAlone::makeForm()
{
    auto* widget = new QWidget;
    auto* form = new QFormLayout(widget);
    form->setContentsMargins(0, 4, 0, 0);
    form->setFieldGrowthPolicy(QFormLayout::AllNonFixedFieldsGrow);
    form->setHorizontalSpacing(20);
    form->setVerticalSpacing(6); // more would not fit above the faders of a laptop
    const std::pair<const char*, QWidget*> rows[] = {{"First DMX channel", firstChannel_},
                                                     {"Last DMX channel", lastChannel_},
                                                     {"Number of port triggers", portTriggers_},
                                                     {"Number of time triggers", timeTriggers_},
                                                     {"Number of scenes", scenes_},
                                                     {"Number of steps", steps_}};
    for (const auto& [text, field] : rows) {
        auto* label = new QLabel(QtTralex::tr(text));
        label->setObjectName("label2");
        form->addRow(label, field);
    }
    form->addRow(capacity_);
    form->addRow(obstacle_);
    return widget;
}

// --- Whether the show fits ---

void QViewStandAlone::OnUpdate()
{
    // The bar paints itself at once, which has to wait for the window system.
    QORVTimerLocker::afterwards(this, [this] {
        // Checked when the call runs, not when it is requested: the tab may have been left in
        // between.
        if (isVisible()) refreshButtons();
    });
}

void QViewStandAlone::updateView()
{
    // deviceOpen_ changes only in refreshView. While the tab is hidden the difference therefore
    // remains, and a later tick refreshes the view once it is visible.
    if (isDeviceOpen() != deviceOpen_) OnUpdate();
}

void QViewStandAlone::refreshButtons()
{
    // A transfer has the device's lock, for minutes maybe.
    if (progressDialog_ || !theApp()->currentShow()) return;
    // A device that the library counts is enough for these three, even if there is no first device
    // yet. Write isn't among them, as OnChangeParam decides on it.
    const bool hasDevice = firstDevice() || theApp()->getDmxInterface()->getLibraryDeviceCount() > 0;
    for (QPushButton* button : {eraseButton_, readButton_, testButton_})
        button->setEnabled(hasDevice);
    // The query only starts here. refreshView goes on with the size known so far, and
    // takeMemorySize corrects it if the answer differs.
    askMemorySize();
    refreshView();
}

void QViewStandAlone::askMemorySize()
{
    Memory* memory = firstMemory();
    // One query at a time: a new future would replace the one being watched, and queries to an
    // interface that hangs would pile up in the pool.
    if (memory && isDeviceOpen() && !sizeReader_.isRunning())
        sizeReader_.setFuture(QtConcurrent::run([memory] { return memory->getMemorySize(); }));
}

// Runs in the GUI thread when the query has finished. An answer that comes after the device has
// closed is dropped. A new size leads to a recount and not to a full refresh, so the last channel
// that the user has chosen stays.
void QViewStandAlone::takeMemorySize()
{
    if (!isDeviceOpen() || !theApp()->currentShow()) return;
    memorySize_ = sizeReader_.result();
    if (limits_.bytes == memorySize_) return;
    limits_.bytes = memorySize_;
    OnChangeParam();
}

void QViewStandAlone::showPicture()
{
    // Scales in physical pixels: at a ratio of 2 the device is rendered at 800 by 800 and brought
    // down to a height of 500, which the label shows as 250.
    const qreal ratio = devicePixelRatioF();
    QPixmap picture = firstDevice() ? devicePixmap(*firstDevice(), kRenderedPicture * ratio)
                                    : QPixmap(":/Resources/kavelBox.png").copy({{}, kRenderedPicture});
    picture = picture.scaledToHeight(qRound(kPictureHeight * ratio), Qt::SmoothTransformation);
    picture.setDevicePixelRatio(ratio);
    picture_->setPixmap(picture);
}

void QViewStandAlone::refreshView()
{
    showPicture();

    int lastUsed = 1;
    deviceOpen_ = isDeviceOpen();
    {
        // The show is read under the lock, which ends with this block: memoryUse takes it again by
        // way of OnChangeParam.
        const QORVTimerLocker locker("QViewStandAlone::refreshView ");
        const CORVShow& show = *theApp()->currentShow();
        // A closed device counts as a memory of 0 bytes, whatever it said before, which MemoryUse
        // turns into a fault.
        limits_ = MemoryLimits::of(firstMemory(), deviceOpen_ ? memorySize_ : 0, show);
        lastUsed = std::max(show.GetNbUsedChannel(), 1);
    }
    {
        // Clearing, filling and selecting would each call OnChangeParam, partly with a list that
        // is half built. It is called once at the end instead.
        const QSignalBlocker blocker(lastChannel_);
        QStringList choices;
        for (int channel = kChannelStep; channel <= limits_.channels; channel += kChannelStep)
            choices.append(QString::number(channel));
        lastChannel_->clear();
        lastChannel_->addItems(choices);
        // Selects the first choice that covers the used channels: with 10 used, (10 - 1) / 4 is 2,
        // the entry "12". If the interface has fewer channels, the last entry is taken. An empty
        // list gives -1, no selection.
        lastChannel_->setCurrentIndex(std::min((lastUsed - 1) / kChannelStep, choices.size() - 1));
    }
    OnChangeParam();
}

// The reverse of the list in refreshView: index 2 gives channel 12. Without a selection the index
// is -1, which counts as 0 and gives channel 4, so a computed show never gets zero channels.
int QViewStandAlone::lastChannel() const
{
    return (std::max(lastChannel_->currentIndex(), 0) + 1) * kChannelStep;
}

// Counts afresh on each call, as the show may have been edited since. The lock is what the
// constructor of MemoryUse asks for.
MemoryUse QViewStandAlone::memoryUse() const
{
    const QORVTimerLocker locker("QViewStandAlone::memoryUse ");
    return {*theApp()->currentShow(), limits_, lastChannel()};
}

// Brings the counts, the bar, the Write button and the sentences up to date together. Besides the
// list of channels, refreshView, takeMemorySize and report call it, so it relies on limits_ and
// deviceOpen_ being set already.
void QViewStandAlone::OnChangeParam()
{
    const MemoryUse use = memoryUse();
    showCount(*portTriggers_, use.portScenes);
    showCount(*timeTriggers_, use.timeTriggers);
    showCount(*scenes_, use.scenes);
    showCount(*steps_, use.steps);
    capacity_->setValue(use.percent());
    // With the device closed, the cable is the thing to look at, whatever the show lacks.
    const char* obstacle = deviceOpen_ ? use.obstacle() : MemoryTexts::kNoAnswer;
    if (obstacle) writeButton_->clearFocus(); // Qt would pass it on to Erase
    writeButton_->setEnabled(!obstacle);
    // The remark about the channels appears only when nothing prevents writing. The one about a
    // broken show is added in either case, so there are two sentences at most, which is what the
    // label has room for.
    QStringList sentences;
    if (obstacle)
        sentences += QtTralex::tr(obstacle);
    else if (!use.channels.fits())
        sentences += QtTralex::tr(MemoryTexts::kLastChannel).arg(use.channels.maximum);
    if (isShowBroken()) sentences += QtTralex::tr(MemoryTexts::kShowBroken);
    obstacle_->setText(sentences.join('\n'));
}

QPixmap QViewStandAlone::devicePixmap(VAK_Device& device, const QSize& size)
{
    const QByteArray svg = QByteArray::fromStdString(device.getSvgPicture());
    const QString digest = QCryptographicHash::hash(svg, QCryptographicHash::Md4).toHex();
    // The key is made from the content of the drawing, so devices with the same picture share an
    // entry. The size belongs to it because the pixmap is rendered for one size.
    const QString key = QString("%1-%2-%3").arg(digest).arg(size.width()).arg(size.height());
    QPixmap pixmap;
    if (QPixmapCache::find(key, &pixmap)) return pixmap;

    QSvgRenderer renderer;
    // The substitute isn't put into the cache, so a device whose picture can't be loaded is tried
    // again next time.
    if (svg.isEmpty() || !renderer.load(svg)) return QPixmap(":/images/Devices/UnkownDevice.png");
    renderer.setAspectRatioMode(Qt::KeepAspectRatio);
    pixmap = QPixmap(size);
    pixmap.fill(Qt::transparent);
    QPainter painter(&pixmap);
    renderer.render(&painter);
    // The painter has to let go of the pixmap before the cache shares its data.
    painter.end();
    QPixmapCache::insert(key, pixmap);
    return pixmap;
}

// --- Commands ---

void QViewStandAlone::OnWrite()
{
    Memory* memory = firstMemory();
    report(memory ? write(*memory) : VAK_DeviceNotOpen, QtTralex::tr("Write memory"),
           QtTralex::tr("Memory written successfully."), QtTralex::tr("Impossible to write the memory !"));
}

// Takes everything it needs from the show under the lock: the computed show, and a snapshot if the
// device keeps files. The transfer then works on these copies and doesn't touch the show that is
// being edited or played.
int QViewStandAlone::write(Memory& memory)
{
    std::unique_ptr<VAK_CsaShow> computed;
    std::optional<ShowSnapshot> file;
    {
        const QORVTimerLocker locker("QViewStandAlone::OnWrite ");
        const CORVShow& show = *theApp()->currentShow();
        computed = ShowConversion::toComputedShow(show, lastChannel(), memory);
        if (keepsFiles()) file.emplace(show.TakeSnapshot());
    }
    // The lock has ended by now, so it isn't held while the user reads the warning. The transfer
    // follows in any case.
    if (firstDevice()->getProductType() == VAK_Tables::Bront2A && computed->sceneCount() > kBront2ASceneLamps)
        Dialogs::warning(this, QtTralex::tr("Write memory"),
                         QtTralex::tr("Warning: your are writing more than 8 scenes. The following scenes will not be "
                                      "indicated by the controllers 8 scene indicaters."));
    // The work refers to local objects. That holds because transfer returns only after the work
    // has ended.
    return transfer(memory, QtTralex::tr("Writing memory..."),
                    [&] { return OnWriteASync(memory, *computed, file ? &*file : nullptr); });
}

// Runs in the thread of the transfer. With a snapshot it writes the computed show together with
// the show file, so that reading can bring back the file itself and not just what the image holds.
// If the file can't be produced, nothing is written at all.
bool QViewStandAlone::OnWriteASync(Memory& memory, VAK_CsaShow& show, const ShowSnapshot* file)
{
    if (!file) return memory.writeShow(show, Memory::defaultShowName(), true);
    QByteArray text;
    if (!file->Write(text)) return false;
    ARACrypt().ApplyKeyStream(ARACrypt::legacyKey(), text);
    return memory.writeShowWithEntry(show, kShowFileEntry, VAK_ByteArray(text.cbegin(), text.cend()),
                                     Memory::defaultShowName());
}

void QViewStandAlone::OnRead()
{
    Memory* memory = firstMemory();
    // Reading replaces the current show, so the user can save it first. Cancelling ends the
    // command without a message. Without a memory nothing would be lost, and the question is
    // skipped.
    if (memory && !theApp()->mainWindow()->maybeSave()) return;
    const int error = !memory ? VAK_DeviceNotOpen : keepsFiles() ? readShowFile(*memory) : readImage(*memory);
    // It is in no file, and only a modified show can be saved.
    if (error == VAK_NoError) theApp()->mainWindow()->setModified(true);
    report(error, QtTralex::tr("Read memory"), QtTralex::tr("Memory read successfully."),
           QtTralex::tr("Impossible to read the memory !"));
}

// The transfer only fetches the bytes. Loading them changes the show and the windows, so it
// happens afterwards in the GUI thread.
int QViewStandAlone::readShowFile(Memory& memory)
{
    VAK_ByteArray bytes;
    const int error = transfer(memory, QtTralex::tr("Reading memory..."),
                               [&] { return memory.readShowFile(kShowFileEntry, bytes, Memory::defaultShowName()); });
    if (error != VAK_NoError) return error;
    const bool isLoaded =
        bytes.size() < INT_MAX &&
        theApp()->mainWindow()->loadShowData({reinterpret_cast<const char*>(bytes.data()), int(bytes.size())});
    // The transfer itself went well, so the library has no error to offer. This code leads report
    // to the text about a show that can't be read.
    return isLoaded ? VAK_NoError : VAK_ShowLoadFailed;
}

// Builds the new show in the thread of the transfer and puts it in place only after success. When
// reading or converting fails, the work returns false and the current show stays as it was.
int QViewStandAlone::readImage(Memory& memory)
{
    std::unique_ptr<CORVShow> show;
    const auto read = [&] {
        VAK_CsaShow computed(CDmxAddr::kChannelsPerUniverse, 1);
        if (memory.readShow(computed)) show = ShowConversion::fromComputedShow(computed);
        return show != nullptr;
    };
    const int error = transfer(memory, QtTralex::tr("Reading memory..."), read);
    if (error != VAK_NoError) return error;
    theApp()->replaceShow(std::move(show));
    // The show comes from no file, and keeping the old name would let a save overwrite the show
    // that was open before.
    theApp()->mainWindow()->setCurrentFile({});
    theApp()->mainWindow()->refreshAll();
    return VAK_NoError;
}

void QViewStandAlone::OnErase()
{
    const QString title = QtTralex::tr("Erase memory");
    if (Dialogs::question(this, title, QtTralex::tr("Do you confirm the operation ?"),
                          QMessageBox::Yes | QMessageBox::No, QMessageBox::No) != QMessageBox::Yes)
        return;
    // Looked up after the question, since the interface may go while it is open. If it has gone,
    // the command ends without a message.
    if (Memory* memory = firstMemory())
        report(transfer(*memory, QtTralex::tr("Erasing memory..."), [&] { return memory->eraseShow(); }), title,
               QtTralex::tr("Memory erased successfully."), QtTralex::tr("Impossible to erase the memory !"));
}

void QViewStandAlone::OnTest()
{
    Memory* memory = firstMemory();
    // A test that went well needs no message, so report is called for errors alone and the empty
    // success text is never shown. Without a memory the click does nothing.
    const int error = memory ? test(*memory) : VAK_NoError;
    if (error != VAK_NoError) report(error, QtTralex::tr("Test"), {}, QtTralex::tr("Impossible to test the memory !"));
}

// Starts the test, waits for the user and stops it again. The reservation spans all three steps.
// If the start fails, there is nothing to stop, and the error is returned at once.
int QViewStandAlone::test(Memory& memory)
{
    // A frame would take the interface back from its own show.
    DmxInterface::Reservation reservation(*theApp()->getDmxInterface());
    BusyDialog dialog(QtTralex::tr("Testing memory..."), this);
    const QScopedValueRollback<BusyDialog*> shown(progressDialog_, &dialog);
    int error = VAK_NoError;
    dialog.run([&] {
        // Waiting belongs to the work behind the dialog, so that the GUI thread isn't blocked by
        // it.
        reservation.waitForInterface();
        error = errorOf([&memory] { return memory.startTest(); });
    });
    if (error != VAK_NoError) return error;
    dialog.runUntilStopped(QtTralex::tr("Stop"));
    dialog.run([&] { error = errorOf([&memory] { return memory.stopTest(); }); });
    return error;
}

// The common frame of writing, reading and erasing. Returns VAK_NoError when the work returns
// true, otherwise the error that it recorded, or VAK_UnknownError if it recorded none.
int QViewStandAlone::transfer(Memory& memory, const QString& text, const std::function<bool()>& work)
{
    constexpr int kWidthOfReports = 480;
    DmxInterface::Reservation reservation(*theApp()->getDmxInterface());
    BusyDialog dialog(text, this);
    dialog.setMinimumWidth(kWidthOfReports);
    // Declared after the dialog and so undone before it is destroyed: progressDialog_ never points
    // to a dialog that is gone.
    const QScopedValueRollback<BusyDialog*> shown(progressDialog_, &dialog);
    int error = VAK_NoError;
    // Listens only while the work runs. Updates still queued after that find progressDialog_ null
    // and are dropped.
    memory.addProgressListener(this);
    dialog.run([&] {
        reservation.waitForInterface();
        error = errorOf(work);
    });
    memory.removeProgressListener(this);
    return error;
}

void QViewStandAlone::report(int error, const QString& title, const QString& success, const QString& failure)
{
    OnChangeParam(); // the message may be closed by a key that is meant for something else
    if (error == VAK_NoError) {
        Dialogs::information(this, title, success);
        return;
    }
    QStringList sentences{failure};
    // Some codes have no reason to tell, and then the failure stands alone. For VAK_ShowTooBig the
    // user reads the failure, an empty line and the sentence about the memory that the show needs.
    if (const char* reason = MemoryTexts::reasonFor(error, keepsFiles())) sentences += QtTralex::tr(reason);
    if (isShowBroken()) sentences += QtTralex::tr(MemoryTexts::kShowBroken);
    Dialogs::critical(this, title, sentences.join("\n\n"));
}

// --- Progress ---

void QViewStandAlone::onWriteProgress(VAK_Device*, std::uint32_t done, std::uint32_t total, const VAK_WString& text)
{
    // Called in the thread of the transfer, so it must not touch a widget. The text is converted
    // to a QString, which the queued signal can carry over to the GUI thread.
    emit progressDialogUpdate(done, total, QString::fromStdWString(text));
}

void QViewStandAlone::onReadProgress(VAK_Device* device, std::uint32_t done, std::uint32_t total,
                                     const VAK_WString& text)
{
    onWriteProgress(device, done, total, text);
}

void QViewStandAlone::OnProgressDialogUpdate(unsigned int value, unsigned int maximum, const QString& text)
{
    // A queued update may arrive when the dialog has already closed.
    if (progressDialog_) progressDialog_->showProgress(value, maximum, text);
}
