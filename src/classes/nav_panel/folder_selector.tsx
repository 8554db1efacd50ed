/*
 * Shows the folders of a class in a dialog and hands the picked one back to whoever opened it.
 * Opening mounts the component with the dialog's handle; an effect then loads the sections, and
 * their arrival replaces the spinner with rows. A folder's row closes the dialog with that folder,
 * the clearing row closes it with null, and the exit button or a failed load dismisses it without
 * a value. The folder in the current route decides which row is marked and whether clearing is
 * offered.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { accountService } from "../../console/account/account_service";
import { HELP_CENTER_URLS } from "../../console/constants/links";
import { getReply } from "../../console/data/ask_service";
import { ExitButton } from "../../console/elements/exit_button";
import { ModalHeader } from "../../console/elements/modal_header";
import { readFilter } from "../../console/navigation/journal_path";
import { router } from "../../console/router/console_router";
import { utilService } from "../../console/utils/util_service";
import type { ErrorDict } from "../../core/records/errors";
import type { ClassFolder } from "../../core/records/school";
import { noFolders, type FolderSection } from "../../core/utils/folder_utils";
import { ButtonBase } from "../../design/core/button_base";
import { CircularProgress } from "../../design/core/circular_progress";
import { DialogContent } from "../../design/core/dialog";
import { joinClasses } from "../../design/core/palette";
import { openDialog, type OpenDialog } from "../../design/dialogs/open_dialog";
import { FolderSolid } from "../../design/icons/folder_solid";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { t } from "../../strings";
import styles from "./folder_selector.module.css";

/**
 * The name is optional because a section can stand without a heading; its folders are listed all
 * the same.
 */
type Section = FolderSection<ClassFolder> & { name?: string };

export interface FolderSelectorOptions {
  classId: string;
  /** Of a family member, who sees only the folders with posts of their child. */
  childId?: string;
}

/** Closes with a folder, or with null for all of them. */
export function openFolderSelector(options: FolderSelectorOptions): OpenDialog<ClassFolder | null> {
  return openDialog<ClassFolder | null>((dialog) => <FolderSelector {...options} dialog={dialog} />, {
    name: "folderSelector",
    maxWidth: "xs",
    fullWidth: true,
  });
}

/**
 * The presence of childId alone picks the endpoint. With a child, the parent's endpoint is asked
 * and the route is not read. Without one, the student and the group that the route filters by go
 * along with the request. The caller reads tag_lists from either reply, so both must have that
 * shape.
 */
function loadSections({ classId, childId }: FolderSelectorOptions): Promise<{ tag_lists: Section[] }> {
  const params = { class_id: classId };
  if (childId) return getReply("/api/person/parent/child_class_folders", { ...params, child_id: childId });
  // Before there is a current route, readFilter gets an empty object instead of undefined.
  const { studentId, groupId } = readFilter(router.current?.params ?? {});
  return getReply("/api/class/tags_v2", {
    ...{ ...params, mode: "filter_list", person_id: studentId, student_group_id: groupId },
  });
}

type Props = FolderSelectorOptions & { dialog: OpenDialog<ClassFolder | null> };

const FolderSelector = observer(function FolderSelector({ dialog, classId, childId }: Props) {
  // Undefined means still loading, while an empty array means loaded with nothing in it. The
  // spinner and the hint for no folders depend on that difference, so do not start with an empty
  // array.
  const [sections, setSections] = useState<readonly Section[]>();
  // Loads on mounting and again when the class or the child changes, since both go into the
  // request.
  useEffect(() => {
    loadSections({ classId, childId }).then(
      ({ tag_lists }) => setSections(tag_lists),
      (error: ErrorDict) => {
        // After a failure sections would stay undefined and the spinner would turn on and on, so
        // the dialog goes away before the error is handled.
        dialog.dismiss();
        void utilService.handleRequestError(error);
      },
    );
  }, [dialog, classId, childId]);
  // Undefined without a route or without a chosen folder. Then no row is marked, and the row that
  // clears the choice is left out because there is nothing to clear.
  const { folderId } = router.current?.params ?? {};
  return (
    <>
      <ModalHeader title={t("folders:selectFolderTitle")}>
        <ExitButton onClick={() => dialog.dismiss()} />
      </ModalHeader>
      <DialogContent className={styles.content}>
        {!sections && <CircularProgress className={styles.waiting} />}
        {sections && noFolders([...sections]) && <NoFolders />}
        {sections && folderId && (
          <ButtonBase className={styles.row} onClick={() => dialog.close(null)}>
            {t("folders:clearSelection")}
          </ButtonBase>
        )}
        {sections?.map(({ name, tags }, index) => (
          // eslint-disable-next-line react/no-array-index-key -- sections have no id
          <section key={index}>
            {name && tags.objects.length > 0 && <h3 className={styles.heading}>{name}</h3>}
            {tags.objects.map((folder) => {
              // With folderId "a", row "a" is marked and ignores a press, while row "b" closes the
              // dialog with its folder. For the other rows false || undefined gives undefined, so
              // React leaves aria-current out altogether.
              const isCurrent = folder.tag_id === folderId;
              return (
                <ButtonBase
                  key={folder.tag_id}
                  aria-current={isCurrent || undefined}
                  className={joinClasses(styles.row, isCurrent && styles.current)}
                  onClick={() => !isCurrent && dialog.close(folder)}
                >
                  <FolderGlyph folder={folder} />
                  <span className={styles.name}>{folder.tag_name}</span>
                  <span className={styles.count}>{t("common:itemWithCount", { count: folder.count })}</span>
                </ButtonBase>
              );
            })}
          </section>
        ))}
      </DialogContent>
    </>
  );
});

/**
 * Takes a partial folder because it reads nothing but the colour and the icon address.
 */
export function FolderGlyph({ folder }: { folder: Partial<ClassFolder> }) {
  const { tag_color, tag_icon_url } = folder;
  // A folder's own icon wins over its colour. A missing or empty address falls back to the solid
  // folder in the folder's colour.
  return tag_icon_url ? (
    <img src={tag_icon_url} alt="" width={24} height={24} />
  ) : (
    <FolderSolid color={tag_color} />
  );
}

function NoFolders() {
  // The role decides both the text and whether the help link appears: an instructor can create
  // folders, others just read why the list is empty.
  const isInstructor = accountService.isInstructor();
  return (
    <div className={styles.empty}>
      <img src={IMAGE_PATHS.EMPTY_STATES.no_folders} alt="" />
      <p>{t(isInstructor ? "folders:createFolders" : "folders:emptyDetail")}</p>
      {isInstructor && (
        <a href={HELP_CENTER_URLS.setupFolders} target="_blank" rel="noopener noreferrer">
          Show me how
        </a>
      )}
    </div>
  );
}
