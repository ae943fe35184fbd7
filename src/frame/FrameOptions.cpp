// What hosts read and write of a viewer by number.
#include <cmath>

#include "core/FrameMessages.h"
#include "core/OptionIds.h"
#include "document/DocumentHolder.h"
#include "document/ItemRecordCommand.h"
#include "frame/DocumentWindow.h"
#include "frame/MainFrame.h"
#include "view/DocumentView.h"
#include "view/ViewObject.h"
#include "view/ViewState.h"

namespace {

// The record is 12 doubles: eye in 0 to 2, target in 3 to 5, up in 6 to 8, then width, height and
// projection. The y of the target, for example, lands in 4. MakeCamera reads the same order, so
// the two must change together.
void ReadCamera(const CViewCamera& camera, double* record) {
    int place = 0;
    for (const CVector3* const point : {&camera.eye, &camera.target, &camera.up})
        for (const float value : {point->x, point->y, point->z})
            record[place++] = value;
    record[9] = camera.width;
    record[10] = camera.height;
    record[11] = camera.projection == PROJECTION_PARALLEL ? CAMERA_PARALLEL : CAMERA_PERSPECTIVE;
}

CViewCamera MakeCamera(const double* record) {
    const auto point = [&](int place) {
        return CVector3(static_cast<float>(record[place]), static_cast<float>(record[place + 1]), static_cast<float>(record[place + 2]));
    };
    CViewCamera camera;
    camera.eye = point(0);
    camera.target = point(3);
    camera.up = point(6);
    camera.width = static_cast<float>(record[9]);
    camera.height = static_cast<float>(record[10]);
    // The projection arrives as a double, so anything less than 0.5 from CAMERA_PARALLEL is
    // parallel and every other value is perspective.
    camera.projection = std::fabs(record[11] - CAMERA_PARALLEL) < 0.5 ? PROJECTION_PARALLEL : PROJECTION_PERSPECTIVE;
    return camera;
}

}  // namespace

// Colours tell the view each time, switches when they change.
LRESULT CMainFrame::GetSetOption(int index, LPARAM lParam) {
    CDocumentWindow* const document = GetActiveDocument();
    // The answer 1 means that there is no value; here nothing is written through lParam.
    if (!document)
        return 1;
    CViewState* const view = document->GetView()->GetViewObject()->GetViewState();
    // For reading, and for setting a colour, lParam is an address. For setting a switch it is the
    // value itself, and then number must not be followed.
    auto* const number = reinterpret_cast<int32_t*>(lParam);
    // Each entry answers to two numbers: its index reads and index + 1 writes.
    const struct {
        int index;
        COLORREF* colour;
        bool* flag;
    } entries[] = {{OPT_COLOUR_1, &m_options->m_colour1, nullptr}, {OPT_COLOUR_2, &m_options->m_colour2, nullptr},
                   {OPT_COLOUR_3, &m_options->m_colour3, nullptr}, {OPT_SWITCH_1, nullptr, &m_options->m_flag1},
                   {OPT_SWITCH_2, nullptr, &m_options->m_flag2},   {OPT_SWITCH_3, nullptr, &m_options->m_flag3}};
    for (const auto& entry : entries) {
        // A switch that is on reads as -1, one that is off as 0.
        if (index == entry.index)
            *number = entry.colour ? static_cast<int32_t>(*entry.colour) : -static_cast<int32_t>(*entry.flag);
        if (index != entry.index + 1)
            continue;
        // Compared before the assignment below, which would make old and new equal.
        const bool isChanged = entry.colour || *entry.flag != (lParam != 0);
        if (entry.colour)
            *entry.colour = static_cast<COLORREF>(*number);
        else
            *entry.flag = lParam != 0;
        if (isChanged)
            SendMessageW(document->GetWindow(), FRM_DOC_UPDATE_VIEW_PARTS, 0, 0);
    }
    // Colours and switches come through here too and end in the default case with 0.
    CViewCamera camera;
    view->GetCamera(&camera);
    const CFileRecord& record = *document->GetDocument()->GetFileRecord();
    switch (index) {
        case OPT_HOST_VALUE:
            *number = camera.projection == PROJECTION_PARALLEL;
            return 0;
        // While the file is busy, or for pages, the position is -1 and the answer is 1.
        case OPT_SHOWN_POSITION:
            *number = record.m_isBusy || record.GetKind() == DOC_KIND_PAGES ? -1 : document->GetCurrentTab();
            return record.m_isBusy || record.GetKind() == DOC_KIND_PAGES;
        // The value is written even when it is 0; the answer 1 then marks it as not usable.
        case OPT_VIEW_VALUE_1:
        case OPT_VIEW_VALUE_2: {
            const double value = index == OPT_VIEW_VALUE_1 ? camera.width : camera.height;
            *reinterpret_cast<double*>(lParam) = value;
            return value == 0;
        }
        case OPT_VIEW_MODE:
            *number = 1;
            return 0;
        // Reading and setting the camera both accept a null address, do nothing and answer 0.
        case OPT_CAMERA:
            if (lParam)
                ReadCamera(camera, reinterpret_cast<double*>(lParam));
            return 0;
        case OPT_CAMERA + 1:
            if (lParam)
                CItemRecordCommand(view).SetCamera(MakeCamera(reinterpret_cast<const double*>(lParam)), true);
            return 0;
        case OPT_DOCUMENT_MODE:
            *number = -static_cast<int32_t>(record.GetKind() == DOC_KIND_PAGES);
            return 0;
        default:
            return 0;
    }
}
