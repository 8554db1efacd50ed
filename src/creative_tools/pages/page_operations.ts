import { when } from "mobx";
import type { PageSettings } from "../../canvas";
import { ask, tell } from "../../design/dialogs/ask";
import { WebEvents } from "../../design/events/web_events";
import type { EditorStore } from "../editor_store";

/** What a new page says about students who would delete it. */
export function newPageSettings({ flags, host }: EditorStore): PageSettings | undefined {
  if (!flags.isOn("enable-can-delete-page-setting")) return undefined;
  return { canDelete: host.attachmentTargetType !== "prompt" };
}

/** Tells the user when the post can't take another page. */
export function hasReachedPageLimit({ flags, pages }: EditorStore): boolean {
  const limit = flags.number("max-pages-creative-tools", Infinity);
  if ((pages.drawingState?.numPages ?? 0) < limit) return false;
  void tell({
    title: "Max page limit reached",
    message: `You've reached the maximum ${limit} page limit.`,
    isOverWork: true,
  });
  return true;
}

export function addPage(editor: EditorStore): void {
  if (!editor.canvas.mayBeMistaken && !hasReachedPageLimit(editor)) void insertBlankPage(editor);
}

/** At the end, unless told where. Resolves when it is on screen. */
export async function insertBlankPage(editor: EditorStore, index?: number): Promise<void> {
  const { pages } = editor;
  pages.changePages(
    (state) => state.insertBlankPage(index, newPageSettings(editor)),
    (_, { currentPageId }) => WebEvents.dispatch("drawing:page:added", { currentPageId }),
  );
  await when(() => !pages.isLoadingPage);
}

export function selectPage({ pages }: EditorStore, pageId: string): void {
  if (pageId === pages.currentPageId) return;
  pages.changePages(
    (state) => state.switchPageTo(pageId),
    ({ currentPageId: previousPageId }, { currentPageId }) =>
      WebEvents.dispatch("drawing:page:selected", { currentPageId, previousPageId }),
  );
}

export function duplicatePage(editor: EditorStore): void {
  if (hasReachedPageLimit(editor)) return;
  const { pages, canvas } = editor;
  if (canvas.canSelect) canvas.takePen("hand");
  pages.changePages(
    (state) => state.duplicateCurrentPage(newPageSettings(editor)),
    ({ currentPageId: originalPageId }, { currentPageId }) => {
      const thumbnail = pages.pageIdToThumbnailUrl[originalPageId] as string | undefined;
      if (thumbnail) pages.setThumbnail(currentPageId, thumbnail);
      WebEvents.dispatch("drawing:page:duplicated", { currentPageId, originalPageId });
    },
  );
}

/** Students keep the pages that their teacher has prepared. */
export function canDeletePage({ pages, flags, host, isAnswerOnTemplate, account }: EditorStore): boolean {
  const state = pages.drawingState;
  if (!state?.canDeleteCurrentPage) return false;
  const isFree =
    !flags.isOn("enable-can-delete-page-setting") ||
    host.attachmentTargetType === "prompt" ||
    !isAnswerOnTemplate ||
    account.currentRole === "teacher";
  return isFree || Boolean(state.currentFabricData().kivoraPageSettings?.canDelete);
}

export async function deletePage(editor: EditorStore, skipConfirmation = false): Promise<void> {
  const deletedPageId = editor.pages.currentPageId;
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
  await when(() => editor.pages.canLeavePage);
  // An upload that ends may have changed pages meanwhile.
  if (editor.closing.aborted || editor.pages.currentPageId !== deletedPageId) return;
  editor.pages.changePages(
    (state) => state.deleteCurrentPage(),
    (before, { currentPageId }) =>
      WebEvents.dispatch("drawing:page:deleted", { currentPageId, deletedPageId: before.currentPageId }),
  );
}

export function reorderPages({ pages }: EditorStore, newPageIdList: string[]): void {
  pages.changePages(
    (state) => state.reorderPages(newPageIdList),
    ({ pageIdList }, { currentPageId }) =>
      WebEvents.dispatch("drawing:page:reordered", {
        currentPageId,
        previousPageIdList: [...pageIdList],
        newPageIdList,
      }),
    { isPageLeft: false },
  );
}

/** The page before or after the one on screen, if there is one. */
export function selectNeighbour(editor: EditorStore, step: -1 | 1): boolean {
  const { pageIdList = [], currentPageIndex = 0 } = editor.pages.drawingState ?? {};
  const pageId = pageIdList[currentPageIndex + step] as string | undefined;
  if (pageId) selectPage(editor, pageId);
  return pageId !== undefined;
}

export function undo({ pages, canvas }: EditorStore): void {
  canvas.video.exit();
  pages.travel((state) => (state.canUndo ? state.undo() : state));
}

export function redo({ pages, canvas }: EditorStore): void {
  canvas.video.exit();
  pages.travel((state) => (state.canRedo ? state.redo() : state));
}
