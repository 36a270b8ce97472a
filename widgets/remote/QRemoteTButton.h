// A tool button that keys, MIDI and the remote-control app can press. Its commands are kept in the settings file under
// the button's id, so they survive the program. GUI thread.
#pragma once

#include "widgets/remote/QRemoteItem.h"

#include <QToolButton>

class QRemoteTButton : public QToolButton, public QRemoteItem
{
    Q_OBJECT

public:
    QRemoteTButton(const QIcon& icon, const QString& text, const QString& id, QWidget* parent = nullptr);

    QString learnedKey() const { return keyboard_.keyText(); }

public slots:
    void OnMenuRemote(QAction* action);
    void OnMessageReceived(CControlMessage message) override;
    void OnCancelLearningMessage() override;

signals:
    // A command has just been learned.
    void OnRecordedMessage(CControlMessage message);

protected:
    void mousePressEvent(QMouseEvent* event) override;

private:
    void learn(const CControlMessage& message);
    void forget(CControlMessage& command, const char* suffix);
    QString settingsKey(const char* suffix) const;

    QString id_;
    CControlMessage keyboard_;
    CControlMessage midi_;
    CControlMessage remote_;
};
