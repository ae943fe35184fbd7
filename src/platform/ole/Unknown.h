// Objects that are reached through interfaces.
//
// An interface is an abstract class without a destructor, and the order of its operations never changes. Each names its
// id and the interface that it extends. An object lives as long as somebody holds a reference; whoever gets a pointer
// out of a call gets a reference with it.
#pragma once

#include <atomic>
#include <cstddef>
#include <type_traits>
#include <utility>

#include "platform/kernel/Types.h"

using IID = GUID;
using CLSID = GUID;
inline constexpr GUID GUID_NULL{}, IID_NULL{};

constexpr HRESULT MakeResult(uint32_t code) {
    return static_cast<HRESULT>(code);
}
constexpr bool SUCCEEDED(HRESULT result) {
    return result >= 0;
}
constexpr bool FAILED(HRESULT result) {
    return result < 0;
}
constexpr HRESULT S_OK = 0, S_FALSE = 1, E_NOTIMPL = MakeResult(0x80004001),
                  E_NOINTERFACE = MakeResult(0x80004002), E_POINTER = MakeResult(0x80004003),
                  E_ABORT = MakeResult(0x80004004), E_FAIL = MakeResult(0x80004005),
                  E_UNEXPECTED = MakeResult(0x8000FFFF), E_ACCESSDENIED = MakeResult(0x80070005),
                  E_OUTOFMEMORY = MakeResult(0x8007000E), E_INVALIDARG = MakeResult(0x80070057),
                  CLASS_E_NOAGGREGATION = MakeResult(0x80040110),
                  CLASS_E_CLASSNOTAVAILABLE = MakeResult(0x80040111),
                  RPC_E_DISCONNECTED =
                      MakeResult(0x80010108);  // the thread that the object lives on has ended

struct IUnknown {
    static constexpr GUID kIid{0x00000000, 0, 0, {0xC0, 0, 0, 0, 0, 0, 0, 0x46}};
    // Null and E_NOINTERFACE when the object does not have it.
    virtual HRESULT QueryInterface(const IID& iid, void** object) = 0;
    virtual ULONG AddRef() = 0;
    virtual ULONG Release() = 0;
};

struct IClassFactory : IUnknown {
    using Parent = IUnknown;
    static constexpr GUID kIid{0x00000001, 0, 0, {0xC0, 0, 0, 0, 0, 0, 0, 0x46}};
    virtual HRESULT CreateInstance(IUnknown* outer, const IID& iid, void** object) = 0;
    virtual HRESULT LockServer(BOOL lock) = 0;
};

inline constexpr const IID &IID_IUnknown = IUnknown::kIid, &IID_IClassFactory = IClassFactory::kIid;

// Holds one reference.
template <class T>
class CComPtr {
public:
    CComPtr() = default;
    CComPtr(std::nullptr_t) {}
    CComPtr(T* object) : m_object(object) {
        if (m_object)
            m_object->AddRef();
    }
    CComPtr(const CComPtr& other) : CComPtr(other.m_object) {}
    CComPtr(CComPtr&& other) noexcept : m_object(std::exchange(other.m_object, nullptr)) {}
    template <class U, std::enable_if_t<std::is_convertible_v<U*, T*>, int> = 0>
    CComPtr(const CComPtr<U>& other) : CComPtr(other.Get()) {}
    ~CComPtr() { Release(); }
    CComPtr& operator=(CComPtr other) noexcept {
        std::swap(m_object, other.m_object);
        return *this;
    }

    T* Get() const { return m_object; }
    T* operator->() const { return m_object; }
    T& operator*() const { return *m_object; }
    explicit operator bool() const { return m_object != nullptr; }
    bool operator==(const CComPtr& other) const { return m_object == other.m_object; }

    void Release() {
        if (T* const object = std::exchange(m_object, nullptr))
            object->Release();
    }
    // For calls that write a pointer with its reference.
    T** Put() {
        Release();
        return &m_object;
    }
    void** PutVoid() { return reinterpret_cast<void**>(Put()); }
    // Takes over, and gives away, a reference.
    void Attach(T* object) {
        Release();
        m_object = object;
    }
    T* Detach() { return std::exchange(m_object, nullptr); }
    // Null when the object does not have the interface.
    template <class U>
    CComPtr<U> As() const {
        CComPtr<U> other;
        if (m_object)
            m_object->QueryInterface(U::kIid, other.PutVoid());
        return other;
    }

private:
    T* m_object = nullptr;
};

// Counting and look-up for an object with these interfaces. It begins with one reference, which MakeObject hands over.
template <class... Interfaces>
class CComObject : public Interfaces... {
public:
    CComObject() = default;
    CComObject(const CComObject&) = delete;
    CComObject& operator=(const CComObject&) = delete;

    HRESULT QueryInterface(const IID& iid, void** object) override {
        if (!object)
            return E_POINTER;
        *object = nullptr;
        (Match<Interfaces>(static_cast<Interfaces*>(this), iid, object) || ...);
        if (!*object)
            *object = FindInterface(iid);
        if (!*object)
            return E_NOINTERFACE;
        AddRef();
        return S_OK;
    }
    ULONG AddRef() override { return static_cast<ULONG>(++m_references); }
    ULONG Release() override {
        const LONG left = --m_references;
        if (left == 0) {
            m_references = kEnding;
            delete this;
        }
        return static_cast<ULONG>(left);
    }

protected:
    virtual ~CComObject() = default;
    // Further ids, such as those of an event interface. No reference is added here.
    virtual void* FindInterface(const IID&) { return nullptr; }

private:
    // References that come and go while the object is destroyed do not destroy it again.
    static constexpr LONG kEnding = 0x40000000;

    template <class I>
    static bool Match(I* face, const IID& iid, void** object) {
        if (iid == I::kIid) {
            *object = face;
            return true;
        }
        if constexpr (!std::is_same_v<I, IUnknown>)
            return Match<typename I::Parent>(face, iid, object);
        return false;
    }

    std::atomic<LONG> m_references{1};
};

template <class T, class... Arguments>
CComPtr<T> MakeObject(Arguments&&... arguments) {
    CComPtr<T> object;
    object.Attach(new T(std::forward<Arguments>(arguments)...));
    return object;
}
