// The title of a section, above a band that fades out to the right.
#pragma once

#include <QWidget>

namespace zephora {

class CKorTitle : public QWidget
{
    Q_OBJECT

public:
    explicit CKorTitle(const QString& title = {}, QWidget* parent = nullptr);

    QString title() const { return title_; }
    void setTitle(const QString& title);

    QSize sizeHint() const override;
    QSize minimumSizeHint() const override { return sizeHint(); }

    QColor lineColor{120, 120, 120};
    QColor lineEndColor; // while invalid, the band fades into whatever lies behind it

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    QString title_;
};

} // namespace zephora
