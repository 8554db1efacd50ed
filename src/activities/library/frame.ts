const PAGES = "/pages/activity_library/";
const FIRST = `${PAGES}community`;

declare global {
  interface Window {
    /** The library's pages call it from their frame. */
    processPromptLibraryMessage?: (message: LibraryMessage) => void;
    isMobileWebviewApp?: boolean;
  }
}

/** What a page of the library asks the console to do. */
export interface LibraryMessage {
  action: string;
  messageId: string;
  parameters?: PageParameters;
  /** Where the pressed control ends, in the frame: for menus. */
  x?: number;
  y?: number;
  height?: number;
}

/** Those that some message carries. Pages leave out what they don't know. */
type Text =
  | "promptId" | "userPromptId" | "containerId" | "containerUserPromptId" | "libraryPromptId" | "promptName"
  | "promptTitle" | "promptCollectionId" | "universalLink" | "collectionName" | "publicProfileId" | "tabId"
  | "publicProfilePath" | "itemId" | "collectionUrl" | "currentUrl" | "shareType"; // prettier-ignore
type Flag =
  | "showSpinner" | "returnPromptObj" | "isOwner" | "shareToOtherTeachers" | "isPreviewOnly"
  | "canRemoveFromOrgLibrary" | "showEditorialSettingsOption"; // prettier-ignore
export type PageParameters = { [Name in Text]?: string } & { [Name in Flag]?: boolean };

/** What the pages of the library offer to the console, on their window. Older pages lack some of it. */
export interface NativeBridge {
  respond(messageId: string, value: unknown): void;
  promptWasAddedToCollection(userPromptId: string, collectionId: string): void;
  promptWasRemovedFromCollection(userPromptId: string, collectionId: string): void;
  collectionWasDeleted(): void;
  newCollectionWasAdded(): void;
  promptWasDeleted(userPromptId: string): void;
  didTryToBookmark(promptId: string): void;
  bookmarkDidSucceed(promptId: string, copyId: string): void;
  requestPresentActivity?(libraryPromptId: string): {
    userPromptId?: string;
    containerUserPromptId?: string;
    templateItemId?: string;
    previewOnly?: boolean;
  };
}

type LibraryWindow = Window & { nativeBridge?: NativeBridge };

/** The frame in which the library shows its pages. They stand on the console's own origin. */
class LibraryFrame {
  #element: HTMLIFrameElement | null = null;

  /** As a `ref`. */
  attach = (element: HTMLIFrameElement | null): void => {
    this.#element = element;
  };

  /** Something covers it for a while. Afterwards somebody with a keyboard goes on where they were in the page. */
  cover = (): (() => void) => {
    const last = this.window?.document.activeElement as HTMLElement | null | undefined;
    return () => {
      if (document.activeElement === document.body) last?.focus();
    };
  };

  get hasFocus(): boolean {
    return this.#element !== null && document.activeElement === this.#element;
  }

  /** There is none while the browser says in the frame that a page didn't come. */
  get window(): LibraryWindow | undefined {
    return (this.#element?.contentDocument?.defaultView as LibraryWindow | null) ?? undefined;
  }

  get bridge(): NativeBridge | undefined {
    return this.window?.nativeBridge;
  }

  /** Its page knows nobody who is signed in. */
  get isForVisitors(): boolean {
    return this.window?.document.documentElement.dataset.visitor !== undefined;
  }

  /** Of the page on show, with its search part. */
  get path(): string | undefined {
    const { pathname, search } = this.window?.location ?? {};
    return pathname?.startsWith(PAGES) ? `${pathname}${search}` : undefined;
  }

  /** From the upper edge of the window, in pixels: menus open at a place in the page. */
  get top(): number {
    return this.#element?.getBoundingClientRect().top ?? 0;
  }

  reload(): void {
    this.window?.location.reload();
  }
}

export const libraryFrame = new LibraryFrame();
/** A page below the details of an activity, which the console answers as it does the library. */
export const relatedFrame = new LibraryFrame();

/** Parts of the path come from links that anybody may have sent: none leads out of the library. */
export function safePagePath(path: string): string {
  const url = new URL(`/${path.replace(/^\/+/, "")}`, window.location.origin);
  return isLibraryPage(url) ? `${url.pathname}${url.search}` : FIRST;
}

export function isLibraryPage({ origin, pathname }: URL): boolean {
  return origin === window.location.origin && pathname.startsWith(PAGES);
}
