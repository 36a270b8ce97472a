// One row of a parameter panel: the parameter's name, a slider and the value in three digits. GUI thread.
#pragma once

#include <QWidget>

class QLabel;
class QSlider;

class QControlSliderParameter : public QWidget
{
    Q_OBJECT

public:
    explicit QControlSliderParameter(QWidget* parent = nullptr);

    void setText(const QString& text);
    void setMinimum(int minimum);
    void setMaximum(int maximum);
    void setValue(int value);
    int value() const;

signals:
    // On every change, and once more when the user lets go of the slider.
    void valueChanged(int value);

private slots:
    void onValueChanged(int value);
    void onSliderReleased();

private:
    QLabel* name_;
    QSlider* slider_;
    QLabel* valueText_;
};
