/*
 * Draws the pages of the dialog for a new class and ties their buttons to the model. The bodies
 * hold no state: they read `NewSchoolClass`, call its methods, and are drawn again when the
 * observable values they read change. `PAGES` joins each page name to its title, body and buttons,
 * and `PagedDialog` shows them for the one model that `NewSchoolClassDialog` makes. The two lists
 * of students share one component, which differs in the action it offers.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { TeacherItem, TeacherSearch } from "../../../classes";
import { DISPLAY_GRADE_LEVELS, GRADE_LEVELS } from "../../../console/constants/grades";
import { ActionRow } from "../../../console/elements/settings_rows";
import { Show } from "../../../console/elements/show";
import { CheckButton } from "../../../console/elements/square_buttons";
import { PagedDialog, Waiting, type DialogPage } from "../../../console/paged_dialog/paged_dialog";
import { ClassSignInMode } from "../../../core/records/enums";
import type { ClassInfo } from "../../../core/records/class_info";
import { Button } from "../../../design/core/button";
import { Form } from "../../../design/core/form";
import { Select } from "../../../design/core/select";
import { TextField } from "../../../design/core/text_field";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import styles from "../people.module.css";
import { NewSchoolClass, type NewSchoolClassPage, type StudentRow } from "./new_school_class";

/**
 * Limits the rows that are drawn, not the search, which runs over the whole list. With 51 matches
 * the first 50 appear along with the hint to search; with 50 there is no hint. The hint has the
 * number written out in its text, so the two must be changed together.
 */
const MOST_SHOWN = 50;

type Props = { model: NewSchoolClass };

/**
 * Submitting the form calls the same method as the check button in `PAGES`, so both ways on pass
 * the same checks. Fields write straight into the model, and the name is trimmed there, not while
 * typing.
 */
const NameAndGrade = observer(function NameAndGrade({ model }: Props) {
  return (
    <Form className={styles.form} onSubmit={() => model.nameClass()}>
      <TextField
        fullWidth
        autoFocus
        label="Class Name"
        placeholder="Class Name"
        maxLength={200}
        value={model.name}
        onChange={({ target }) => (model.name = target.value)}
      />
      <Select
        fullWidth
        label="Grade Level"
        placeholder="Select Grade"
        options={GRADE_LEVELS.map((grade) => ({ value: grade, label: DISPLAY_GRADE_LEVELS[grade] ?? grade }))}
        value={model.grade}
        onChange={(grade) => (model.grade = grade)}
      />
    </Form>
  );
});

/**
 * Reads nothing observable and so needs no observer. Choosing a mode opens the next page by
 * itself, which is why this page has no end button in `PAGES`.
 */
function SignInModes({ model }: Props) {
  return (
    <div className={styles.centered}>
      <h3>How do you want students to sign in to Kivora?</h3>
      <Button variant="contained" onClick={() => model.chooseMode(ClassSignInMode.CLASS_CODE_SINGLE_DEVICE)}>
        Students Scan a QR Code
      </Button>
      <p>Best for grades PreK-3 or shared student devices.</p>
      <Button variant="contained" onClick={() => model.chooseMode(ClassSignInMode.ACCOUNT_SIGN_IN)}>
        Students Use an Email/Google Account
      </Button>
      <p>Requires students to enter their email and password.</p>
      <p>Don't worry, you can change this later.</p>
    </div>
  );
}

const Teachers = observer(function Teachers({ model }: Props) {
  const { teachers, chosenTeachers, otherTeachers, name } = model;
  // Waits while there is neither a list nor an error. A failed load goes on to `Show`, which is
  // given the same `teachers`.
  if (!teachers?.value && !teachers?.error) return <Waiting>Loading Teachers...</Waiting>;
  // The list is declared not empty even when it is: a school without teachers still needs the
  // search below, from which its first teacher can be created.
  return (
    <Show loaded={teachers} isEmpty={() => false}>
      {() => (
        <>
          {chosenTeachers.length > 0 && (
            <>
              <h3 className={styles.heading}>Teachers to be added to {name}:</h3>
              <ul>
                {chosenTeachers.map((teacher) => (
                  <TeacherItem key={teacher.person_id} teacher={teacher}>
                    <Button color="error" onClick={() => model.leaveOutTeacher(teacher.person_id)}>
                      Remove from Class
                    </Button>
                  </TeacherItem>
                ))}
              </ul>
            </>
          )}
          <TeacherSearch
            teachers={otherTeachers}
            onAdd={model.chooseTeacher}
            onCreateTeacher={model.createTeacher}
          />
        </>
      )}
    </Show>
  );
});

