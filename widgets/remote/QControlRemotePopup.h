// A picker that one element of the remote-control app can work: a colour wheel of the app the colour wheel, a point pad
// the pan/tilt pad. The learned command belongs to somebody else, the library fixture for instance. GUI thread.
#pragma once

#include "widgets/pickers/QControlPopup.h"

class QControlRemotePopup : public QControlPopup
{
    Q_OBJECT

public:
    // Where the learned command is kept; null for a picker that learns nothing. It must outlive the picker.
    void setLearnMessage(CControlMessage* message);

public slots:
    void OnMessageReceived(CControlMessage message) override;
    void OnCancelLearningMessage() override;

protected slots:
    void OnMenuRemote(QAction* action) override;

protected:
    // Only elements of this type of the app can be learned.
    QControlRemotePopup(QWidget* parent, int elementType);

    // The learned element was operated.
    virtual void applyCommand(const CControlMessage& message) = 0;
    // The learn and clear entries, enabled as they make sense now.
    QActionGroup* learnMenu();

private:
    CControlMessage* learned_ = nullptr;
    int elementType_;
};
