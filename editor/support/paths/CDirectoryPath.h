// The stored path of a folder; its text ends with a backslash.
#pragma once

#include "editor/support/paths/CFilePath.h"

namespace zephora {

class CDirectoryPath : public CPath
{
public:
    explicit CDirectoryPath(const QString& text = {});

    void Assign(const CDirectoryPath& other) { *this = other; }

    // Removes the folder with everything in it.
    bool Remove() const override;
    bool Exists() const override;
    // Makes the folder and its missing parents; true if it exists afterwards. Refuses "..".
    bool Create() const;

    // Finds the place of a stored path below this folder. The path is cut at its first library folder and then loses
    // its leading folders one by one, until it meets the conditions. The result has no text if it never does.
    CFilePath ResolvePath(const QString& stored, bool createFolder, bool fileMustExist) const;
    CFilePath FindFile(const QString& stored) const { return ResolvePath(stored, false, true); }
};

// The application folder.
CDirectoryPath getModuleFolder();

} // namespace zephora
