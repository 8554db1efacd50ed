import { DAY } from "../days";
import type { Service } from "../service";

export function dayOf(time: number): number {
  return Math.floor(time / DAY);
}

/** A family member looks at the journal of one child, or of all. Schools count it once a day. */
export function noteVisit({ db, now }: Service, parentId: string, childId?: string): void {
  db.run(
    `INSERT INTO family_visit (child_id, day, parent_id)
     SELECT child_id, @day, parent_id FROM connected_family
     WHERE parent_id = @parentId AND (@childId IS NULL OR child_id = @childId)
     ON CONFLICT DO NOTHING`,
    { parentId, childId, day: dayOf(now()) },
  );
}
