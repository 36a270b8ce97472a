// The "CAP" of the status bar, lit while Caps Lock is on. Qt can't be asked for that state, so the indicator learns it
// from the keys that the program receives.
#pragma once

#include <QLabel>

namespace zephora {

class CapsLockIndicator : public QLabel
{
    Q_OBJECT

public:
    explicit CapsLockIndicator(QWidget* parent = nullptr);

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;
};

} // namespace zephora
