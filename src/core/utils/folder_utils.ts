import { TEACHER_PRIVATE_TAG_ID } from "../records/item";

/** A folder as the service sends it: some endpoints name its fields one way, some the other. */
interface FolderRecord {
  id?: string | number;
  name?: string;
  color?: string;
  tag_id?: string | number;
  tag_name?: string;
  tag_color?: string;
  tag_type?: string;
  count?: number;
}

export interface FolderSection<Folder = FolderRecord> {
  tags: { objects: Folder[] };
}

/** Completes the record in place, so that every screen that holds it sees the same folder. */
export function formatFolder(folder: FolderRecord | null | undefined): void {
  if (!folder) return;
  folder.tag_name ||= folder.name;
  folder.tag_id ||= folder.id;
  folder.tag_color ||= folder.color;
  folder.tag_type ||= "default";
  folder.count ||= 0;
}

/** Those that an activity can be filed in: the teachers' own folder is for posts alone. */
export function foldersForActivities<Section extends FolderSection<{ tag_id: string }>>(
  sections: readonly Section[],
): Section[] {
  return sections.map((section) => ({
    ...section,
    tags: { objects: section.tags.objects.filter(({ tag_id }) => tag_id !== TEACHER_PRIVATE_TAG_ID) },
  }));
}

export function noFolders(sections: FolderSection<unknown>[]): boolean {
  return sections.every((section) => section.tags.objects.length === 0);
}
