import type { ItemPerson } from "../../core/records/item";
import type { PostEntry } from "../records/posts";

/** Who has left the class is only known from their posts. */
export function findTaggedPerson(
  entries: readonly PostEntry[],
  personId: string | undefined,
): ItemPerson | null {
  for (const entry of personId ? entries : []) {
    const people = entry.type === "item" ? entry.item.people_tags.objects : [];
    const found = people.find(({ person_id }) => person_id === personId);
    if (found) return found;
  }
  return null;
}
