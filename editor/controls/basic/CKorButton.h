// A check box whose box comes from a strip of five pictures: plain, checked, both again under the pointer, disabled.
#pragma once

#include <QCheckBox>

namespace zephora {

class CKorButton : public QCheckBox
{
    Q_OBJECT

public:
    explicit CKorButton(const QString& text = {}, QWidget* parent = nullptr);

    // The left edge of the picture that is shown, within the strip.
    int frameOffset() const;

    // Breaks a longer text into lines.
    void setWrapWidth(int width) { wrapWidth_ = width; }

    QSize sizeHint() const override;
    QSize minimumSizeHint() const override { return sizeHint(); }

protected:
    bool hitButton(const QPoint& point) const override { return rect().contains(point); }
    void paintEvent(QPaintEvent* event) override;

private:
    QPixmap checkBitmap_;
    int wrapWidth_ = QWIDGETSIZE_MAX;
};

} // namespace zephora
