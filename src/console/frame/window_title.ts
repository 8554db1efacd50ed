import { autorun, observable } from "mobx";
import type { UiText } from "../../core/api/api_error";
import { localized } from "../../strings";
import { router } from "../router/console_router";

const state = observable({ partTitle: "" as UiText, count: 0 }, {}, { deep: false });

/** While a part of the screen has a name of its own, such as a step of the editor. */
export function nameWindow(title: UiText = ""): void {
  state.partTitle = title;
}

/** The browser's tab follows the count, until the function that this answers is called. */
export function countInWindowTitle(count: () => number): () => void {
  const show = (number: number) => (state.count = number);
  const stop = autorun(() => show(count()));
  return () => {
    stop();
    show(0);
  };
}

/** For those who hear the page. */
export function getScreenName(): string | undefined {
  const { windowTitle, spokenTitle, title } = router.frame;
  return localized(windowTitle || spokenTitle || (typeof title === "string" ? title : "")) || undefined;
}

/** The text for the browser's tab, with the number of unread things in front. */
export function getWindowTitle(): string {
  const title = localized(state.partTitle || router.frame.windowTitle || "Kivora");
  return state.count ? `(${state.count}) ${title}` : title;
}
