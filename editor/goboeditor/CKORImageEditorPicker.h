// A colour swatch of the gobo editor. The checked one gives the drawing colour.
#pragma once

#include <QAbstractButton>

namespace zephora {

class CKORImageEditorPicker : public QAbstractButton
{
    Q_OBJECT

public:
    CKORImageEditorPicker(QRgb color, const QRect& place, QWidget* parent);

    QRgb color() const { return color_; }
    void setColor(QRgb color);

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    QRgb color_;
};

} // namespace zephora
