import { observable, runInAction, when } from "mobx";
import { isSizeOrLarger } from "../../design/layout/size_class";
import type { EditorStore } from "../editor_store";
import { selectPage } from "../pages/page_operations";

/** The drawer with the pages of the post. */
export class PageNavigatorStore {
  @observable accessor isOpen: boolean;
  /** The keyboard is at the pages: copying and deleting mean the page, not what is on it. */
  @observable accessor hasFocus = false;
  @observable accessor isMenuOpen = false;
  /** The page that is being moved. */
  @observable accessor sortingPageId: string | undefined;

  constructor(private readonly editor: EditorStore) {
    const { host, pages, account } = editor;
    const pageCount = pages.drawingState?.numPages ?? host.uploadedImages?.length ?? 1;
    // Most children draw one page, and want it large.
    this.isOpen =
      pageCount > 1 || (isSizeOrLarger(editor.size, "medium") && account.currentRole !== "student");
  }

  readonly toggle = (): void => runInAction(() => void (this.isOpen = !this.isOpen));

  readonly setFocus = (hasFocus: boolean): void => runInAction(() => void (this.hasFocus = hasFocus));

  readonly setMenuOpen = (isOpen: boolean): void => {
    runInAction(() => (this.isMenuOpen = isOpen));
    this.editor.canvas.setDisabled(isOpen);
  };

  /** It is shown meanwhile, and afterwards. */
  startSorting(pageId: string): void {
    selectPage(this.editor, pageId);
    runInAction(() => (this.sortingPageId = pageId));
  }

  endSorting(): void {
    const { editor, sortingPageId } = this;
    runInAction(() => (this.sortingPageId = undefined));
    // Another page may have been loading at the start, and load still.
    void when(() => !editor.pages.isLoadingPage, { signal: editor.closing }).then(
      () => selectPage(editor, sortingPageId!),
      () => {},
    );
  }
}
