// The splash of the start-up, which then asks for the interface: DEMO mode, one on USB or one on the network. It opens
// what the hardware library has found and closes again what was not chosen. The choice can be remembered. Owned by
// main(); GUI thread, before any playback runs.
#pragma once

#include "app/QORVSplashScreen.h"
#include "widgets/basic/HandleDrag.h"

#include <QList>

#include <optional>

class QAbstractButton;
class QButtonGroup;
class QCheckBox;
class QDialogButtonBox;
class QGroupBox;
class QLabel;
class VAK_Device;

class QDialogInterfaceList : public QORVSplashScreen
{
    Q_OBJECT

public:
    enum Result { Undecided = 0, Accepted = 1, Cancelled = 2 };

    // The settings that remember the choice: its place among those offered, and which interface it was.
    static constexpr char kStartModeKey[] = "START_MODE";
    static constexpr char kStartInterfaceKey[] = "START_INTERFACE";

    explicit QDialogInterfaceList(const QPixmap& picture);

    void addMessage(const QString& text, const QColor& color) override;
    // Opens the interfaces and offers them, or applies the remembered choice at once.
    void detectInterfaces();
    // Waits until the user has chosen or given up.
    Result waitForChoice();
    Result getResult() const { return result_; }

public slots:
    void accept();
    void reject();

signals:
    void decided();

protected:
    void keyPressEvent(QKeyEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void closeEvent(QCloseEvent* event) override;

private slots:
    void OnCheckRadio(QAbstractButton* button);

private:
    static constexpr int kDemoId = 0;

    void openInterfaces();
    void offerDemoMode();
    // Why the others that are connected can't be chosen.
    QStringList usbProblems() const;
    void offerUsbDevices();
    void offerEthernetDevices();
    // An entry of the choice; its id is its place.
    QAbstractButton* addChoice(QGroupBox* box, const QString& text, bool checked);
    // Null when none is remembered or it is no longer offered.
    QAbstractButton* rememberedChoice();
    void rememberChoice(VAK_Device* chosen) const;
    void updatePicture();
    void fitScreen();
    void moveToCenter();
    // Opens a network interface fully, or tells why it can't be.
    bool openEthernetDevice(VAK_Device& device);

    QPixmap splash_;
    QList<VAK_Device*> usbDevices_;
    QStringList keylessUsbDevices_; // the names of those that the program has no keys for
    QList<VAK_Device*> ethernetDevices_;
    Result result_ = Undecided;
    std::optional<HandleDrag> drag_; // since a press beside the controls
    QPoint grip_;                    // from the pointer to the corner

    QLabel* picture_;
    QGroupBox* demoBox_;
    QGroupBox* usbBox_;
    QGroupBox* ethernetBox_;
    QButtonGroup* choices_;
    QButtonGroup* ethernetChoices_;
    QAbstractButton* ethernetChoice_ = nullptr;
    QWidget* ethernetList_ = nullptr;
    QCheckBox* keepMode_;
    QDialogButtonBox* buttons_;
};
