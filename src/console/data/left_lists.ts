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

/** The last lists that somebody has left, by the path of their page. */
class LeftLists {
  lists = new Map<string, LeftList>();

  constructor() {
    // Another map: a list of the person before may still be on its way out.
    const beginAnew = () => (this.lists = new Map());
    clearWithUser({ clearUserData: beginAnew, clearRoleData: beginAnew });
  }

  /** A post has come or moved that belongs somewhere within them, or an activity is done. */
  forget(): void {
    this.lists.clear();
  }

  /** A post has come into or out of these folders, or is now these students' work, or no longer. */
  forgetThoseOf(ids: readonly string[]): void {
    // Nothing here tells who is in a group.
    const hasStudent = ids.some((id) => id.startsWith("person."));
    const isConcerned = (part: string) =>
      ids.includes(part) || (hasStudent && part.startsWith("person_group."));
    for (const path of this.lists.keys()) {
      if (path.split("/").some(isConcerned)) this.lists.delete(path);
    }
  }
}

export const leftLists = new LeftLists();

export function keepLeft(lists: Map<string, LeftList>, path: string, list: LeftList): void {
  lists.set(path, list);
  const [oldest] = lists.keys();
  if (lists.size > MOST) lists.delete(oldest!);
}
