// The numbers that a value can hold. Internal to the system layer.
#pragma once

#include "platform/ole/Automation.h"

// Calls action with the member of the value that holds a number of the type. False when the type is none.
template <class Action>
bool WithNumber(VARIANT& value, VARTYPE type, const Action& action) {
    switch (type) {
        case VT_I1:
            action(value.cVal);
            return true;
        case VT_UI1:
            action(value.bVal);
            return true;
        case VT_I2:
            action(value.iVal);
            return true;
        case VT_UI2:
            action(value.uiVal);
            return true;
        case VT_I4:
        case VT_INT:
            action(value.lVal);
            return true;
        case VT_UI4:
        case VT_UINT:
            action(value.ulVal);
            return true;
        case VT_I8:
            action(value.llVal);
            return true;
        case VT_UI8:
            action(value.ullVal);
            return true;
        case VT_R4:
            action(value.fltVal);
            return true;
        case VT_R8:
        case VT_DATE:
            action(value.dblVal);
            return true;
        default:
            return false;
    }
}
