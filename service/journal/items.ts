import type { ItemPermissions } from "../../src/core/records/item";
import { permissionsFor, viewerOfItem, viewersOf, type ItemRow, type Viewer } from "../access/posts";
import type { Database } from "../database/database";
import type { Tables } from "../database/tables";
import type { ApiRequest } from "../http/api";
import { gone, invalidSession, overtaken } from "../http/errors";
import { allow, type Session } from "../rights";

export type PageRow = Tables["item_page"];

export type CommentRow = Tables["item_comment"];

/** As it is kept in `ItemRow.attachment`. */
export interface StoredAttachment {
  /** The stored file; a link has an address instead. */
  file?: string;
  url?: string;
  source_url?: string;
  description?: string;
  num_pages?: number;
  /** Of a PDF: the stored pictures that were made of its pages. */
  pictures?: string[];
}

export function itemRow(db: Database, itemId: string): ItemRow | undefined {
  return db.get<ItemRow>("SELECT * FROM item WHERE item_id = @itemId", { itemId });
}

export function itemRows(db: Database, ids: (string | null)[]): ItemRow[] {
  return db.all<ItemRow>("SELECT * FROM item WHERE item_id IN (SELECT value FROM json_each(@ids))", {
    ids: JSON.stringify(ids),
  });
}

export function taggedPeople(db: Database, itemId: string): string[] {
  return db.column("SELECT person_id FROM item_person WHERE item_id = @itemId", { itemId });
}

export interface SeenItem {
  item: ItemRow;
  viewer: Viewer;
  permissions: ItemPermissions;
}

type ItemRequest<Who extends Session | null> = Pick<ApiRequest<Who>, "db" | "parameters" | "session">;

/**
 * The post that the request names, if the person may see it. Where others have changed something since the page was
 * drawn, the refusal has words: missing access would take people away from the page, and from what they have typed.
 */
export function visibleItem(request: ItemRequest<Session | null>, itemId?: string): SeenItem {
  const { db, parameters, session } = request;
  const item = itemRow(db, itemId ?? parameters.text("item_id"));
  if (!item) throw gone("This post no longer exists.");
  const viewer = viewerOfItem(db, session, item, parameters.optionalText("share_token"));
  if (!viewer && !session) throw invalidSession();
  if (!viewer && viewersOf(db, session, item.class_id).some(({ relation }) => relation !== "colleague")) {
    throw gone("This post isn't shown at the moment.", "", { is_hidden: true });
  }
  allow(viewer !== undefined);
  return { item, viewer, permissions: permissionsFor(viewer, item, taggedPeople(db, item.item_id)) };
}

/** The post that the request names, if the person may do that with it. */
export function permittedItem(request: ItemRequest<Session>, permission: keyof ItemPermissions): SeenItem {
  const seen = visibleItem(request);
  if (!seen.permissions[permission]) {
    // The page offers only what is permitted, so the post or the settings of its class have changed since.
    throw overtaken(
      "This isn't possible any more",
      "The post or its class has changed. Please refresh the page.",
    );
  }
  return seen;
}

/**
 * The post that the request names, for those who manage its class. Whether the change still fits is for the caller: what
 * others have done to the post meanwhile takes no right away.
 */
export function managedItem(request: ItemRequest<Session>): SeenItem {
  const seen = visibleItem(request);
  allow(seen.viewer.relation === "manager");
  return seen;
}

export function changeItem(db: Database, itemId: string, changes: Partial<ItemRow>): void {
  db.change("item", { ...changes, item_id: itemId });
}
