#pragma once

#include "StandAlone/transfer/VAK_DmxComputedStandAloneInterface.h"
#include "StandAlone/transfer/VAK_SsaSpecification.h"

// The stand-alone memory of the devices that keep a show as a set of sampled files. It takes a computed show too, and
// samples it; it knows no images.
class VAK_DmxSampledStandAloneInterface : public VAK_DmxComputedStandAloneInterface, public virtual VAK_SsaSpecification
{
public:
    // Whether the show is within the limits, every scene lies on its page and every page in a zone.
    virtual bool checkShow(const VAK_SsaShow& show);
    virtual bool writeSampledShow(VAK_SsaShow& show, const std::string& showName, bool keepConfiguration) = 0;
    // With one more file beside the show, for this write; an entry that the show has under that name goes first.
    bool writeShowWithEntry(VAK_SsaShow& show, const std::string& entryName, const VAK_ByteArray& bytes,
                            const std::string& showName, bool keepConfiguration);
    bool writeShowWithEntry(VAK_SsaShow& show, const std::string& entryName, std::istream& data,
                            const std::string& showName, bool keepConfiguration);

    // VAK_DmxComputedStandAloneInterface
    using VAK_DmxComputedStandAloneInterface::writeShow;
    using VAK_DmxComputedStandAloneInterface::writeShowWithEntry;
    std::string getInterfaceName() const override;
    // These four are refused.
    bool checkShow(const VAK_CsaShow& show) override;
    bool writeShow(const VAK_ByteArray& image) override;
    bool readShow(VAK_CsaShow& show) override;
    bool readShow(VAK_ByteArray& image) override;

protected:
    VAK_DmxSampledStandAloneInterface() : VAK_Object("VAK_DmxSampledStandAloneInterface") {}

private:
    template <class Source>
    bool writeWithEntry(VAK_SsaShow& show, const std::string& entryName, Source* source, const std::string& showName,
                        bool keepConfiguration);
    bool checkScenes(const VAK_SsaShow& show) const;
    bool checkPages(const VAK_SsaShow& show) const;
    // Logs, records VAK_UsageError and returns false.
    bool refuseUse(const std::string& message) const;
};
