/*
 * Draws the four pages of the dialog in which a teacher adds one student to a class. `PAGES` gives
 * each page of the `ClassStudent` model a title, a body and a footer, and `pagedDialog` receives
 * that table with a function that makes the model. The bodies write what is typed straight into
 * the model's observable form, while the buttons call its methods, which change the page. On the
 * two pages with a form, the button in the footer submits the form in the body through a shared
 * id.
 */
import { observer } from "mobx-react-lite";
import { pagedDialog, type DialogPage } from "../../../console/paged_dialog/paged_dialog";
import type { SchoolStudent } from "../../../core/records/class_students";
import { Button } from "../../../design/core/button";
import { Form } from "../../../design/core/form";
import { List, ListItem, ListItemText } from "../../../design/core/list";
import { Radio, RadioGroup } from "../../../design/core/radio";
import { TextField } from "../../../design/core/text_field";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import styles from "./class_student_dialog.module.css";
import { ClassStudent, type ClassStudentPage } from "./class_student";

type Props = { model: ClassStudent };

/**
 * Limits the classes named below a match: somebody in five classes is shown with the first three.
 */
const MOST_CLASSES = 3;

/** Whoever it is, as far as that stands fast. */
function Details({ id, name, email }: { id?: string; name: string; email?: string }) {
  return (
    <>
      {id && <p>Student ID: {id}</p>}
      <p>Student Name: {name}</p>
      {email && <p>Student Email: {email}</p>}
    </>
  );
}

const Confirm = observer(function Confirm({ model: { selected } }: Props) {
  // The student is gone before the page is.
  if (!selected) return null;
  return <Details id={selected.org_person_id} name={selected.display_name} email={selected.email} />;
});

const NameSearch = observer(function NameSearch({ model }: Props) {
  // The id must equal the `form` given to `GoOn` in the footer, or the button there has nothing to
  // submit.
  return (
    <Form id="name-search" onSubmit={model.search}>
      <TextField
        fullWidth
        autoFocus
        autoComplete="off"
        label="Enter the name of the new student:"
        placeholder="Student Name"
        value={model.form.studentName}
        onChange={({ target }) => (model.form.studentName = target.value)}
      />
    </Form>
  );
});

/** Each leads on at once, so they are buttons: with the arrow keys one could only reach the next radio. */
const Matches = observer(function Matches({ model }: Props) {
  // The last entry calls `choose` without a student, which means a new one. It needs the arrow
  // function: passed directly, `choose` would take the click event for a student.
  return (
    <>
      <strong>Add one of these existing students instead?</strong>
      <List>
        {model.matches.map((student) => (
          <ListItem key={student.person_id} onClick={() => model.choose(student)}>
            <ListItemText primary={<MatchName student={student} />} secondary={enrolledIn(student)} />
          </ListItem>
        ))}
        <ListItem onClick={() => model.choose()}>
          <ListItemText primary="No, create a new student" />
        </ListItem>
      </List>
    </>
  );
});

function MatchName({ student: { display_name, org_person_id } }: { student: SchoolStudent }) {
  return (
    <>
      <strong dir="auto">{display_name}</strong> {org_person_id && `(Student ID: ${org_person_id})`}
    </>
  );
}

/**
 * Undefined rather than an empty text when there are no classes, so that no bare "Enrolled in:"
 * appears.
 */
function enrolledIn({ attends }: SchoolStudent): string | undefined {
  const classes = attends.objects
    .slice(0, MOST_CLASSES)
    .map(({ name, grade_level }) => `${name} (Grade: ${grade_level})`);
  return classes.length ? `Enrolled in: ${classes.join(", ")}` : undefined;
}

