#include "engine/overlay/Overlay.h"

#include "engine/base/Log.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Paint.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/overlay/Layout.h"
#include "engine/overlay/Marks.h"

#include <fontconfig/fontconfig.h>
#include <glm/gtc/matrix_transform.hpp>
#include <imgui.h>

#include <bit>
#include <cstring>

namespace engine {
namespace {

const std::string kLayer = "Overlay";

Overlay* current = nullptr;

// The font file that this machine has for a name; empty when it has none at all.
std::string FontFile(const char* name)
{
    std::string file;
    FcPattern* wanted = FcNameParse(reinterpret_cast<const FcChar8*>(name));
    FcConfigSubstitute(nullptr, wanted, FcMatchPattern);
    FcDefaultSubstitute(wanted);
    FcResult result{};
    if (FcPattern* found = FcFontMatch(nullptr, wanted, &result)) {
        FcChar8* path = nullptr;
        if (FcPatternGetString(found, FC_FILE, 0, &path) == FcResultMatch)
            file = reinterpret_cast<const char*>(path);
        FcPatternDestroy(found);
    }
    FcPatternDestroy(wanted);
    return file;
}

constexpr std::pair<ImGuiKey, Key> kKeys[] = {{ImGuiKey_Tab, Key::Tab}, {ImGuiKey_LeftArrow, Key::Left},
    {ImGuiKey_RightArrow, Key::Right}, {ImGuiKey_UpArrow, Key::Up}, {ImGuiKey_DownArrow, Key::Down},
    {ImGuiKey_PageUp, Key::PageUp}, {ImGuiKey_PageDown, Key::PageDown}, {ImGuiKey_Home, Key::Home},
    {ImGuiKey_End, Key::End}, {ImGuiKey_Delete, Key::Delete}, {ImGuiKey_Backspace, Key::Backspace},
    {ImGuiKey_Space, Key::Space}, {ImGuiKey_Enter, Key::Return}, {ImGuiKey_Escape, Key::Back},
    {ImGuiKey_A, Key::A}, {ImGuiKey_C, Key::C}, {ImGuiKey_V, Key::V}, {ImGuiKey_X, Key::X},
    {ImGuiKey_Y, Key::Y}, {ImGuiKey_Z, Key::Z}};

}

struct Overlay::Parts : Painted {
    Parts(Overlay& overlay, Runtime& runtime)
        : _overlay(overlay)
        , _context(ImGui::CreateContext())
        , _camera(&runtime.Root().AddChild("Overlay camera").AddComponent<Camera>())
        , _entry(*this)
        , _layout(runtime.OnPhase(Phase::Layout, [this, &runtime] { RunPages(runtime.Time().RealDelta); }))
    {
        _camera->Layers = {kLayer};
        _camera->Order = Renderer::kOverlayOrder;
        _camera->Clear = ClearMode::Depth;
        _camera->FieldOfView = 0;
        _camera->Near = -1;
        _camera->Far = 1;
        _marks = &runtime.Root().AddChild("Marks");
        _marks->AddComponent<MarksRenderer>();
        _marks->AddComponent<IconMarksRenderer>();
        Show(false);

        ImGuiIO& io = ImGui::GetIO();
        io.IniFilename = nullptr;
        io.BackendFlags |= ImGuiBackendFlags_RendererHasVtxOffset;
        for (const auto& [theirs, ours] : kKeys)
            io.KeyMap[theirs] = static_cast<int>(ours);
        io.GetClipboardTextFn = [](void*) {
            static std::string text;
            text = GetClipboard();
            return text.c_str();
        };
        io.SetClipboardTextFn = [](void*, const char* text) { SetClipboard(text); };
        AddFonts(io);
    }

    ~Parts() override
    {
        if (_camera)
            _camera->GetObject().Destroy();
        if (_marks)
            _marks->Destroy();
        ImGui::DestroyContext(_context);
    }

    const PaintList& Paint() override { return _list; }
    glm::mat4 PaintToWorld() const override
    {
        // The camera sees one unit a pixel around its middle, upwards.
        const glm::vec2 half = Screen::Current().Size * 0.5f;
        return glm::scale(glm::translate(glm::mat4(1), {-half.x, half.y, 0}), {1, -1, 1});
    }
    int PaintOrder() const override { return 0; }
    const std::string& PaintLayer() const override { return kLayer; }
    bool IsPainted() const override { return IsShown; }

    void Show(bool isShown)
    {
        IsShown = isShown;
        if (!_marks) // The program is ending.
            return;
        _marks->SetActive(isShown);
        _camera->GetObject().SetActive(isShown);
    }

