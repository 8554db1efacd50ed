// Who imports only light things from here loads nothing else: package.json beside this file tells the bundler that the
// index itself does nothing.

export type { CanvasSceneData, PageSettings, SavedObject } from "./page_format/canvas_scene_data";
export { KIVORA_GROUP_TYPE } from "./page_format/group_types";
export { canvasFontUtils } from "./page_format/canvas_font_utils";
export { THUMBNAIL_HEIGHT, THUMBNAIL_WIDTH } from "./page_format/page_utils";
export * as geometryUtils from "./scene/geometry_utils";

// The engine: only the editor and the preview of saved pages load it.
export { KivoraSceneCanvas } from "./scene/kivora_scene_canvas";
export type { SceneCanvas } from "./scene/scene_canvas";
export { canvasCustomizations } from "./scene/canvas_customizations";
export { canvasUtils } from "./scene/canvas_utils";
