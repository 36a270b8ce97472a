// A small picture button in the title of the channel strip.
#pragma once

#include <QAbstractButton>

namespace zephora {

class StripButton : public QAbstractButton
{
public:
    explicit StripButton(QWidget* parent);

    // A white glyph turns dark on the light ground of a hovered button; a coloured picture stays as it is.
    void setPicture(const QString& name, bool isWhiteGlyph);
    QString picture() const { return picture_; }

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    QString picture_;
    bool isWhiteGlyph_ = true;
};

} // namespace zephora
