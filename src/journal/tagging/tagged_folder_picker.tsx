import { TaggedFoldersList, type TaggedFoldersListProps } from "./tagged_folders_list";
import styles from "./tagging.module.css";

/** For screens that choose folders of several classes. */
export function TaggedFolderPickerV2({
  className,
  ...list
}: Omit<TaggedFoldersListProps, "item"> & {
  /** The name of the class. */
  className: string;
}) {
  return (
    <>
      <h2 className={styles.title}>Select folders for {className}</h2>
      <TaggedFoldersList {...list} />
    </>
  );
}
