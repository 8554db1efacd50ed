/*
 * Shows a school's directory in one pane and the students chosen from it in another, with a button
 * that adds the chosen ones to the class. One SchoolDirectory is made per opened dialog and passed
 * down to the parts, which keep no copy of its state: they read it as observers and call its
 * methods on a click. Scrolling and rendering both drive the loading of further pages. Students
 * who aren't in the list come in through a separate form, whose answer is handed back to the same
 * model.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useRef, useState } from "react";
import { ExitButton } from "../../../console/elements/exit_button";
import { ListEnd } from "../../../console/elements/list_end";
import { ModalHeader } from "../../../console/elements/modal_header";
import { useOnlineStatus } from "../../../core/network/use_online_status";
import type { AddedStudents, SchoolStudent } from "../../../core/records/class_students";
import type { ClassInfo } from "../../../core/records/class_info";
import { withScreenTracking } from "../../../core/tracking/tracking_context";
import { getStudentNameString } from "../../../core/utils/student_name";
import { Button } from "../../../design/core/button";
import { DialogActions } from "../../../design/core/dialog";
import { Form } from "../../../design/core/form";
import { IconButton } from "../../../design/core/icon_button";
import { Link } from "../../../design/core/link";
import { TextField } from "../../../design/core/text_field";
import { openAlert } from "../../../design/dialogs/ask";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import { Check } from "../../../design/icons/check";
import { Close } from "../../../design/icons/close";
import { Search } from "../../../design/icons/search";
import { ImageAssets } from "../../../design/pictures/image_assets";
import { t, useText } from "../../../strings";
import { openNewSchoolStudent } from "../dialogs";
import { SCREEN, SchoolDirectory } from "./school_directory";
import styles from "./school_directory_dialog.module.css";

interface SchoolDirectoryDialogProps {
  dialog: OpenDialog<AddedStudents>;
  classInfo: Pick<ClassInfo, "class_id" | "org_id" | "name" | "student_sign_in_mode_v2">;
}

interface DirectoryProps {
  directory: SchoolDirectory;
}

/** Left the students of the school, right those who will join the class. */
const SchoolDirectoryDialog = observer(function SchoolDirectoryDialog(props: SchoolDirectoryDialogProps) {
  useText("addStudentsSchoolDirectory");
  // Made by a function, so once per mounted dialog and not on every render. Props that change
  // later don't reach it.
  const [directory] = useState(() => new SchoolDirectory(props.dialog, props.classInfo));
  // The function that start returns serves as the effect's cleanup, so both lists stop loading
  // when the dialog goes.
  useEffect(() => directory.start(), [directory]);
  useOfflineNotice();
  const { chosen, classInfo } = directory;
  const values = { nameOfClass: classInfo.name };
  return (
    <>
      <ModalHeader title={t("addStudentsSchoolDirectory:addStudentsToClass", values)}>
        <ExitButton disableCloseModalGesture onClick={() => void directory.leave()} />
      </ModalHeader>
      <div className={styles.panes}>
        <section className={styles.directory}>
          {directory.isEmpty ? <EmptyDirectory directory={directory} /> : <Students directory={directory} />}
        </section>
        <section className={styles.chosen}>
          <h3>{t("addStudentsSchoolDirectory:studentsToBeAddedToClass", values)}</h3>
          <ul>
            {chosen.map((student) => (
              <li key={student.person_id} className={styles.student}>
                <div>
                  <strong>{getStudentNameString(student)}</strong>
                  {student.org_person_id && (
                    <div>
                      {t("addStudentsSchoolDirectory:studentIDWithValue", {
                        studentID: student.org_person_id,
                      })}
                    </div>
                  )}
                  {student.email && <div>{student.email}</div>}
                </div>
                <IconButton
                  aria-label={`delete ${getStudentNameString(student)}`}
                  onClick={() => directory.leaveOut(student)}
                >
                  <Close size={18} />
                </IconButton>
              </li>
            ))}
          </ul>
        </section>
      </div>
      <DialogActions className={styles.actions}>
        <Button
          variant="contained"
          color="secondary"
          disabled={!chosen.length}
          testId=":add-student-to-class-btn"
          instrument="clickedAddStudentsToClass"
          eventProperties={{ studentsAdded: chosen.length }}
          onClick={() => void directory.add()}
        >
          {t("addStudentsSchoolDirectory:addCountedStudentsToClass", { count: chosen.length })}
        </Button>
      </DialogActions>
    </>
  );
});

