import { compareStructural, reaction, when } from "mobx";
import { dialogStack } from "../../design/dialogs/open_dialog";
import { classDataManager } from "../../console/data/class_data_manager";
import type { Renewal } from "../../console/data/record_cache";
import { router } from "../../console/router/console_router";
import { watchPlace } from "../../console/router/watch_place";
import { findFolder, type JournalFilter } from "../../console/navigation/journal_path";

/**
 * A folder or a group can be deleted and a student can leave while their posts are on show, or before somebody follows a
 * link to them. The feed would look as if the class's work were gone, so it shows all of it again. Answers the function
 * that ends the watch.
 */
export function leaveGoneFilter(classId: string, getFilter: () => JournalFilter): () => void {
  const hasFolder = async (id: string, renewal?: Renewal) => {
    await classDataManager.load(classId, renewal);
    return findFolder(classId, id) !== null;
  };
  const hasGroup = async (id: string, renewal?: Renewal) => {
    const groups = await classDataManager.getStudentGroups(classId, renewal);
    return groups.some(({ person_group_id }) => person_group_id === id);
  };
  const hasStudent = async (id: string, renewal?: Renewal) => {
    await classDataManager.load(classId, renewal);
    return classDataManager.getStudent(classId, id) !== null;
  };
  const check = async ({ folderId, groupId, studentId }: JournalFilter) => {
    const isHere = watchPlace();
    const isFolderGone = folderId && (await isGone(folderId, hasFolder));
    const isGroupGone = groupId && (await isGone(groupId, hasGroup));
    const isStudentGone = studentId && (await isGone(studentId, hasStudent));
    if (!isFolderGone && !isGroupGone && !isStudentGone) return;
    // Whoever has just deleted it may go on in the same dialog, which would close with the move.
    await when(() => !dialogStack.hasForm);
    if (!isHere()) return;
    let { path } = router.location;
    if (isFolderGone) path = path.replace(`/folder/${encodeURIComponent(folderId)}`, "");
    if (isGroupGone) path = path.replace(`/${encodeURIComponent(groupId)}`, "");
    if (isStudentGone) path = path.replace(`/${encodeURIComponent(studentId)}`, "");
    router.location.setPath(path).replace();
  };
  return reaction(
    () => {
      const filter = getFilter();
      const { groups } = classDataManager.versions;
      const isFolderKnown = findFolder(classId, filter.folderId) !== null;
      const isStudentKnown = classDataManager.getStudent(classId, filter.studentId) !== null;
      return { ...filter, groups, isFolderKnown, isStudentKnown };
    },
    (filter) => void check(filter).catch(() => {}),
    { fireImmediately: true, equals: compareStructural },
  );
}

/** Somebody else may have made it since the class was loaded. */
async function isGone(
  id: string,
  isKnown: (id: string, renewal?: Renewal) => Promise<boolean>,
): Promise<boolean> {
  return !(await isKnown(id)) && !(await isKnown(id, { fresh: true }));
}
