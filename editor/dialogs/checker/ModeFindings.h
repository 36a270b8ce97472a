// Runs the rules of the library check over a mode that is being edited.
#pragma once

#include <QString>

#include <vector>

namespace zephora {

class CMode;
struct CheckOptions;

// A node of the checker's tree, in the current language.
struct Finding
{
    QString text;
    std::vector<Finding> details = {};
};

// Returns what the enabled rules find, and replaces the errors of every channel, which its tile shows. The mode's
// stored indexes must be up to date.
std::vector<Finding> findInMode(CMode& mode, const CheckOptions& options, int beamOpening);

} // namespace zephora
