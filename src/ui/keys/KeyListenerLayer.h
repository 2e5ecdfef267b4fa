#pragma once

// Layers of key listeners. Only one layer is active at a time. Something that opens over a window has a higher layer
// than the window.
namespace warren::KeyListenerLayer {

inline constexpr int Base = 1;
inline constexpr int PulloutMenu = 100;
inline constexpr int PulloutActionSheet = 150;
inline constexpr int PCQuitPanel = 200;
inline constexpr int Modal = 300;
inline constexpr int SystemModal = 310; // may open over another modal, and close before it
inline constexpr int Dropdown = 400;    // above everything that may contain a dropdown
inline constexpr int Console = 1000;

} // namespace warren::KeyListenerLayer
