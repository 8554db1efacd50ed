/*
 * Shows a folder's own picture at 24 by 24 pixels, or a folder icon in its colour without one.
 */
import type { ClassFolder } from "../../core/records/class_info";
import { FolderSolid } from "../../design/icons/folder_solid";

export function FolderGlyph({ folder }: { folder: Partial<ClassFolder> }) {
  const { tag_color, tag_icon_url } = folder;
  return tag_icon_url ? (
    <img src={tag_icon_url} alt="" width={24} height={24} />
  ) : (
    <FolderSolid color={tag_color} />
  );
}
