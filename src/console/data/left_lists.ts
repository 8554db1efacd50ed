import type { StateSnapshot } from "react-virtuoso";
import { clearWithUser } from "../../core/store/user_data";
import type { ListPage } from "./paged_list";

/** Where somebody stands in a list that scrolls with the page. */
export interface Place {
  scroll: StateSnapshot;
  /** Of the entries that were drawn, by id. */
  heights: Map<string, number>;
}

interface LeftList extends ListPage<unknown> {
  place: Place | undefined;
}

const MOST = 10;

/** To a folder, a student or a group. */
const NARROWED = /\/(folder|person)/;

/** The last lists that somebody has left, by the path of their page. */
class LeftLists {
  lists = new Map<string, LeftList>();

  constructor() {
    // Another map: a list of the person before may still be on its way out.
    const beginAnew = () => (this.lists = new Map());
    clearWithUser({ clearUserData: beginAnew, clearRoleData: beginAnew });
  }

  /** A post has come or moved that belongs somewhere within them, or an activity is done. */
  forget(which: "all" | "narrowed" = "all"): void {
    for (const path of this.lists.keys()) {
      if (which === "all" || NARROWED.test(path)) this.lists.delete(path);
    }
  }
}

export const leftLists = new LeftLists();

export function keepLeft(lists: Map<string, LeftList>, path: string, list: LeftList): void {
  lists.set(path, list);
  const [oldest] = lists.keys();
  if (lists.size > MOST) lists.delete(oldest!);
}
