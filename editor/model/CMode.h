// A mode while it is being edited. Its channels are CChannel objects. Owned by the channel strip.
#pragma once

#include "editor/model/CChannel.h"
#include "editor/model/CZFLMode.h"

namespace zephora {

class CMode : public CZFLMode
{
public:
    CMode() = default;
    // Deep copies, with their links resolved from the source's indexes.
    explicit CMode(const CZFLMode& source);
    CMode(const CMode& source);
    ~CMode() override;

    CChannel& channel(int i) const { return static_cast<CChannel&>(*channels[i]); }

protected:
    std::unique_ptr<CZFLChannel> makeChannel() const override { return std::make_unique<CChannel>(); }
};

} // namespace zephora
