// The Stand alone tab: writes the show into the memory of the first interface, reads it back, erases and tests it, and
// tells beforehand whether the show fits. GUI thread. A transfer runs in a thread of the pool on data of its own, while
// the GUI thread holds the playback mutex: the tick would only wait for the device.
#pragma once

#include "StandAlone/transfer/VAK_DmxComputedStandAloneInterface.h"
#include "views/standalone/MemoryUse.h"

#include <QFrame>
#include <QFutureWatcher>

#include <functional>

class BusyDialog;
class QComboBox;
class QLabel;
class QProgressBar;
class QPushButton;
class ShowSnapshot;

class QViewStandAlone : public QFrame, public VAK_DmxComputedStandAloneInterface::CallBackOnProgress
{
    Q_OBJECT

public:
    // Waits for the interface, which tells how much it holds.
    explicit QViewStandAlone(QWidget* parent = nullptr);
    ~QViewStandAlone() override;

    // Compares the show with the limits of the interface, and asks it whether they still hold.
    void refreshButtons();
    static QPixmap devicePixmap(VAK_Device& device, const QSize& size);

    // CallBackOnProgress, in the thread of the transfer.
    void onWriteProgress(VAK_Device* device, std::uint32_t done, std::uint32_t total, const VAK_WString& text) override;
    void onReadProgress(VAK_Device* device, std::uint32_t done, std::uint32_t total, const VAK_WString& text) override;

public slots:
    void OnUpdate();
    // Once a tick: notices that the interface went or came back.
    void updateView();

signals:
    void progressDialogUpdate(unsigned int value, unsigned int maximum, const QString& text);

private slots:
    void OnWrite();
    void OnErase();
    void OnRead();
    void OnTest();
    void OnChangeParam();
    void OnProgressDialogUpdate(unsigned int value, unsigned int maximum, const QString& text);

private:
    using Memory = VAK_DmxComputedStandAloneInterface;

    QPushButton* makeButton(const char* text, void (QViewStandAlone::*slot)());
    QWidget* makeForm();
    void showPicture();
    void refreshView();
    void askMemorySize();
    void takeMemorySize();
    int lastChannel() const;
    MemoryUse memoryUse() const;

    // These return the error of the hardware library, VAK_NoError when they succeed.
    int write(Memory& memory);
    // The file is null for a device that keeps no files.
    static bool OnWriteASync(Memory& memory, VAK_CsaShow& show, const ShowSnapshot* file);
    int readShowFile(Memory& memory);
    int readImage(Memory& memory);
    // Lets the interface play its own show until the user stops it.
    int test(Memory& memory);
    // Runs the work behind a progress dialog.
    int transfer(Memory& memory, const QString& text, const std::function<bool()>& work);
    void report(int error, const QString& title, const QString& success, const QString& failure);

    QLabel* picture_;
    QPushButton* writeButton_;
    QPushButton* eraseButton_;
    QPushButton* readButton_;
    QPushButton* testButton_;
    QComboBox* firstChannel_;
    QComboBox* lastChannel_;
    QLabel* portTriggers_;
    QLabel* timeTriggers_;
    QLabel* scenes_;
    QLabel* steps_;
    QProgressBar* capacity_;
    QLabel* obstacle_;
    BusyDialog* progressDialog_ = nullptr; // while a transfer or a test runs

    // What the interface said last. It may hang, so another thread asks it.
    std::uint64_t memorySize_ = 0;
    QFutureWatcher<std::uint64_t> sizeReader_;
    // As the last refresh found them.
    MemoryLimits limits_;
    bool deviceOpen_ = false;
};
