import { lazyComponent } from "../core/utils/load_on_demand";

// Each in a script of its own. Were they made in the index, that would be loaded with all that it lists.

export const CameraScreen = lazyComponent(() => import("./camera/camera_screen"));
export const FileUploadModal = lazyComponent(() => import("./files/file_upload_modal"));