    void TakeKeys()
    {
        ImGuiIO& io = ImGui::GetIO();
        if (!IsShown)
            return;
        if (!io.WantTextInput) {
            OfferKeys();
            return;
        }
        for (const KeyPress& press : std::exchange(Input::Current().Keys, {})) {
            io.KeysDown[static_cast<int>(press.Key)] = true;
            io.KeyCtrl = io.KeyCtrl || press.Control;
            io.KeyShift = io.KeyShift || press.Shift;
        }
        io.AddInputCharactersUTF8(std::exchange(Input::Current().Typed, {}).c_str());
    }

    bool IsShown = false;

private:
    void OfferKeys()
    {
        Input& input = Input::Current();
        for (const KeyPress& press : std::exchange(input.Keys, {})) {
            bool isUsed = false;
            _overlay.KeyPressed(press, isUsed);
            if (!isUsed)
                input.Keys.push_back(press);
        }
    }

    void AddFonts(ImGuiIO& io)
    {
        ImFontConfig exact; // a pixel of the letters is one of the screen
        exact.OversampleH = 1;
        exact.PixelSnapH = true;
        for (const char* name : overlay::kFontNames) {
            const std::string file = FontFile(name);
            for (const float size : overlay::kFontPixels) {
                if (file.empty() || !io.Fonts->AddFontFromFileTTF(file.c_str(), size, &exact))
                    io.Fonts->AddFontDefault();
            }
        }
        unsigned char* pixels = nullptr;
        int width = 0, height = 0;
        io.Fonts->GetTexDataAsRGBA32(&pixels, &width, &height);
        _letters = MakeRef<Texture>(width, height);
        std::memcpy(_letters->Edit().data(), pixels, _letters->Edit().size_bytes());
    }

    void TakePointer()
    {
        ImGuiIO& io = ImGui::GetIO();
        const Input& input = Input::Current();
        io.MousePos = {input.Pointer.x, input.Pointer.y};
        const bool isTouched = !input.Touches.empty() && input.Touches.front().Phase != TouchPhase::Ended
            && input.Touches.front().Phase != TouchPhase::Canceled;
        io.MouseDown[0] = input.Held[0] || isTouched;
        io.MouseDown[1] = input.Held[1];
        io.MouseWheel = input.Wheel.y;
        io.MouseWheelH = input.Wheel.x;
    }

    void RunPages(float seconds)
    {
        if (!IsShown)
            return;
        const glm::vec2 size = Screen::Current().Size;
        _camera->Height = size.y;
        ImGuiIO& io = ImGui::GetIO();
        io.DisplaySize = {size.x, size.y};
        io.DeltaTime = std::max(seconds, 0.001f);
        TakePointer();
        TakeKeys();
        ImGui::NewFrame();
        overlay::BeginFrame();
        Guard([this] { _overlay.Pages(); });
        ImGui::Render();
        io.KeyCtrl = io.KeyShift = false;
        std::memset(io.KeysDown, 0, sizeof(io.KeysDown));
        Collect(*ImGui::GetDrawData());
    }

    void Collect(const ImDrawData& drawn)
    {
        _list.Clear();
        for (int i = 0; i < drawn.CmdListsCount; ++i) {
            const ImDrawList& list = *drawn.CmdLists[i];
            const auto firstVertex = static_cast<uint32_t>(_list.Vertices.size());
            for (const ImDrawVert& vertex : list.VtxBuffer) {
                PaintVertex& ours = _list.Vertices.emplace_back();
                ours.Position = {vertex.pos.x, vertex.pos.y};
                ours.Texture = {vertex.uv.x, vertex.uv.y};
                ours.Colour = std::bit_cast<Pixel>(vertex.col);
            }
            for (const ImDrawCmd& command : list.CmdBuffer) {
                PaintBatch& batch = _list.Batches.emplace_back();
                batch.Texture = _letters;
                batch.First = static_cast<uint32_t>(_list.Indices.size());
                batch.Count = command.ElemCount;
                batch.Clip = {command.ClipRect.x, command.ClipRect.y, command.ClipRect.z, command.ClipRect.w};
                for (uint32_t index = 0; index < command.ElemCount; ++index)
                    _list.Indices.push_back(firstVertex + command.VtxOffset
                        + list.IdxBuffer[static_cast<int>(command.IdxOffset + index)]);
            }
        }
    }

    Overlay& _overlay;
    ImGuiContext* _context;
    Handle<Camera> _camera;
    Handle<Object> _marks;
    PaintedEntry _entry;
    Ref<Texture> _letters;
    PaintList _list;
    Subscription _layout;
};

Overlay::Overlay(Runtime& runtime)
    : _parts(std::make_unique<Parts>(*this, runtime))
{
    current = this;
}

Overlay::~Overlay() { current = nullptr; }

Overlay* Overlay::Find() { return current; }

void Overlay::Show(bool isShown) { _parts->Show(isShown); }

bool Overlay::IsShown() const { return _parts->IsShown; }

bool Overlay::Covers(const glm::vec2& pixels) const { return IsShown() && overlay::IsOnArea(pixels); }

void Overlay::TakeKeys() { _parts->TakeKeys(); }

}
