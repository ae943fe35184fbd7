// Where commands say what was used. Nothing is sent anywhere and nothing is kept.
#pragma once

#include "libs/foundation/TextString.h"

class CUsageRecorder {
public:
    virtual ~CUsageRecorder() = default;
    virtual bool IsRecording() const { return false; }
    virtual void Report(int code, const CTextString& text) {}
    virtual void OptOut() {}
};

// Hands a value to the start of a view transition.
class CTransitionService {
public:
    virtual ~CTransitionService() = default;
    virtual int GetValue() const { return 0; }
};