const Students = observer(function Students({ model }: Props) {
  // `create` sets `created` and `students` before it opens this page, so the assertions below
  // hold. A student is in one of the two lists at a time: `foundStudents` leaves out those who are
  // added, and `addedStudents` ignores the search, so they stay in view whatever is typed.
  const { created, students, addedStudents, foundStudents } = model;
  return (
    <Show loaded={students!}>
      {() => (
        <>
          <TextField
            fullWidth
            autoComplete="off"
            aria-label="Search Students"
            placeholder="Search Students"
            value={model.typed}
            onChange={({ target }) => (model.typed = target.value)}
          />
          {foundStudents.length > MOST_SHOWN && (
            <p>
              50 students are displayed below. If you don't see a student,{" "}
              <strong>use the search tool.</strong>
            </p>
          )}
          <h3 className={styles.heading}>Students to be added to {created!.name}:</h3>
          <StudentRows model={model} rows={addedStudents} isAdded />
          {foundStudents.length > 0 && <h3 className={styles.heading}>Students in your school:</h3>}
          <StudentRows model={model} rows={foundStudents.slice(0, MOST_SHOWN)} />
          <p className={styles.heading}>
            Can't find a student? Create new student accounts from the Students tab.
          </p>
        </>
      )}
    </Show>
  );
});

interface StudentRowsProps extends Props {
  rows: readonly StudentRow[];
  /**
   * Says which list the rows belong to. The button asks for the opposite: rows of the added list
   * call `changeStudent` with false, the others with true.
   */
  isAdded?: boolean;
}

const StudentRows = observer(function StudentRows({ model, rows, isAdded = false }: StudentRowsProps) {
  // While a request runs, the buttons of both lists are disabled, and `busyWith` holds the id of
  // the student whose button shows the progress.
  const { busyWith, isBusy } = model;
  return (
    <ul>
      {rows.map((student) => (
        <ActionRow
          key={student.person_id}
          actions={
            <Button
              variant="outlined"
              color={isAdded ? "error" : "secondary"}
              disabled={isBusy}
              isBusy={busyWith === student.person_id}
              onClick={() => void model.changeStudent(student, !isAdded)}
            >
              {isAdded ? "Remove from Class" : "Add to Class"}
            </Button>
          }
        >
          <span>
            <bdi>{student.fullName}</bdi>
            {student.isArchived && " (Archived)"}
          </span>
          {student.org_person_id && <small>ID: {student.org_person_id}</small>}
        </ActionRow>
      ))}
    </ul>
  );
});

/** Goes on. */
const next = (act: (model: NewSchoolClass) => unknown) =>
  function Next({ model }: Props) {
    // The outcome is dropped here, because the methods that may be passed, some of them
    // asynchronous, open the next page or show their messages themselves.
    return <CheckButton aria-label="Next" onClick={() => void act(model)} />;
  };

/**
 * The record type demands an entry for each page name, so a new page does not compile until it has
 * one. The buttons are built here, outside rendering, so each remains the same component from one
 * drawing to the next. Pages that wait for the server have no way back. Going on from the students
 * sends nothing, as they have joined the class already.
 */
const PAGES: Record<NewSchoolClassPage, DialogPage<NewSchoolClass>> = {
  nameAndGrade: { title: "New Class", Body: NameAndGrade, EndButton: next((model) => model.nameClass()) },
  chooseSignInMode: {
    title: "Choose Student Sign In Mode",
    Body: SignInModes,
    // Forgets the mode as well, which a plain return to the earlier page would not do.
    back: (model) => model.backToName(),
  },
  addTeachers: {
    title: "Add Teachers",
    Body: Teachers,
    EndButton: next((model) => model.create()),
    // Asks first, since going back drops the chosen teachers. A refusal leaves the page as it is.
    back: (model) => void model.backToMode(),
  },
  savingClass: { title: "Creating Class", Body: () => <Waiting />, back: "none" },
  addOrgStudents: {
    title: "Add Students to Class",
    Body: Students,
    EndButton: next((model) => model.open("classCreated")),
  },
  classCreated: {
    title: "Class Created!",
    // This page is reached after `create` has stored the class, so `created` is there to be read.
    Body: ({ model }) => (
      <div className={styles.centered}>
        <h3>{model.created!.name} has been created!</h3>
        <p>
          The teachers on this class have been emailed. They will see this class when they sign in to their
          accounts.
        </p>
      </div>
    ),
    EndButton: next((model) => model.finish()),
  },
  loadingClass: { title: "Loading Class", Body: () => <Waiting />, back: "none" },
};

/**
 * The model is made once, when the dialog is mounted, and lives as long as it does. Making it
 * while drawing would lose what was typed. Later changes of the props do not reach it.
 */
export default function NewSchoolClassDialog(props: { dialog: OpenDialog<ClassInfo>; orgId: string }) {
  const [model] = useState(() => new NewSchoolClass(props.dialog, props.orgId));
  return <PagedDialog model={model} pages={PAGES} />;
}
