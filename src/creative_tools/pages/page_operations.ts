import { when } from "mobx";
import type { PageSettings } from "../../canvas";
import { ask, tell } from "../../design/dialogs/ask";
import type { CanvasStore } from "../drawing/canvas_store";
import type { PagesStore } from "./pages_store";

/** What a new page says about students who would delete it. */
export function newPageSettings({ editor }: PagesStore): PageSettings | undefined {
  const { flags, host } = editor;
  if (!flags.isOn("enable-can-delete-page-setting")) return undefined;
  return { canDelete: host.attachmentTargetType !== "prompt" };
}

/** Tells the user when the post can't take another page. */
export function hasReachedPageLimit({ editor, pageIdList }: PagesStore): boolean {
  const limit = editor.flags.number("max-pages-creative-tools", Infinity);
  if (pageIdList.length < limit) return false;
  void tell({
    title: "Max page limit reached",
    message: `You've reached the maximum ${limit} page limit.`,
    isOverWork: true,
  });
  return true;
}

export function addPage({ mayBeMistaken, pages }: CanvasStore): void {
  if (!mayBeMistaken && !hasReachedPageLimit(pages)) void insertBlankPage(pages);
}

/** At the end, unless told where. Resolves when it is on screen. */
export async function insertBlankPage(pages: PagesStore, index?: number): Promise<void> {
  const settings = { ...newPageSettings(pages), ...(pages.editor.isWorksheet && { isAdded: true }) };
  pages.changePages((state) => state.insertBlankPage(index, settings));
  await when(() => !pages.isLoadingPage);
}

export function selectPage(pages: PagesStore, pageId: string): void {
  if (pageId !== pages.currentPageId) pages.changePages((state) => state.switchPageTo(pageId));
}

export function duplicatePage(canvas: CanvasStore): void {
  const { pages } = canvas;
  if (hasReachedPageLimit(pages)) return;
  if (canvas.canSelect) canvas.takePen("hand");
  const { currentPageId: originalPageId } = pages;
  pages.changePages((state) => state.duplicateCurrentPage(newPageSettings(pages)));
  const thumbnail = pages.pageIdToThumbnailUrl[originalPageId!] as string | undefined;
  if (thumbnail) pages.setThumbnail(pages.currentPageId!, thumbnail);
}

export async function deletePage(pages: PagesStore, skipConfirmation = false): Promise<void> {
  const deletedPageId = pages.currentPageId;
  const isSure =
    skipConfirmation ||
    (await ask({
      title: "Delete Page?",
      message: "Are you sure you want to delete this page?",
      ok: "Delete",
      tone: "DANGER",
      isOverWork: true,
    }));
  if (!isSure) return;
  // Another page may still be loading, or a picture for this one.
  const isThere = await pages.untilCanLeavePage();
  // An upload that ends may have changed pages meanwhile.
  if (isThere && pages.currentPageId === deletedPageId)
    pages.changePages((state) => state.deleteCurrentPage());
}

export function reorderPages(pages: PagesStore, newPageIdList: string[]): void {
  pages.changePages((state) => state.reorderPages(newPageIdList), { isPageLeft: false });
}

/** The page before or after the one on screen, if there is one. */
export function selectNeighbour(pages: PagesStore, step: -1 | 1): boolean {
  const { pageIdList = [], currentPageIndex = 0 } = pages.drawingState ?? {};
  const pageId = pageIdList[currentPageIndex + step] as string | undefined;
  if (pageId) selectPage(pages, pageId);
  return pageId !== undefined;
}

export function undo({ pages, video }: CanvasStore): void {
  video.exit();
  pages.travel((state) => (state.canUndo ? state.undo() : state));
}

export function redo({ pages, video }: CanvasStore): void {
  video.exit();
  pages.travel((state) => (state.canRedo ? state.redo() : state));
}
