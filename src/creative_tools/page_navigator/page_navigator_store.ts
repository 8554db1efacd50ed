import { observable, runInAction, when } from "mobx";
import type { CanvasStore } from "../drawing/canvas_store";
import { selectPage } from "../pages/page_operations";

/** The drawer with the pages of the post. */
export class PageNavigatorStore {
  @observable accessor isOpen: boolean;
  /** The keyboard is at the pages: copying and deleting mean the page, not what is on it. */
  @observable accessor hasFocus = false;
  @observable accessor isMenuOpen = false;
  /** The page that is being moved. */
  @observable accessor sortingPageId: string | undefined;

  constructor(
    private readonly canvas: CanvasStore,
    isOpen: boolean,
  ) {
    this.isOpen = isOpen;
  }

  readonly toggle = (): void => runInAction(() => void (this.isOpen = !this.isOpen));

  readonly setFocus = (hasFocus: boolean): void => runInAction(() => void (this.hasFocus = hasFocus));

  readonly setMenuOpen = (isOpen: boolean): void => {
    this.isMenuOpen = isOpen;
    this.canvas.setDisabled(isOpen);
  };

  /** It is shown meanwhile, and afterwards. */
  startSorting(pageId: string): void {
    selectPage(this.canvas.pages, pageId);
    this.sortingPageId = pageId;
  }

  endSorting(): void {
    const { sortingPageId } = this;
    const { pages } = this.canvas;
    this.sortingPageId = undefined;
    // Another page may have been loading at the start, and load still.
    void when(() => !pages.isLoadingPage).then(() => selectPage(pages, sortingPageId!));
  }
}
