import { TEACHERS_FOLDERS } from "../records/item";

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

/** Those that an activity can be filed in: the teachers' own folders are for posts alone. */
export function foldersForActivities<Section extends FolderSection<{ tag_id: string }>>(
  sections: readonly Section[],
): Section[] {
  const isForPosts = ({ tag_id }: { tag_id: string }) =>
    TEACHERS_FOLDERS.some((own) => own.tag_id === tag_id);
  return sections.map((section) => ({
    ...section,
    tags: { objects: section.tags.objects.filter((folder) => !isForPosts(folder)) },
  }));
}

export function noFolders(sections: FolderSection<unknown>[]): boolean {
  return sections.every((section) => section.tags.objects.length === 0);
}
