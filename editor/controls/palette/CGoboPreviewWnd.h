// Shows a gobo in its full size. A click hides it.
#pragma once

#include "editor/controls/basic/DrawnControl.h"

namespace zephora {

class CGoboPreviewWnd : public DrawnControl
{
    Q_OBJECT

public:
    explicit CGoboPreviewWnd(QWidget* parent);

    // The window stays black if the file can't be read.
    void loadGoboFile(const QString& path);

protected:
    void paintLive(QPainter& painter) override;
    void onMousePress(const MouseInput&) override { hide(); }

private:
    QImage picture_;
};

} // namespace zephora
