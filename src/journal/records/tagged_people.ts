import type { ItemRecord } from "../../core/records/item";

export interface TaggedPerson {
  /** Nobody in particular: a post of the whole class stands under the class's name. */
  person_id?: string;
  name?: string;
  display_name?: string;
  image_url?: string;
  profile_photo_url?: string;
}

type Tags = Pick<ItemRecord, "people_tags" | "people_tags_summary" | "is_tagged_with_everyone">;

export function getTaggedPeople({
  people_tags,
  people_tags_summary,
  is_tagged_with_everyone,
}: Partial<Tags>): TaggedPerson[] {
  return [
    ...(people_tags_summary?.objects ?? []),
    ...(is_tagged_with_everyone ? [] : (people_tags?.objects ?? [])),
  ];
}
