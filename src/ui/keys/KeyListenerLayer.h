#pragma once

// Who may hear the keys: only the listeners of one layer at a time do. What opens over something else has a higher one.
namespace warren::KeyListenerLayer {

inline constexpr int Base = 1;
inline constexpr int PulloutMenu = 100;
inline constexpr int PulloutActionSheet = 150;
inline constexpr int PCQuitPanel = 200;
inline constexpr int Modal = 300;
inline constexpr int SystemModal = 310; // may come while another is open, and go before it
inline constexpr int Dropdown = 400;    // wherever it stands
inline constexpr int Console = 1000;

} // namespace warren::KeyListenerLayer
