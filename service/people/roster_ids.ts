/*
 * Replaces and reads the IDs by which outside rosters know an owner. A change swaps the whole list
 * for one provider within one transaction, while reading never writes and accepts several
 * providers at once.
 */
import type { Database } from "../database/database";
import { refused } from "../http/errors";

const ROSTERS = ["clever", "classlink"];

/** `typed` is the new list, joined with commas; an empty one removes all. */
export function changeOutsideIds(db: Database, ownerId: string, provider: string, typed = ""): void {
  // Only writing is held to this list; outsideIds reads whatever provider it is given.
  if (!ROSTERS.includes(provider)) throw refused("Kivora doesn't know this roster.");
  // Blank pieces flatten away and repeats collapse, so "a, b,,a" gives a and b. A repeat left in
  // would meet its own new row in the check below and be refused.
  const ids = new Set(typed.split(",").flatMap((id) => id.trim() || []));
  db.transaction(() => {
    // The owner's old rows must go first: an ID that is kept would otherwise be found below and
    // refused as somebody else's.
    db.remove("outside_id", { owner_id: ownerId, provider });
    for (const outside_id of ids) {
      if (
        db.has("SELECT 1 FROM outside_id WHERE provider = @provider AND outside_id = @outside_id", {
          provider,
          outside_id,
        })
      ) {
        throw refused("This ID is already in use.", `"${outside_id}" belongs to somebody else.`);
      }
      db.put("outside_id", { provider, outside_id, owner_id: ownerId });
    }
  });
}

export function outsideIds(db: Database, ownerId: string, ...providers: string[]): string[] {
  return providers.flatMap((provider) =>
    db.column(
      "SELECT outside_id FROM outside_id WHERE owner_id = @ownerId AND provider = @provider ORDER BY outside_id",
      { ownerId, provider },
    ),
  );
}

/** What a school or class is called in a roster, and whose roster that is. */
export function presentRosterIds(db: Database, ownerId: string) {
  const clever_ids = outsideIds(db, ownerId, "clever");
  const classlink_ids = outsideIds(db, ownerId, "classlink");
  // Clever wins when the owner has IDs of both rosters; with neither, the type stays undefined.
  const integration_type = clever_ids.length ? "clever" : classlink_ids.length ? "classlink" : undefined;
  return { clever_ids, classlink_ids, integration_type };
}
