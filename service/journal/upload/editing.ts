import type { ItemRow } from "../../access/posts";
import type { Database } from "../../database/database";
import { overtaken, ServiceError } from "../../http/errors";
import type { Parameters } from "../../http/parameters";

/** What a page says of the change of a post that it sends. Older ones say nothing. */
export interface Editing {
  /** The same until somebody opens the post again: nobody is in their own way. */
  id?: string;
  /** What the post was when it was opened. */
  version?: number;
  /** Leaves what others have saved meanwhile, and makes a post of its own of the change. */
  keepsBoth: boolean;
}

export function readEditing(parameters: Parameters): Editing {
  return {
    id: parameters.optionalText("edit_id"),
    version: parameters.number("version"),
    keepsBoth: parameters.flag("keep_both"),
  };
}

/** Nobody's work may vanish under a change that began before it was there. */
export function refuseLateEdit(item: ItemRow, { id, version, keepsBoth }: Editing): void {
  const isLate = version !== undefined && version < item.content_version;
  const isOwn = id !== undefined && id === item.edit_id;
  if (!isLate || isOwn || keepsBoth) return;
  throw canKeepBoth("This Post Has Changed Since You Opened It");
}

export function canKeepBoth(title: string): ServiceError {
  return overtaken(title, "You can keep both: your changes are then saved as a post of their own.", {
    is_warning: true,
    error_alert_button: { title: "Keep Both", action: "continue" },
  });
}

export function noteEditing(db: Database, itemId: string, editId?: string): void {
  db.run("UPDATE item SET content_version = version, edit_id = @editId WHERE item_id = @itemId", {
    itemId,
    editId,
  });
}
