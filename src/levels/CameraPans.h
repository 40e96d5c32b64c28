#pragma once

/// What the pause asks of camera pans. These stand higher, so it is defined there, in
/// presentation/pans/CameraPannerManager.cpp.
namespace CameraPans {
bool hasActive();
}
