/*
 * Draws the pages around the ClassList model: the students with a footer for adding some, the page
 * for pasted names, the choice of a journal to combine with, and the editor pages for one student.
 * The components observe the model and leave requests and changes of page to it. Which way of
 * adding is offered depends on whether the class belongs to a school, how its students sign in and
 * a feature flag. The pages of the editor come from EDITOR_PAGES, and two of them are extended
 * here.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useRef } from "react";
import { HELP_CENTER_URLS } from "../../../console/constants/links";
import { AddButton } from "../../../console/elements/add_button";
import { Show } from "../../../console/elements/show";
import { CheckButton } from "../../../console/elements/square_buttons";
import { pagedDialog, WaitingPage, type DialogPage } from "../../../console/paged_dialog/paged_dialog";
import { flagStore } from "../../../core/flags/flag_store";
import type { StudentRecord } from "../../../core/records/class_info";
import { Avatar } from "../../../design/core/avatar";
import { Button } from "../../../design/core/button";
import { Link } from "../../../design/core/link";
import { List, ListItem, ListItemText } from "../../../design/core/list";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import { GIVE_ADDRESSES, lacksAddresses } from "../add_students";
import { EDITOR_PAGES } from "../editor/editor_pages";
import { OneField } from "../one_field";
import { listPasted, PastedNames } from "../pasted_names";
import { ClassList } from "./class_list";
import styles from "./class_list_dialog.module.css";

interface PageProps {
  model: ClassList;
}

const EMAIL_CLASS_HINT =
  "Students sign in to this class using their Google account or email address. To get students connected to this class, click the + Students button and follow the instructions.";

const Students = observer(function Students({ model }: PageProps) {
  const list = useRef<HTMLDivElement>(null);
  const { students, newStudentId, isEmailClass, classInfo } = model;
  // Follows newStudentId after the row has been drawn, which works because the model puts the
  // student into the list first. CSS.escape is needed because ids may hold characters with a
  // meaning in selectors: in "person.dylan" the dot would start a class name.
  useEffect(() => {
    if (!newStudentId) return;
    // The journal behind has rows with the same ids.
    const row = list.current!.querySelector(`#${CSS.escape(`student-${newStudentId}`)}`);
    row?.scrollIntoView({ block: "start", behavior: "smooth" });
  }, [newStudentId]);
  // The model opens this page only once students are known or have loaded, so an empty list here
  // does mean an empty class.
  if (!students.length) {
    return isEmailClass ? (
      <p>{EMAIL_CLASS_HINT}</p>
    ) : (
      <>
        <p>There are currently no students in this class.</p>
        <p>Add students using the button below.</p>
      </>
    );
  }
  return (
    <div ref={list}>
      {isEmailClass && lacksAddresses(students) && (
        <p>
          Some students have no email address here. Press their names before they sign in. {GIVE_ADDRESSES}
        </p>
      )}
      <List className={styles.students}>
        {students.map((student) => (
          <StudentRow
            key={student.person_id}
            id={`student-${student.person_id}`}
            student={student}
            onClick={() => model.openStudent(student)}
          />
        ))}
      </List>
      {isEmailClass && !classInfo.org_id && <p>{EMAIL_CLASS_HINT}</p>}
    </div>
  );
});

interface StudentRowProps {
  id: string;
  student: StudentRecord;
  onClick: () => void;
}

/**
 * A status without an entry gives undefined and so no note. Waiting and running merges read the
 * same to teachers.
 */
const MERGE_NOTES: Partial<Record<string, string>> = {
  in_queue: "(Merge in progress...)",
  in_progress: "(Merge in progress...)",
  failed: "(Merge failed.)",
};

const StudentRow = observer(function StudentRow({ id, student, onClick }: StudentRowProps) {
  const { display_name, email, org_person_id, profile_photo_url, merge_status = "" } = student;
  const details = [email, org_person_id, MERGE_NOTES[merge_status]].filter(Boolean).join("  ·  ");
  return (
    <ListItem id={id} className={styles.student} onClick={onClick}>
      <Avatar src={profile_photo_url} size={40} imageOnly />
      <ListItemText primary={display_name} secondary={details} />
    </ListItem>
  );
});

