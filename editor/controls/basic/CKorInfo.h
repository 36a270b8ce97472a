// A dark, shaded panel that holds a sentence of explanation.
#pragma once

#include "editor/controls/basic/CKorStatic.h"

namespace zephora {

class CKorInfo : public CKorStatic
{
    Q_OBJECT

public:
    explicit CKorInfo(const QString& text = {}, QWidget* parent = nullptr);

    QColor textColor{38, 162, 231};
    QColor midColor{40, 40, 40};
    QColor edgeColor{100, 100, 100};

protected:
    void paintEvent(QPaintEvent* event) override;
};

} // namespace zephora