const StudentInfo = observer(function StudentInfo({ model }: Props) {
  const { form, selected, isEmailClass, accountType } = model;
  // An address on record is shown as text instead of being asked for again.
  const asksForEmail = isEmailClass && !selected?.email;
  // A new student needs an account too. Outside account classes both flags are false, and the page
  // just repeats the details above the button.
  const asksForAccount = isEmailClass && (!selected || selected.class_code_student);
  // While the email field is there, `Details` gets no email, or the address would appear twice.
  // The radios act on click and leave `onChange` empty, because pressing a chosen radio again
  // fires no change event, and that second press is what takes the choice back.
  return (
    <Form id="student-info" className={styles.form} onSubmit={model.add}>
      <Details
        id={form.studentId}
        name={form.studentName}
        email={asksForEmail ? undefined : (selected?.email ?? form.studentEmail)}
      />
      {asksForEmail && (
        <TextField
          fullWidth
          autoFocus
          autoComplete="off"
          type="email"
          label="Student Email"
          placeholder="Student Email"
          value={form.studentEmail}
          onChange={({ target }) => (form.studentEmail = target.value)}
        />
      )}
      {asksForAccount && (
        <RadioGroup aria-label="Account" value={accountType} onChange={() => {}}>
          <Radio value="google" label="Google Account" onClick={() => model.toggleAccountType("google")} />
          <Radio value="kivora" label="Student Password" onClick={() => model.toggleAccountType("kivora")} />
        </RadioGroup>
      )}
      {asksForAccount && accountType === "kivora" && (
        <TextField
          fullWidth
          autoFocus
          type="password"
          autoComplete="new-password"
          aria-label="Student Password"
          placeholder="Student Password"
          value={form.studentPassword}
          onChange={({ target }) => (form.studentPassword = target.value)}
        />
      )}
    </Form>
  );
});

const BackButton = ({ model }: Props) => (
  <Button variant="outlined" onClick={model.goBack}>
    {"<< Back"}
  </Button>
);

const CancelButton = ({ model }: Props) => (
  <Button variant="outlined" onClick={() => model.leave()}>
    Cancel
  </Button>
);

/**
 * With `form` the button submits the form of that id; without it, a press calls `add` directly.
 */
interface GoOnProps extends Props {
  text: string;
  form?: string;
}

/**
 * A submit button gets no `onClick`, since the form's own `onSubmit` already calls the model and
 * the work would be started twice.
 */
const GoOn = observer(function GoOn({ model, text, form }: GoOnProps) {
  return (
    <Button
      variant="contained"
      color="secondary"
      type={form ? "submit" : "button"}
      form={form}
      isBusy={model.isBusy}
      onClick={form ? undefined : () => void model.add()}
    >
      {text}
    </Button>
  );
});

/**
 * The `Record` type demands an entry for each page name, so a page added to `ClassStudentPage`
 * fails to compile until it is described here. The confirmation offers Back if the student was
 * picked from matches. A student found at once has no earlier page, hence Cancel.
 */
const PAGES: Record<ClassStudentPage, DialogPage<ClassStudent>> = {
  addStudent: {
    title: "Confirm Student",
    Body: Confirm,
    Footer: observer(({ model }: Props) => (
      <>
        {model.matches.length ? <BackButton model={model} /> : <CancelButton model={model} />}
        <GoOn model={model} text="Add Student" />
      </>
    )),
  },
  nameSearch: {
    title: "Student ID Not Found",
    Body: NameSearch,
    // Needs no `observer`, as it reads nothing observable itself; `GoOn` follows `isBusy` on its
    // own.
    Footer: ({ model }) => (
      <>
        <CancelButton model={model} />
        <GoOn model={model} text="Create Student" form="name-search" />
      </>
    ),
  },
  nameMatch: { title: "Similar Student Names Found", Body: Matches, Footer: BackButton },
  enterStudentInfo: {
    // A function, because the same page serves a known student who lacks account details and one
    // who is being made.
    title: ({ selected }) => (selected ? "Additional Information Needed" : "Create New Student"),
    Body: StudentInfo,
    Footer: observer(({ model }: Props) => (
      <>
        <BackButton model={model} />
        <GoOn model={model} text={model.selected ? "Add Student" : "Create Student"} form="student-info" />
      </>
    )),
  },
};

interface ClassStudentInputs {
  /** Closes with the id of the student who has joined the class. */
  dialog: OpenDialog<string>;
  classId: string;
  /**
   * Fills the form when `found` is missing, as the id or as the email depending on its shape.
   */
  typed: string;
  /**
   * With it the dialog opens on the confirmation, without it on the name search.
   */
  found?: SchoolStudent;
}

export default pagedDialog(
  PAGES,
  ({ dialog, classId, typed, found }: ClassStudentInputs) => new ClassStudent(dialog, classId, typed, found),
);
