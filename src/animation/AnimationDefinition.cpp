/*
 * Turns the stored description of one animation into a list of steps and hands clones of them to
 * players. The constructor reads camera paths, then animated items, and the duration last, because
 * a missing duration is taken from the steps. The small readers at the top answer false for text
 * that is missing or malformed, and the callers then skip that keyframe or step. The state of a
 * toggle is not kept in the object: it is read from and written to the attributes of the
 * definition's item at each call.
 */
#include "animation/AnimationDefinition.h"

#include <algorithm>

#include "animation/AnimationPlayer.h"
#include "animation/ItemMatrixStep.h"
#include "animation/MatrixSetStep.h"
#include "animation/TransformPairStep.h"
#include "animation/Vec3PairStep.h"
#include "core/ModelViewHost.h"
#include "document/DocumentHolder.h"

namespace {

constexpr float kLongest = 24 * 3600;  // seconds; what claims more is damaged

CTextString GetText(const CStoreItem& item, const char* key) {
    CAttributeSet texts;
    item.GetAttributes(&texts);
    return texts.GetText(key);
}

// Exactly so many numbers, all of them finite.
template <size_t count>
bool ReadNumbers(const CStoreItem& item, const char* key, float (&out)[count]) {
    // Kept in a local because rest is a view into its characters.
    const CTextString text = GetText(item, key);
    std::wstring_view rest = text.GetString();
    for (float& number : out) {
        double value;
        size_t length;
        if (!TextToNumber(rest, &value, &length))
            return false;
        number = static_cast<float>(value);
        // Tested after the narrowing, so a number that is finite as a double but too large for a
        // float is refused as well.
        if (!std::isfinite(number))
            return false;
        rest.remove_prefix(length);
    }
    // Nothing but white space may follow: "1 2 3 4" is refused where three numbers are wanted.
    return rest.find_first_not_of(L" \t\r\n") == std::wstring_view::npos;
}

// Leaves out as it was on failure. The constructor relies on this: its duration stays 0 when none
// can be read.
bool ReadTime(const CStoreItem& item, const char* key, float* out) {
    float value[1];
    if (!ReadNumbers(item, key, value) || value[0] < 0 || value[0] > kLongest)
        return false;
    *out = value[0];
    return true;
}

// The numbers go straight into out, so after a failure it may be partly overwritten and must not
// be used.
bool ReadMatrix(const CStoreItem& item, CMatrix4* out) {
    return ReadNumbers(item, KEY_MATRIX, out->m) && out->IsUsable();
}

// The five numbers are three parts of a colour, the opacity and a flag. An opacity out of range is
// pulled in, while a colour part above 1 refuses the whole: "0.2 0.4 1 1.5 1" gives opacity 1 and
// an own colour, "2 0 0 1 1" gives false.
bool ReadFade(const CStoreItem& item, const char* key, CFadeState* out) {
    float numbers[5];
    if (!ReadNumbers(item, key, numbers))
        return false;
    out->colour = {numbers[0], numbers[1], numbers[2]};
    out->opacity = std::clamp(numbers[3], 0.0f, 1.0f);
    out->ownColour = numbers[4] != 0;
    return std::max({numbers[0], numbers[1], numbers[2]}) <= 1;
}

bool ReadTransform(const CStoreItem& item, const char* key, CRigidTransform* out) {
    float numbers[13];
    return ReadNumbers(item, key, numbers) && out->Set(numbers);
}

std::vector<CStoreItem> Collect(const CStoreItem& owner, const char* kind) {
    std::vector<CStoreItem> items;
    owner.CollectItems(kind, &items);
    return items;
}

}  // namespace

