/*
 * Lets the reader narrow the posts of one student, or of everybody, to a folder. The folders are
 * requested for that student, and a choice ends in a new route, from which the current folder is
 * marked the next time.
 */
import { observer } from "mobx-react-lite";
import { Show } from "../../console/elements/show";
import { get } from "../../core/api/request";
import type { BlogFoldersReply } from "../../core/records/blog";
import { useLoaded } from "../../core/store/use_loaded";
import { ButtonBase } from "../../design/core/button_base";
import { Popover } from "../../design/core/popover";
import { FolderSolid } from "../../design/icons/folder_solid";
import { useText } from "../../strings";
import { useBlog } from "../blog";
import { pathOf } from "./blog_filter";
import styles from "./folder_picker.module.css";

interface FolderPickerProps {
  /** Whose folders; without one those of all posts. */
  studentId?: string;
  /**
   * Its position is measured while the picker is drawn, so it must already be in the document.
   */
  anchor: Element;
  onClose: () => void;
}

export const FolderPicker = observer(function FolderPicker({
  studentId,
  anchor,
  onClose,
}: FolderPickerProps) {
  const t = useText();
  const { route, router, subdomain } = useBlog();
  const folders = useLoaded<BlogFoldersReply>(() =>
    get("/api/class/blog/public/tags_filter", { blog_subdomain: subdomain, person_id: studentId }),
  );
  // Makes a click handler for one folder. Called without an id it makes the one that clears the
  // folder but keeps the student.
  const choose = (folderId?: string) => () => {
    onClose();
    router.goTo(pathOf(studentId, folderId));
  };
  // It opens to where there is more room.
  const vertical = anchor.getBoundingClientRect().top < window.innerHeight / 2 ? "top" : "bottom";
  // In a window 800 pixels high, an anchor at 300 gives "top": the upper edges meet and the picker
  // extends downwards. At 500 the lower edges meet and it extends upwards. Sideways, its right
  // edge meets the left edge of the anchor.
  return (
    <Popover
      open
      onClose={onClose}
      anchorEl={anchor}
      anchorOrigin={{ vertical, horizontal: "left" }}
      transformOrigin={{ vertical, horizontal: "right" }}
      aria-label="Select Folder"
      className={styles.picker}
    >
      <h3 className={styles.title}>Select Folder</h3>
      {route.params.folder_id && (
        <ButtonBase className={styles.clear} onClick={choose()}>
          Clear Selection
        </ButtonBase>
      )}
      <Show
        loaded={folders}
        isEmpty={({ tags }) => !tags.objects.length}
        empty={<p className={styles.none}>No Folders</p>}
      >
        {({ tags }) =>
          tags.objects.map(({ id, name, color, count }) => (
            <ButtonBase
              key={id}
              aria-current={route.params.folder_id === id || undefined}
              className={styles.folder}
              onClick={choose(id)}
            >
              <FolderSolid size={22} color={color} />
              <span className={styles.name}>{name}</span>
              <span className={styles.count}>{t("common:itemWithCount", { count })}</span>
            </ButtonBase>
          ))
        }
      </Show>
    </Popover>
  );
});
