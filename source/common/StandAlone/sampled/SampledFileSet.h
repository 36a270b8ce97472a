#pragma once

#include "StandAlone/show/VAK_ByteArray.h"

class VAK_SsaShow;
class VAK_WString;
class VAK_Writer;

// One export of a sampled show: which files a file-set version has, and in which order they are written. A file that
// is left out still counts its progress step.
class SampledFileSet
{
public:
    static constexpr int kNewestVersion = 3;

    static std::uint32_t stepCount(const VAK_SsaShow& show);

    SampledFileSet(VAK_SsaShow& show, VAK_Writer& writer, int version, std::uint32_t& counter, std::uint32_t total);

    // Ends at the first file that fails; those before it stay written.
    bool exportShowFiles();

private:
    bool writeEntryFiles();
    bool writeSceneFiles();
    bool writeColorFile();
    bool writePageFiles();
    bool writeZoneFiles();
    bool writeTimeTriggerFile();
    bool writeAreaFile();
    bool writeShowMap(std::int64_t time);
    bool writeTimestampFile(std::int64_t time);
    bool writeSyncFile();
    bool writeShowParameters();

    // Appends nothing for a show without triggers.
    bool exportTimeTriggers(VAK_ByteArray& file) const;
    bool hasRecordFiles() const { return version == 2 || version == 3; }
    void beginStep(const VAK_WString& text);
    bool skipStep();

    VAK_SsaShow& show;
    VAK_Writer& writer;
    const int version;
    std::uint32_t& counter;
    const std::uint32_t total;
};
