import { observableRef } from "mobx";
import type { Activity, ActivityCollection } from "../../core/records/activity";

const STAYS_MS = 20_000;

type Deed =
  | { kind: "saved"; activity: Activity }
  | { kind: "addedToCollection"; collection: ActivityCollection };

/**
 * Says at the lower edge of the library what was just done, and what one may want to do next. Whatever is removed may be what
 * that is about: each removal hides it.
 */
class LibraryNews {
  @observableRef accessor deed: Deed | undefined;
  #timer: ReturnType<typeof setTimeout> | undefined;

  show(deed: Deed): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(this.hide, STAYS_MS);
    this.deed = deed;
  }

  hide = (): void => {
    clearTimeout(this.#timer);
    this.deed = undefined;
  };
}

export const libraryNews = new LibraryNews();
