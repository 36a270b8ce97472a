#pragma once

#include "StandAlone/show/VAK_Scene.h"

class VAK_SsaPage;
class VAK_SsaShow;
class VAK_Writer;
class XmlElement;

// A scene of a sampled show, which the interface plays frame by frame. Writes its files: the frames ("Scene_1.sdv"),
// the parameters (".sdp" or ".sdp2") and the picture (".bmp"). A subclass supplies the duration and the levels.
class VAK_AbstractSsaScene : public VAK_Scene
{
public:
    // Progress steps of exportFiles.
    static constexpr std::uint32_t kExportSteps = 3;

    const VAK_SsaShow& sampledShow() const;

    // In milliseconds.
    virtual std::uint32_t entryFadeTime() const { return entryFade; }
    void setEntryFadeTime(std::uint32_t milliseconds) { entryFade = milliseconds; }
    // Bit 3 of the parameter byte.
    bool flag3() const { return option3; }
    void setFlag3(bool value) { option3 = value; }
    const VAK_SsaPage* page() const { return scenePage; }
    void setPage(const VAK_SsaPage* page) { scenePage = page; }
    // The page's slot in the show; 0 without a page.
    int pageIndex() const;

    // Writes nothing for a scene that has nothing to play.
    bool exportFiles(VAK_Writer& writer, unsigned number, int fileSetVersion, std::uint32_t& counter,
                     std::uint32_t total, bool runLength);
    // The ".sdp2" record.
    bool exportParametersToByteArray(VAK_ByteArray& record, std::uint32_t blockCount) const;
    void writeXmlNode(XmlElement parent) const;

    // VAK_Scene
    bool hasSteps() const override { return duration() != 0; }
    std::size_t byteSize() const override { return 0; }

protected:
    VAK_AbstractSsaScene(std::string className, const VAK_SsaShow& show);

    // Around exportFiles, for a scene that has to get its levels ready.
    virtual void beginExport() {}
    virtual void endExport() {}

private:
    bool writeFiles(VAK_Writer& writer, const std::string& baseName, int fileSetVersion, std::uint32_t& counter,
                    std::uint32_t total, bool runLength) const;
    // The ".sdp" record of the versions 0 and 1.
    VAK_ByteArray fixedParameters(int fileSetVersion, std::uint32_t blockCount) const;
    void appendPlayback(VAK_ByteArray& record, std::uint32_t blockCount) const;

    std::uint32_t entryFade = 0;
    bool option3 = false;
    const VAK_SsaPage* scenePage = nullptr;
};
