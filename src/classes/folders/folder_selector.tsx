/*
 * Lists folders in a dialog and closes it with the one picked, or with null to lift the narrowing.
 * The options decide which endpoint is asked: that of a blog, of a family member's child, or of
 * the class itself. The replies are all brought to one shape, a list of sections, and the folder
 * that the address names is marked among them. An instructor outside a blog or a child's view can
 * go on to the folder manager, after which the sections are loaded again.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useRef } from "react";
import { HELP_CENTER_URLS } from "../../console/constants/links";
import { ModalHeader } from "../../console/elements/modal_header";
import { Show } from "../../console/elements/show";
import { readFilter } from "../../console/navigation/journal_path";
import { Pictured } from "../../console/paged_dialog/paged_dialog";
import { router } from "../../console/router/console_router";
import { accountStore } from "../../core/account/account_store";
import { get } from "../../core/api/request";
import type { ClassFolder } from "../../core/records/class_info";
import { useLoaded } from "../../core/store/use_loaded";
import {
  foldersForActivities,
  formatFolder,
  noFolders,
  type FolderSection,
} from "../../core/utils/folder_utils";
import { Button } from "../../design/core/button";
import { ButtonBase } from "../../design/core/button_base";
import { DialogActions, DialogContent } from "../../design/core/dialog";
import { joinClasses } from "../../design/core/join_classes";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { t } from "../../strings";
import { openManageFolders } from "../dialogs";
import { refreshScreenAfter } from "../screen_refresh";
import { FolderGlyph } from "./folder_glyph";
import styles from "./folders.module.css";

/**
 * The name is optional because the section made for a blog has none; such a section is shown
 * without a heading.
 */
type Section = FolderSection<ClassFolder> & { name?: string };

interface FolderSelectorOptions {
  classId: string;
  /** The blog whose folders they are. */
  blogId?: string;
  /** Of a family member, who sees only the folders with posts of their child. */
  childId?: string;
  /** Whose posts are counted: without one, of whoever the journal is narrowed to. */
  studentId?: string;
  /** Narrows the activities of the class, not its journal: no posts are counted. */
  isForActivities?: boolean;
}

async function loadSections(options: FolderSelectorOptions): Promise<Section[]> {
  const { classId: class_id, blogId, childId, isForActivities } = options;
  // A blog goes before a child: when both ids are given, the childId is not used.
  if (blogId) {
    const params = { class_id, blog_id: blogId };
    const { tags } = await get<Section>("/api/class/blog/public/tags_filter", params);
    // Works on the folders in place; what formatFolder returns is not used.
    tags.objects.forEach(formatFolder);
    // This endpoint replies with one set of tags and not with a list, so it is wrapped to match
    // the other branches.
    return [{ tags }];
  }
  if (childId) {
    const params = { class_id, child_id: childId };
    return (await get<{ tag_lists: Section[] }>("/api/person/parent/child_class_folders", params)).tag_lists;
  }
  const { studentId, groupId } = readFilter(router.current?.params ?? {});
  // A given student replaces both parts of the address's filter. With studentId "s1" and an
  // address narrowed to a group, only person_id "s1" is sent, and the group is left out.
  const whose = options.studentId
    ? { person_id: options.studentId }
    : { person_id: studentId, student_group_id: groupId };
  // The mode has to agree with the last line of this function: only the reply to "tag_list" goes
  // through foldersForActivities.
  const mode = isForActivities ? "tag_list" : "filter_list";
  const params = { class_id, mode, ...whose, user_id: accountStore.personId };
  const { tag_lists } = await get<{ tag_lists: Section[] }>("/api/class/tags_v2", params);
  return isForActivities ? foldersForActivities(tag_lists) : tag_lists;
}

interface FolderSelectorProps extends FolderSelectorOptions {
  /** Closes with a folder, or with null for all of them. */
  dialog: OpenDialog<ClassFolder | null>;
}

