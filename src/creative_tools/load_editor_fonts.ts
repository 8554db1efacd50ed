import { getFontFamiliesFromPages, loadCanvasFonts } from "../canvas";
import type { CreativeToolsHost } from "./host";

/** Resolves when the words on the pages can be drawn as they are. */
export async function loadEditorFonts({ host }: { host: CreativeToolsHost }): Promise<void> {
  const pages = [
    ...(host.editedItem?.pages?.objects ?? []),
    ...(host.recoveredAutosaveData?.pageData ?? []).map(({ fabricData }) => ({ canvas_json: fabricData })),
  ];
  const fontsInUse = getFontFamiliesFromPages(pages);
  if (fontsInUse.length) await loadCanvasFonts(fontsInUse);
}
