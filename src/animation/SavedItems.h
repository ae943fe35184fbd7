// What items were like before an animation changed them.
#pragma once

#include <optional>

#include "animation/AnimationLook.h"

class CSavedItems {
public:
    void Save(int item);  // only the first time counts
    void Restore() const;

private:
    struct CSaved {
        std::optional<CMatrix4> matrix;
        std::optional<CViewCamera> camera;
        CTextString state;
        CAnimationLook::Values look;
    };
    std::map<int, CSaved> m_items;
};
