// What the program does with a crash: a dump and a report (".extra") in the dump folder, and the crash reporter, a
// program of its own, started with the dump's path.
#pragma once

#include <QString>

#include <memory>

class CrashWriter;

namespace BreakpadQt {

// One per process; the first use of instance() installs it. Set up in the GUI thread before others run.
class GlobalHandler
{
public:
    static GlobalHandler& instance();

    // A relative folder is beside the program. It is created when missing.
    void setDumpPath(const QString& folder);
    // The program that gets the dump's path; a relative name is looked up beside this program and nowhere else.
    void setReporter(const QString& program);

    // Lines of the report.
    void setSoftName(const QString& name);
    void setProductName(const QString& name);
    void setOem(const QString& code);
    void setBuildId(const QString& id);
    void setVersion(const QString& version);

    // Writes a dump and a report of the running program, now.
    bool writeMinidump();

private:
    GlobalHandler();
    ~GlobalHandler();

    std::unique_ptr<CrashWriter> writer_;
};

} // namespace BreakpadQt