export default withScreenTracking(SCREEN)(SchoolDirectoryDialog);

/** Goes by itself when the connection comes back. */
function useOfflineNotice(): void {
  const isOnline = useOnlineStatus();
  useEffect(() => {
    // Nothing was opened in this run of the effect, so there is nothing to take away later.
    if (isOnline) return undefined;
    const notice = openAlert(
      {
        title: "No internet connection",
        message: "Please make sure you are connected to the internet to use Kivora.",
      },
      { ok: { text: "Ok", tone: "NEUTRAL", testId: ":school-directory-message-dialog-ok" } },
    );
    // Runs when the connection changes and also when the dialog is unmounted, so the notice
    // doesn't outlive the screen it belongs to.
    return () => notice.dismiss();
  }, [isOnline]);
}

/**
 * Search box and list. It works on whichever list the model has on show, so the same markup serves
 * the whole directory and the search results.
 */
const Students = observer(function Students({ directory }: DirectoryProps) {
  const { typed, query, list } = directory;
  const pane = useRef<HTMLDivElement>(null);
  const { items, isFinished, hasFailed } = list;
  // Asks for more while no more than a pane's height plus 100 pixels lies below the visible part.
  // In a pane 400 high that means scrollHeight - scrollTop of at most 900, which is 500 or less
  // out of sight.
  const loadAhead = () => {
    // Called from the scroll handler and from an effect, both of which run with the pane mounted,
    // so the ref is set.
    const { scrollHeight, scrollTop, clientHeight } = pane.current!;
    // The check for a failure matters because the effect below runs after every render: without it
    // a failed request would be repeated by the very render that reports it.
    if (!hasFailed && scrollHeight - scrollTop <= clientHeight * 2 + 100) list.loadMoreItems();
  };
  // A page of short rows may leave nothing to scroll.
  useEffect(() => {
    // Has no list of dependencies on purpose: each page that arrives renders anew, and the check
    // repeats until the pane is filled. An empty list is skipped, since its first page is
    // requested by start or search.
    if (items.length) loadAhead();
  });
  // During a search the heading counts the matches loaded so far, for instance 10 after a full
  // first page and 14 after a second page of 4; otherwise it shows the total for the school. The
  // offer to create a student waits until the list is finished, because before that the student
  // may still turn up on a later page.
  return (
    <>
      <Form className={styles.search} onSubmit={directory.search}>
        <TextField
          fullWidth
          aria-label="Search"
          placeholder={t("addStudentsSchoolDirectory:searchPlaceholder")}
          value={typed}
          onChange={({ target }) => directory.type(target.value)}
          startAdornment={<Search size={20} />}
          endAdornment={
            <IconButton aria-label="clear" disabled={!typed} onClick={directory.clearSearch}>
              <Close size={18} />
            </IconButton>
          }
        />
        <Button type="submit" variant="contained" testId=":student-directory-search-btn" disabled={!typed}>
          {t("addStudentsSchoolDirectory:search")}
        </Button>
      </Form>
      <div ref={pane} className={styles.list} onScroll={loadAhead}>
        {(items.length > 0 || isFinished) && (
          <h3>
            {query
              ? t("addStudentsSchoolDirectory:studentsFoundForQuery", { count: items.length, query })
              : t("addStudentsSchoolDirectory:studentsFoundInDirectory", { count: directory.studentCount })}
          </h3>
        )}
        <ul>
          {items.map((student) => (
            <StudentRow key={student.person_id} directory={directory} student={student} />
          ))}
        </ul>
        <ListEnd list={list} />
        {isFinished && (
          <p className={styles.missing}>
            {t("addStudentsSchoolDirectory:cantFindStudent")}{" "}
            <Link
              testId=":create-new-student-btn"
              instrument="clickedCreateNewStudent"
              eventProperties={{ isSearch: Boolean(query) }}
              onClick={() => void createStudent(directory)}
            >
              {t("addStudentsSchoolDirectory:createAnewStudent")}
            </Link>
          </p>
        )}
      </div>
    </>
  );
});

/**
 * Opens the form with the school and the sign-in mode of the class and waits for its result. Both
 * the finished list and the empty directory lead here.
 */
