import type { ChildSummary, ClassSummary } from "./account";

/** A child whose journals a family may read. `sort_date`, in seconds, is that of the newest post. */
export interface ChildRecord extends ChildSummary {
  archived_attends_ids: string[];
  sort_date?: number;
}

/** A class of such a child. */
export interface ChildClass extends ClassSummary {
  archived: boolean;
  sort_date?: number;
}