const AddStudents = observer(function AddStudents({ model }: PageProps) {
  const { classInfo, isBusy, isEmailClass } = model;
  // Outside a school, teachers type or paste names, unless students come with accounts of their
  // own; then there is nothing to add here. A list pasted into the field for one name opens the
  // bulk page with it instead.
  if (!classInfo.org_id) {
    if (isEmailClass) return null;
    return (
      <>
        <OneField
          placeholder="Add a student"
          button="Add Student"
          value={model.newName}
          isBusy={isBusy}
          onChange={(text) => model.type("newName", text)}
          onPaste={listPasted((list) => model.openPasting(list))}
          onSubmit={() => void model.addStudent()}
        />
        <Link onClick={() => model.openPasting()}>Paste list of student names</Link>
      </>
    );
  }
  // In a school, students are picked from its directory only where this flag is on. Elsewhere the
  // teacher has to know the student's id, and the model looks it up.
  if (!flagStore.isOn("add-students-from-school-directory")) {
    return (
      <OneField
        placeholder="Enter a Student ID"
        button="Lookup Student"
        value={model.schoolStudentId}
        isBusy={isBusy}
        onChange={(text) => model.type("schoolStudentId", text)}
        onSubmit={() => void model.lookupStudent()}
      />
    );
  }
  return <AddButton onClick={() => void model.openDirectory()}>Add Students</AddButton>;
});

const MergeStudents = observer(function MergeStudents({ model }: PageProps) {
  // This page is reached from the page of a student, so the editor is there. Its student's address
  // also decides the text for an empty result, since an account with an email is combined with one
  // that has none.
  const { student } = model.editor;
  return (
    <Show
      loaded={model.mergeOptions}
      empty={
        <p>
          {student.email
            ? "There are no students without an email address."
            : "There are no students with an email address to combine with. Please have students join your class using their email address."}
        </p>
      }
    >
      {(sections) => (
        <>
          <h3>Select student to combine with {student.display_name}</h3>
          {sections.map(({ name, objects }) => (
            <section key={name}>
              <h4 className={styles.section}>{name}</h4>
              <List>
                {objects.map((other) => (
                  <StudentRow
                    key={other.person_id}
                    id={`merge_student-${other.person_id}`}
                    student={other}
                    onClick={() => void model.mergeWith(other)}
                  />
                ))}
              </List>
            </section>
          ))}
        </>
      )}
    </Show>
  );
});

const TITLE = "Manage Students";

type Page = DialogPage<ClassList>;

/**
 * Each page of the model needs an entry, or this doesn't compile. The entries for studentInfo and
 * editParents have to stay below the spread of EDITOR_PAGES: a later key wins, so above it they
 * would lose their footers and the way back set here.
 */
const PAGES: Record<ClassList["page"], Page> = {
  loadingClass: { title: TITLE, Body: WaitingPage },
  classList: { title: TITLE, Body: Students, Footer: AddStudents },
  bulkAdd: {
    title: "Bulk Add",
    // Goes through the model, which asks before typed names are lost, instead of turning straight
    // back to the list.
    back: (model) => void model.leavePasting(),
    Body: observer(({ model }: PageProps) => (
      <PastedNames value={model.pastedNames} onChange={(names) => model.type("pastedNames", names)} />
    )),
    EndButton: observer(({ model }: PageProps) => (
      <CheckButton disabled={model.isBusy} onClick={() => void model.addPasted()} />
    )),
  },
  mergeStudents: {
    title: "Combine Student Journals",
    Body: MergeStudents,
    // Back to the student and not to the list, as that is where combining was started.
    back: (model) => model.returnTo("studentInfo"),
    Footer: () => (
      <p className={styles.help}>
        Need help? Read our{" "}
        <a href={HELP_CENTER_URLS.signInStudents} target="_blank" rel="noopener noreferrer">
          combining student journals FAQ
        </a>
        .
      </p>
    ),
  },
  ...EDITOR_PAGES,
  studentInfo: {
    ...EDITOR_PAGES.studentInfo,
    // The footer below offers combining only in classes with account sign-in, and neither for
    // guests nor for the sample student. Removing is offered for all of them and waits while the
    // model is busy.
    back: (model) => model.returnTo("classList"),
    Footer: observer(({ model }: PageProps) => (
      <>
        {model.isEmailClass && !model.editor.isGuest && !model.editor.student.is_sample_student && (
          <Button variant="outlined" color="primary" onClick={model.openMerge}>
            Combine with other student journal
          </Button>
        )}
        <Button
          color="error"
          variant="outlined"
          disabled={model.isBusy}
          onClick={() => void model.removeStudent()}
        >
          Remove student from class
        </Button>
      </>
    )),
  },
  editParents: {
    ...EDITOR_PAGES.editParents,
    Footer: ({ model }) => (
      <AddButton onClick={() => model.inviteFamilies()}>+ Invite Family Members</AddButton>
    ),
  },
};

export default pagedDialog(
  PAGES,
  ({ dialog, classId }: { dialog: OpenDialog<unknown>; classId: string }) => new ClassList(dialog, classId),
);
