import { IS_ARCHIVED, IS_SHOWN, IS_WITHIN_REACH, takesPart } from "../access/conversations";
import { dateTime } from "../graphql/dates";
import { pageOf, type Page } from "../graphql/pages";
import type { Place } from "./places";
import { mayStartWith } from "./start_rights";
import type { ConversationType, Viewer } from "./viewer";

/** What people are told of themselves alone. */

/** What the viewer could start with somebody at all. */
export function startableTypes(viewer: Viewer): ConversationType[] {
  return viewer.typesFor(
    viewer.places.flatMap((place) =>
      (["TEACHER", "ADMIN", "FAMILY", "STUDENT"] as const).map((role) => ({ ...place, role })),
    ),
  );
}

/** Whether the families of a class that the viewer teaches may write first, or the viewer to them. */
export function mayStartInTaughtClass(viewer: Viewer, from: "FAMILY" | "TEACHER"): boolean {
  const to = from === "FAMILY" ? "TEACHER" : "FAMILY";
  const standsAs = (place: Place, role: Place["role"]) => ({ ...place, role });
  return viewer.places.some(
    (place) =>
      place.role === "TEACHER" &&
      place.class_id !== null &&
      mayStartWith(standsAs(place, from), standsAs(place, to), viewer.settingsOf(place.org_id)),
  );
}

/** Beginning with the few that are archived at all. */
export function hasArchivedConversations({ db, personId, deviceClassId }: Viewer): boolean {
  const isTheirs = `${takesPart(db, personId!)} AND ${IS_SHOWN} AND ${IS_WITHIN_REACH} LIMIT 1`;
  return (
    db.has(`SELECT 1 FROM conversation WHERE replies_enabled = 0 AND ${isTheirs}`, {
      personId,
      deviceClassId,
    }) ||
    db.has(
      `SELECT 1 FROM conversation WHERE conversation_id IN (
         SELECT conversation_id FROM class JOIN conversation_class USING (class_id) WHERE archive_date IS NOT NULL)
       AND ${IS_ARCHIVED} AND ${isTheirs}`,
      { personId, deviceClassId },
    )
  );
}

/** The page asks for it whenever somebody opens their messages, and dates its welcome by it: also the first time. */
export function firstAccess({ db, service, personId }: Viewer): string {
  const find = () =>
    db.get<{ first_date: number }>("SELECT first_date FROM messaging_access WHERE person_id = @personId", {
      personId,
    });
  if (!find()) db.put("messaging_access", { person_id: personId, first_date: service.now() });
  return dateTime(find()!.first_date);
}

export function blockedPeople({ db, personId }: Viewer, page: Page | undefined) {
  const { rows, pageInfo } = pageOf(
    page,
    (cursor, limit) =>
      db.all<{ blocked_person_id: string }>(
        `SELECT blocked_person_id FROM blocked_person
         WHERE person_id = @personId AND blocked_person_id > @cursor ORDER BY blocked_person_id LIMIT @limit`,
        { personId, cursor: cursor ?? "", limit },
      ),
    (blocked) => blocked.blocked_person_id,
  );
  return {
    pageInfo,
    edges: rows.map(({ blocked_person_id }) => ({
      __typename: "BlockUserEdge",
      personId,
      blockedPersonId: blocked_person_id,
      isBlocking: true,
    })),
  };
}
