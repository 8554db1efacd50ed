/*
 * Shows folders by section with a checkbox each, and writes each change straight into the set of
 * ids that the caller owns. A click goes through toggle, which changes the set at once for
 * ordinary folders. For the teachers' private folder of a stored post, decideAboutPrivate comes
 * between: it may refuse, ask first or let the change through. As the checkboxes read the set, a
 * refused or declined change leaves them as they were.
 */
import { runInAction, type ObservableSet } from "mobx";
import { observer } from "mobx-react-lite";
import { accountStore } from "../../core/account/account_store";
import { APPROVAL_STATUS } from "../../core/records/enums";
import { TEACHER_PRIVATE_TAG_ID, type ItemRecord } from "../../core/records/item";
import { noFolders } from "../../core/utils/folder_utils";
import { Checkbox } from "../../design/core/checkbox";
import { ask, tell } from "../../design/dialogs/ask";
import { FolderSolid } from "../../design/icons/folder_solid";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { t } from "../../strings";
import { isPublished } from "../records/is_published";
import { folderElementId, type ClassFolderSection, type ListedFolder } from "./folder_choice";
import styles from "./tagging.module.css";

/** What decides whether a post may come into the teachers' own folder, or out of it. */
type FiledPost = Pick<ItemRecord, "approval_status" | "class_id" | "published_to_blog" | "is_class_blog_off">;

interface TaggedFoldersListProps {
  folderSections: readonly ClassFolderSection[];
  /** Folder ids; the list changes it in place. */
  checkedFolderIds: ObservableSet<string>;
  /** The stored post whose folders are chosen. */
  item?: FiledPost;
  /** Where folders of several classes are chosen one after another. */
  className?: string;
}

/** Chooses folders of a class. */
export const TaggedFoldersList = observer(function TaggedFoldersList({
  folderSections,
  checkedFolderIds,
  item,
  className,
}: TaggedFoldersListProps) {
  // Without any folder the sections are not drawn at all, and teachers read another text than
  // everybody else.
  if (noFolders([...folderSections])) {
    const isInstructor = accountStore.isInstructor();
    return (
      <div className={styles.empty}>
        <img src={IMAGE_PATHS.EMPTY_STATES.no_folders} alt="" />
        <p>{t(isInstructor ? "folders:createFolders" : "folders:emptyDetail")}</p>
      </div>
    );
  }
  const toggle = (folder: ListedFolder) => {
    // Read before any question is asked, so that the question and the later change agree on the
    // direction, even if the set changes while the dialog is open.
    const isChecked = checkedFolderIds.has(folder.tag_id);
    // For the private folder this may run after an await, when no MobX action is open any more, so
    // it opens its own.
    const flip = () =>
      runInAction(() => {
        if (isChecked) checkedFolderIds.delete(folder.tag_id);
        else checkedFolderIds.add(folder.tag_id);
      });
    // Without an item there is no stored post whose readers matter, so even the private folder is
    // ticked without a question.
    if (item && folder.tag_id === TEACHER_PRIVATE_TAG_ID) void decideAboutPrivate(item, isChecked, flip);
    else flip();
  };
  // Sections without folders are left out together with their headings. The folders are sorted by
  // name in a copy, as toSorted leaves the caller's array in its order.
  const sections = folderSections.map(({ name, tags }, index) =>
    tags.objects.length ? (
      // eslint-disable-next-line react/no-array-index-key -- sections have no id
      <section key={index}>
        {name && <h3 className={styles.heading}>{name}</h3>}
        <ul className={styles.rows}>
          {tags.objects
            .toSorted((a, b) => a.tag_name.localeCompare(b.tag_name))
            .map((folder) => (
              <li key={folder.tag_id} id={folderElementId(folder)} data-testid=":folder-list-item">
                <Checkbox
                  checked={checkedFolderIds.has(folder.tag_id)}
                  onChange={() => toggle(folder)}
                  className={styles.row}
                  testId={`${folder.tag_id}-folder-checkbox`}
                  label={
                    <>
                      {folder.tag_icon_url ? (
                        <img src={folder.tag_icon_url} alt="" width={24} height={24} />
                      ) : (
                        <FolderSolid color={folder.tag_color} />
                      )}
                      <span className={styles.name} dir="auto" data-testid=":folder-name">
                        {folder.tag_name}
                      </span>
                      <span className={styles.detail}>
                        {folder.count !== undefined && t("common:itemWithCount", { count: folder.count })}
                      </span>
                    </>
                  }
                />
              </li>
            ))}
        </ul>
      </section>
    ) : null,
  );
  return (
    <>
      {className && <h2 className={styles.title}>Select folders for {className}</h2>}
      {sections}
    </>
  );
});

/**
 * Asked when an approved post is to come out of the private folder, where the change opens it to
 * more readers.
 */
const PUBLISH = {
  title: "Remove from Private (Teacher Only) folder?",
  message: "Students and connected parents will be able to see this item and its comments.",
  ok: "Remove",
  tone: "NEUTRAL",
} as const;
/**
 * Asked in the other direction, when an approved post is to go into the private folder.
 */
const HIDE = {
  title: "Warning",
  message:
    "You are adding this item to your Private (Teacher Only) folder. Students and connected parents may have already seen this item.",
  ok: "Add to Private Folder",
  tone: "SUCCESS",
} as const;

/** What only teachers see can't be on the blog, and what was approved has had its readers. */
async function decideAboutPrivate(item: FiledPost, isPrivate: boolean, flip: () => void): Promise<void> {
  // This comes first because being on the blog rules out the change whatever the approval status
  // is: the person gets a message, and flip is not called.
  if (isPublished(item)) {
    void tell({
      title: "Cannot Add Blog Items to Private Folder",
      message: "Please remove this item from the blog and then add to the Private (Teacher Only) folder.",
    });
  } else if (item.approval_status !== APPROVAL_STATUS.APPROVED) {
    // A post that is not approved needs no question, so the tick changes immediately.
    flip();
  } else if (await ask(isPrivate ? PUBLISH : HIDE)) {
    // Reached only after a yes. Any falsy answer ends here without touching the set.
    flip();
  }
}
