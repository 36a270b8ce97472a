// The stored path of a file.
#pragma once

#include "editor/support/paths/CPath.h"

namespace zephora {

class CDirectoryPath;

class CFilePath : public CPath
{
public:
    explicit CFilePath(const QString& text = {});
    CFilePath(const CDirectoryPath& folder, const QString& text);

    void Assign(const CFilePath& other) { *this = CFilePath(other.text()); }

    bool IsValid() const override;
    bool Remove() const override;
    // Also true for a folder.
    bool Exists() const override;

    // The text up to and including the last separator; empty if there is none.
    QString GetDirectoryText() const;
    CDirectoryPath GetDirectory() const;
};

// The file of the running program.
CFilePath getModuleFilePath();
// Looks for a file of another installation below the application folder; see CDirectoryPath::ResolvePath.
CFilePath findFileInModuleFolder(const QString& stored);

} // namespace zephora
