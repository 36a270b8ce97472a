// What the user is told about a memory that can't be written, read or erased. English texts, which are translated where
// they are shown.
#pragma once

namespace MemoryTexts {

constexpr char kNoScene[] = "There is no scene to write.";
constexpr char kTooManyScenes[] = "The show has more scenes than the interface can hold.";
constexpr char kTooManyTimeTriggers[] = "The show has more time triggers than the interface can hold.";
constexpr char kTooManyPortTriggers[] = "The show has more port triggers than the interface can hold.";
constexpr char kTooLong[] = "The show needs more memory than the interface has.";
constexpr char kLastChannel[] = "Without the computer, only channels up to %1 will play.";
constexpr char kNoCard[] = "The interface can't use its memory card. Check that it is in place and has room.";
constexpr char kShowBroken[] = "The old show in the memory is gone: write the memory again.";
constexpr char kNoAnswer[] = "The interface doesn't answer. Check its cable and try again.";

// Why a memory can't be used at all: only one that keeps files is a card.
constexpr const char* whyUnusable(bool keepsFiles)
{
    return keepsFiles ? kNoCard : kNoAnswer;
}

// Why an operation of the hardware library has failed; null where the user would not learn anything from it.
const char* reasonFor(int error, bool keepsFiles);

} // namespace MemoryTexts