export default observer(function FolderSelector({ dialog, ...options }: FolderSelectorProps) {
  const sections = useLoaded(() => loadSections(options));
  const { folderId, studentOrGroupId } = router.current?.params ?? {};
  const { classId, blogId, childId, studentId, isForActivities } = options;
  // Decides on the footer button, on the offer in the empty list and on the manager opening by
  // itself. An instructor who looks at a blog or at a child's folders gets none of these.
  const isOwner = accountStore.isInstructor() && !blogId && !childId;
  // Waits until the manager has closed before loading, since folders may be made, renamed or
  // removed for as long as it is open.
  const manage = async () => {
    await openManageFolders({ classId }).closed;
    await sections.load();
  };
  useEffect(() => refreshScreenAfter(dialog), [dialog]);
  // An undefined value means that nothing has loaded yet. It must not count as empty, or the
  // manager would open before it is known whether the class has folders.
  const isEmpty = sections.value !== undefined && noFolders(sections.value);
  // Only the first time: whoever has just closed that dialog has seen it.
  const wasOffered = useRef(false);
  // Without a dependency list this runs after every render, so the guard has to cover each case:
  // still loading, not an owner, or already offered.
  useEffect(() => {
    if (!isEmpty || !isOwner || wasOffered.current) return;
    // Set before the manager opens, as a render during its stay would otherwise open a second one.
    wasOffered.current = true;
    void manage();
  });
  // True when the caller counts the posts of another student than the address shows. With
  // studentId "s1" and an address at "s2", even the marked folder can be picked, because the pick
  // still changes what is on show. Without a studentId it is false, and pressing the marked folder
  // does nothing.
  const isElsewhere = studentId !== undefined && studentId !== studentOrGroupId;
  return (
    <>
      <ModalHeader title={t("folders:selectFolderTitle")} />
      <DialogContent className={styles.content}>
        <Show
          loaded={sections}
          isEmpty={noFolders}
          empty={<NoFolders onManage={isOwner ? manage : undefined} />}
        >
          {(loaded) => (
            <>
              {folderId && (
                <ButtonBase className={styles.row} onClick={() => dialog.close(null)}>
                  {t("folders:clearSelection")}
                </ButtonBase>
              )}
              {loaded.map(({ name, tags }, index) => (
                // eslint-disable-next-line react/no-array-index-key -- sections have no id
                <section key={index}>
                  {name && tags.objects.length > 0 && <h3 className={styles.heading}>{name}</h3>}
                  {tags.objects.map((folder) => {
                    // Marks the row for the eye and for screen readers, and blocks the press
                    // unless isElsewhere holds.
                    const isCurrent = folder.tag_id === folderId;
                    return (
                      <ButtonBase
                        key={folder.tag_id}
                        aria-current={isCurrent || undefined}
                        className={joinClasses(styles.row, isCurrent && styles.current)}
                        onClick={() => (!isCurrent || isElsewhere) && dialog.close(folder)}
                      >
                        <FolderGlyph folder={folder} />
                        <span className={styles.name} dir="auto">
                          {folder.tag_name}
                        </span>
                        {!isForActivities && (
                          <span className={styles.count}>
                            {t("common:itemWithCount", { count: folder.count })}
                          </span>
                        )}
                      </ButtonBase>
                    );
                  })}
                </section>
              ))}
            </>
          )}
        </Show>
      </DialogContent>
      {isOwner && !isEmpty && (
        <DialogActions>
          <Button variant="outlined" color="primary" onClick={() => void manage()}>
            Manage Folders
          </Button>
        </DialogActions>
      )}
    </>
  );
});

/**
 * Stands in for the list when there are no folders. Without onManage only a text remains; the
 * button and the help link are for those who can manage folders. The dialog's footer is left out
 * meanwhile, so the button does not appear twice.
 */
function NoFolders({ onManage }: { onManage?: () => Promise<void> }) {
  return (
    <Pictured picture={IMAGE_PATHS.EMPTY_STATES.no_folders}>
      <p>{t(onManage ? "folders:createFolders" : "folders:emptyDetail")}</p>
      {onManage && (
        <>
          <Button variant="contained" onClick={() => void onManage()}>
            Manage Folders
          </Button>
          <a href={HELP_CENTER_URLS.setupFolders} target="_blank" rel="noopener noreferrer">
            Show me how
          </a>
        </>
      )}
    </Pictured>
  );
}
