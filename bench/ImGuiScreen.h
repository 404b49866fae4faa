#pragma once

#include <imgui.h>

// Dear ImGui on a screen of 1280 by 720 that is never drawn, for as long as this lives.
class ImGuiScreen {
public:
    ImGuiScreen()
    {
        ImGui::CreateContext();
        ImGuiIO& io = ImGui::GetIO();
        io.IniFilename = nullptr;
        io.DisplaySize = {1280, 720};
        io.DeltaTime = 1.0f / 30;
        io.Fonts->Build();
    }
    ~ImGuiScreen() { ImGui::DestroyContext(); }

    ImTextureID Picture() const { return ImGui::GetIO().Fonts->TexID; }

    // Runs one frame, in which `fill` fills a window as large as the screen.
    template <class Fill>
    void Frame(ImGuiWindowFlags flags, Fill fill)
    {
        ImGui::NewFrame();
        ImGui::SetNextWindowPos({0, 0});
        ImGui::SetNextWindowSize(ImGui::GetIO().DisplaySize);
        ImGui::Begin("Screen", nullptr, flags | ImGuiWindowFlags_NoSavedSettings);
        fill();
        ImGui::End();
        ImGui::Render();
    }

    int Vertices() const { return ImGui::GetDrawData()->TotalVtxCount; }
};
