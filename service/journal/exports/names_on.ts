import { TEACHERS_FOLDERS, type ItemRecord } from "../../../src/core/records/item";

/** Whose a post is. One of the whole class stands under the class's name, as in the journal. */
export function namesOn({ is_tagged_with_everyone, people_tags, people_tags_summary }: ItemRecord): string {
  const people = is_tagged_with_everyone ? people_tags_summary.objects : people_tags.objects;
  return people.map(({ name }) => name).join(", ");
}

/** What isn't for families, as a teacher may hand them all of it. */
export function teachersFoldersOn({ tag_ids }: ItemRecord): string[] {
  return TEACHERS_FOLDERS.filter(({ tag_id }) => tag_ids.includes(tag_id)).map(({ tag_name }) => tag_name);
}