async function createStudent(directory: SchoolDirectory): Promise<void> {
  const { org_id, student_sign_in_mode_v2 } = directory.classInfo;
  const answer = await openNewSchoolStudent({
    orgId: org_id!,
    classSignInMode: student_sign_in_mode_v2,
  }).result;
  // Without an answer the directory stays untouched. With one, the student is chosen at once, and
  // isNew decides whether the list and the total grow too.
  if (answer) directory.takeFromForm(answer.student, answer.isNew);
}

const StudentRow = observer(function StudentRow({
  directory,
  student,
}: DirectoryProps & { student: SchoolStudent }) {
  const { org_person_id, email, attends, parents, student_archived_org_ids } = student;
  // The requests ask for archived students as well, so the row has to mark them. It goes by this
  // school's id: being archived in another school doesn't count here.
  const isArchived = student_archived_org_ids.includes(directory.classInfo.org_id!);
  // Parents may be missing, which gives an empty list and a count of 0 for the label below.
  const families = parents?.objects.map(({ display_name }) => display_name) ?? [];
  // Single values are wrapped in arrays so that one filter and one join serve all the rows. The
  // label doubles as the React key, so no two labels may be alike.
  const details: [label: string, values: (string | undefined)[]][] = [
    [t("addStudentsSchoolDirectory:studentID"), [org_person_id]],
    [t("addStudentsSchoolDirectory:email"), [email]],
    [t("addStudentsSchoolDirectory:currentClasses"), attends.objects.map(({ name }) => name)],
    [t("addStudentsSchoolDirectory:connectedFamilyMembers", { count: families.length }), families],
  ];
  // A detail without a single non-empty value is dropped: an absent email gives [undefined] and no
  // line, while two classes named Choir and Maths give "Choir, Maths".
  return (
    <li className={styles.student}>
      <div>
        <strong>
          {getStudentNameString(student)}
          {isArchived && ` ${t("addStudentsSchoolDirectory:archived")}`}
        </strong>
        {details
          .filter(([, values]) => values.some(Boolean))
          .map(([label, values]) => (
            <div key={label} className={styles.detail}>
              <b>{label}</b>:{"\u00A0"}
              {values.join(", ")}
            </div>
          ))}
      </div>
      <ChoiceButton directory={directory} student={student} />
    </li>
  );
});

/**
 * Shows one of three states, tested in order: being in the class wins over being chosen, and only
 * a student who is neither gets a button that works. As an observer of its own, it follows the
 * choice without help from the row.
 */
const ChoiceButton = observer(function ChoiceButton({
  directory,
  student,
}: DirectoryProps & { student: SchoolStudent }) {
  if (directory.isInClass(student)) {
    return (
      <Button disabled variant="outlined" testId=":student-already-in-class">
        {t("addStudentsSchoolDirectory:alreadyInClass")}
      </Button>
    );
  }
  // Disabled rather than a way to undo: a choice is taken back in the other pane, which holds the
  // objects that leaveOut compares.
  if (directory.isChosen(student)) {
    return (
      <Button disabled variant="outlined" startIcon={<Check size={18} />} testId=":student-added-to-class">
        {t("addStudentsSchoolDirectory:added")}
      </Button>
    );
  }
  return (
    <Button
      variant="outlined"
      color="secondary"
      testId=":toggle-student-to-preview-btn"
      aria-label={`${t("addStudentsSchoolDirectory:addToClass")}: ${getStudentNameString(student)}`}
      onClick={() => directory.choose(student)}
    >
      {t("addStudentsSchoolDirectory:addToClass")}
    </Button>
  );
});

/**
 * Stands in for search and list when the school has nobody to show. It needn't be an observer, as
 * it reads nothing from the model while rendering and just passes it on when clicked.
 */
const EmptyDirectory = withScreenTracking("emptySchoolDirectory")(function EmptyDirectory({
  directory,
}: DirectoryProps) {
  return (
    <div className={styles.empty}>
      <img src={ImageAssets.EmptyStates.school_directory} alt="" />
      <h3>{t("addStudentsSchoolDirectory:noStudentsFoundInDirectory")}</h3>
      <p>{t("addStudentsSchoolDirectory:createNewStudentAndAddToClass")}</p>
      <Button
        variant="contained"
        testId=":create-new-student"
        instrument="clickedCreateNewStudent"
        onClick={() => void createStudent(directory)}
      >
        {t("addStudentsSchoolDirectory:createAnewStudent")}
      </Button>
    </div>
  );
});
