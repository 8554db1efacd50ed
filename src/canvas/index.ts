// It only passes on what other files make: then whoever takes light things from here loads nothing else. The bundler
// counts on it (scripts/treeshake.ts).

import type { SceneCanvas as Engine } from "./scene/scene_canvas";

export {
  isRecord,
  type CanvasSceneData,
  type PageSettings,
  type SavedObject,
} from "./page_format/canvas_scene_data";
export { getFontFamiliesFromPages } from "./page_format/fonts_of_pages";
export {
  getOutstandingAssetUploads,
  getPageSettings,
  getThumbnailResizedUrl,
  THUMBNAIL_HEIGHT,
  THUMBNAIL_IMAGE,
  THUMBNAIL_WIDTH,
} from "./page_format/page_utils";
export * as geometryUtils from "./scene/geometry_utils";

export { DrawingState } from "./pages/drawing_state";
export type { CaptionData, PageRecord, VideoData } from "./pages/page_data";
export { canvasLinkUtils } from "./links/canvas_link_utils";
export type { KivoraLink, LinkDetails } from "./links/kivora_link";

export type { Question, QuestionMap, QuestionResponse, QuestionResponseMap } from "./questions/question";
export { questionStore } from "./questions/question_store";
export { isQuestionDropZone, isQuestionWidget } from "./questions/question_object_types";

export { KivoraFabricCanvasPreview } from "./preview/lazy_canvas_preview";

// The tools around a page.
export { PEN_DEFINITIONS, type PenId } from "./pens/pen_definitions";
export { PenPicker } from "./pens/pen_picker";
export { ColorSlider } from "./pens/color_slider";
export { ViewportNavigator } from "./viewport/viewport_navigator";
export { toolTypeDetails, type ToolType } from "./frames/tool_types";
export { LABEL_PRESET_FONTS } from "./styles/canvas_fonts";
export { StylePreset } from "./styles/style_preset";
export { BUTTON_SIZES, toolButtonStateStyles, toolButtonStyles } from "./styles/tool_button_styles";

// The buttons, menus and dialogs of what is on a page.
export { ExternalLinkInput } from "./link_editors/external_link_input";
export { webHref } from "./links/web_href";
export { LinkDetailsCard } from "./object_buttons/link_details_card";
export { ObjectButton } from "./object_buttons/object_button";
export { ContextMenuOptions } from "./object_menu/context_menu_options";
export type { ContextMenuItem } from "./object_menu/menu_items";
export type * from "./object_menu/overlay_inputs";
export { isTemplateFlow } from "./object_menu/template_flow";
export { LabeledSelect } from "./object_settings/labeled_select";
export { SettingsModal } from "./object_settings/settings_modal";
export { CreateQuestionModal, EditQuestionModal } from "./question_editor/question_modals";

// The engine: only the editor and the preview of saved pages load it.
export { KivoraSceneCanvas } from "./scene/kivora_scene_canvas";
/** What the editor may do with a page: the scene graph itself stays in here. */
export type SceneCanvas = Omit<Engine, "canvas">;
export type { LabelEditingData } from "./scene/label_editing_data";
export type { SceneInputs } from "./scene/scene_inputs";
export type { AssetOptions } from "./scene/scene_adding";
export { renderSavedPage } from "./scene/render_saved_page";
export type { CompositeImageData } from "./scene/composite_image";
export type { PerformanceSettings } from "./scene/caching";
export { isObjectSelectable } from "./scene/object_geometry";
export { KivoraVideo, type VideoPlaybackData } from "./objects/kivora_video";
export { objectIsActionable } from "./objects/lock_status";
export { ObjectLocking } from "./objects/object_locking";
export { SHAPES, type ShapeDescriptor } from "./objects/shapes";
export { shapeUtils } from "./objects/shape_utils";
export * as objectTypes from "./objects/object_types";
export { KivoraShortcut } from "./frames/kivora_shortcut";
export { KivoraQuestionDropZone } from "./questions/question_drop_zone";
export { KivoraQuestionWidget } from "./questions/question_widget";
export { fetchCanvasFonts } from "./styles/fetch_canvas_fonts";
export { loadCanvasFonts } from "./styles/load_canvas_fonts";
export { areFontsMissing } from "./styles/missing_fonts";
