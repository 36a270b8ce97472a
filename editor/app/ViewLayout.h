// Where the four controls of a view lie.
#pragma once

#include <QRect>

namespace zephora {

struct ViewLayout
{
    static constexpr QSize kSmallestSize{800, 500};

    // A smaller client area is laid out like one of the smallest size.
    static constexpr ViewLayout forSize(const QSize& client)
    {
        const int width = qMax(client.width(), kSmallestSize.width());
        const int height = qMax(client.height(), kSmallestSize.height());
        return {{17, 18, width - 27, 108},
                {17, 138, 356, 168},
                {17, 320, 356, height - 338},
                {386, 138, width - 394, height - 138}};
    }

    QRect fixtureSummary;
    QRect effectPalette;
    QRect presetPalette;
    QRect channelStrip;
};

} // namespace zephora
