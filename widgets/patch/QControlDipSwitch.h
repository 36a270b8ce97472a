// A DMX start address as the ten switches on a fixture's address selector, the lowest bit on the left. GUI thread.
#pragma once

#include <QWidget>

class QControlDipSwitch : public QWidget
{
    Q_OBJECT

public:
    explicit QControlDipSwitch(QWidget* parent = nullptr);

    void setAddress(int address);
    int address() const { return address_; }

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    int address_ = 1;
};