CAnimationDefinition::CAnimationDefinition(CDocumentHolder* holder, const CStoreItem& group, const CStoreItem& definition)
    : m_holder(holder), m_group(group), m_definition(definition), m_name(GetText(definition, KEY_NAME)) {
    if (m_name.IsEmpty())
        m_name = definition.GetName();
    for (const CStoreItem& path : Collect(definition, KIND_CAMERA_PATH))
        AddCameraSteps(path);
    for (const CStoreItem& entry : Collect(definition, KIND_ANIMATED_ITEM))
        AddItemSteps(entry);
    ReadTime(definition, KEY_DURATION, &m_duration);
    // Without a stored duration the animation lasts until its latest step ends: steps that end at
    // 2 and 5.5 seconds make 5.5. With no steps it stays 0.
    if (m_duration <= 0)
        for (const auto& step : m_steps)
            m_duration = std::max(m_duration, step->GetEnd());
}

void CAnimationDefinition::AddCameraSteps(const CStoreItem& path) {
    const CModelViewHost* const view = m_holder->GetViewState();
    CBox3 box;
    // Each camera step needs the view's control item and the centre of the group's box, so without
    // either there are none.
    if (!view || !m_group.GetBox(&box))
        return;
    // A step leads from the keyframe accepted before to the present one, and the first leads from
    // itself to itself. A keyframe that is skipped does not become previous: of A, B and C with B
    // hidden come the steps A to A and A to C.
    CTransformRecord previous;
    bool isFirst = true;
    for (const CStoreItem& keyframe : Collect(path, KIND_KEYFRAME)) {
        if (scene::Find(keyframe.GetObject())->state == ESceneState::Hidden)
            continue;  // switched off by its author
        float start, duration, width[1], height[1];
        CTransformRecord record;
        if (!ReadTime(keyframe, KEY_START, &start) || !ReadTime(keyframe, KEY_DURATION, &duration) ||
            !ReadTransform(keyframe, KEY_FIRST_TRANSFORM, &record.first) ||
            !ReadTransform(keyframe, KEY_SECOND_TRANSFORM, &record.second) || !ReadNumbers(keyframe, KEY_WIDTH, width) ||
            !ReadNumbers(keyframe, KEY_HEIGHT, height) || width[0] <= 0 || height[0] <= 0)
            continue;
        record.width = width[0];
        record.height = height[0];
        m_steps.push_back(std::make_unique<CTransformPairStep>(start, duration, view->GetControlItemId(),
                                                               isFirst ? record : previous, record, box.GetCenter()));
        previous = record;
        isFirst = false;
        m_hasCameraSteps = true;
    }
}

// The first part of the stored path stands for the document, whatever its file is called now.
CStoreItem CAnimationDefinition::FindTarget(const CStoreItem& entry) const {
    const CTextString reference = GetText(entry, KEY_REFERENCE);
    const int cut = reference.Find(SEP_PATH);
    CSceneObject* const main = scene::Find(m_holder->GetMainItem().GetObject());
    // A reference without a separator, or with nothing behind it, names no item. The invalid item
    // that is answered makes AddItemSteps drop the whole entry.
    if (cut < 0 || cut + 1 >= reference.GetLength() || !main)
        return CStoreItem();
    const CSceneObject* const found = scene::FindPath(*main, reference.Mid(cut + 1));
    // What the path leads to must also lie below the main item, so that an animation moves nothing
    // outside its own document.
    return found && found->IsBelow(*main) ? CStoreItem(found->id) : CStoreItem();
}

