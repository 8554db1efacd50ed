import { canvasFontUtils, LabelPresetFonts, loadCanvasFonts } from "../canvas";
import type { EditorStore } from "./editor_store";

/** The fonts of new labels and of those that the post has already. Fonts that don't come hold nothing up. */
export function loadEditorFonts({ host }: EditorStore): Promise<void> {
  const pages = [
    ...(host.reactCanvasItem?.pages?.objects ?? []),
    ...(host.recoveredAutosaveData?.pageData ?? []).map(({ fabricData }) => ({ canvas_json: fabricData })),
  ];
  return loadCanvasFonts([
    ...LabelPresetFonts.allPresetFontsForLoading,
    ...canvasFontUtils.getCustomGoogleFontFamiliesFromPages(pages),
  ]);
}