void CAnimationDefinition::AddItemSteps(const CStoreItem& entry) {
    const CStoreItem target = FindTarget(entry);
    if (!target.IsValid())
        return;
    const int item = target.GetObject();
    CMatrix4 matrix;
    // An entry without a usable matrix starts from where its item stands while the document is
    // read.
    if (!ReadMatrix(entry, &matrix)) {
        CNodeTransform transform;
        target.GetTransform(&transform);
        matrix = transform.GetMatrix();
    }
    // Puts the item at its starting place at time 0. It must be added before the steps below,
    // which go on from the matrix they find: the player keeps steps with equal starts in the order
    // they were added, so this one still comes ahead of a move that also starts at 0.
    m_steps.push_back(std::make_unique<CMatrixSetStep>(0.0f, item, matrix));

    float start, duration;
    // A translation has no duration read for it and takes one second.
    for (const CStoreItem& step : Collect(entry, KIND_TRANSLATION)) {
        float x[1], y[1], z[1];
        if (ReadTime(step, KEY_START, &start) && ReadNumbers(step, KEY_X, x) && ReadNumbers(step, KEY_Y, y) &&
            ReadNumbers(step, KEY_Z, z))
            m_steps.push_back(std::make_unique<CItemMatrixStep>(start, 1.0f, item,
                                                                CMatrix4::FromTranslation({x[0], y[0], z[0]})));
    }
    // The matrix can be used again here, since the starting place has already been handed to its
    // step.
    for (const CStoreItem& step : Collect(entry, KIND_MATRIX))
        if (ReadTime(step, KEY_START, &start) && ReadTime(step, KEY_DURATION, &duration) && ReadMatrix(step, &matrix))
            m_steps.push_back(std::make_unique<CItemMatrixStep>(start, duration, item, matrix));
    for (const CStoreItem& step : Collect(entry, KIND_FADE)) {
        CFadeState from, to;
        if (ReadTime(step, KEY_START, &start) && ReadTime(step, KEY_DURATION, &duration) &&
            ReadFade(step, KEY_FROM, &from) && ReadFade(step, KEY_TO, &to))
            m_steps.push_back(std::make_unique<CVec3PairStep>(start, duration, item, from, to));
    }
}

// Players get clones because a step remembers how far its run has come. This way several players
// can run the same definition, and its own steps stay unused.
void CAnimationDefinition::AddStepsToPlayer(CAnimationPlayer* player) const {
    for (const auto& step : m_steps)
        player->AddStep(step->Clone());
    player->SetDuration(m_duration);
}

// The presence of the key makes a toggle, whatever its value.
bool CAnimationDefinition::IsToggle() const {
    CAttributeSet texts;
    m_definition.GetAttributes(&texts);
    return texts.Has(KEY_TOGGLED_ON);
}

bool CAnimationDefinition::IsToggledOn() const { return GetText(m_definition, KEY_TOGGLED_ON) == VALUE_TRUE; }

void CAnimationDefinition::SetToggledOn(bool on) const {
    if (!IsToggle())
        return;
    CAttributeSet texts;
    m_definition.GetAttributes(&texts);
    texts.SetValue(KEY_TOGGLED_ON, on ? VALUE_TRUE : VALUE_FALSE);
}

// The mark is also set for a toggle that is off. Turning it on later with SetToggledOn therefore
// does not make a further call move its items.
void CAnimationDefinition::ShowToggle() const {
    if (!IsToggle() || GetText(m_definition, KEY_TOGGLE_SHOWN) == VALUE_TRUE)
        return;
    // The steps show their ends in the order of the list, each relative matrix building on what
    // the step before left behind. Fades and camera steps are passed over, so colours and the view
    // stay as they are.
    if (IsToggledOn())
        for (const auto& step : m_steps)
            if (dynamic_cast<const CMatrixSetStep*>(step.get()) || dynamic_cast<const CItemMatrixStep*>(step.get()))
                step->Clone()->ShowEnd();
    CAttributeSet texts;
    m_definition.GetAttributes(&texts);
    texts.SetValue(KEY_TOGGLE_SHOWN, VALUE_TRUE);
}

// Setting no values deletes an item's look. Several steps on one item do no harm, as the later
// calls find nothing to delete.
void CAnimationDefinition::ClearLooks() const {
    for (const auto& step : m_steps)
        CAnimationLook(step->GetItem()).Set({});
}

// The seconds are what remains after whole minutes: 75.5 gives 1 minute and 15.5 seconds, shown as
// "1:15.5", and 42 gives "42.0 s". The width of four keeps a leading zero, as in "03.5".
CTextString CAnimationDefinition::FormatDuration() const {
    if (m_duration <= 0)
        return CTextString();
    const int minutes = static_cast<int>(m_duration / 60), hours = minutes / 60;
    const double seconds = m_duration - 60.0 * minutes;
    if (hours > 0)
        return FormatText("%d:%02d:%04.1f", hours, minutes % 60, seconds);
    return minutes > 0 ? FormatText("%d:%04.1f", minutes, seconds) : FormatText("%.1f s", seconds);
}
