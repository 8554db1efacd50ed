/*
 * Draws the pages for a new teacher over one `NewTeacher` model. The first page hands the model's
 * form to the shared `NewPersonForm`; later pages show the question about moving an account or the
 * picker of classes. The model chooses the page, and `PAGES` says what each one looks like and
 * which buttons it has.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { ClassPicker } from "../../../classes";
import { CheckButton } from "../../../console/elements/square_buttons";
import { PagedDialog, Waiting, type DialogPage } from "../../../console/paged_dialog/paged_dialog";
import type { OutsideTeacher } from "../../../core/records/school_people";
import { Checkbox } from "../../../design/core/checkbox";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import { NewPersonForm } from "../new_person_form";
import styles from "../people.module.css";
import { StaysBehind } from "../support_link";
import { NewTeacher, type NewTeacherPage } from "./new_teacher";

type Props = { model: NewTeacher };

/**
 * The first entry of each row must be a key of the model's `form`, as the typed text is written
 * under it.
 */
const FIELDS = [
  ["first_name", "Teacher First Name:", "First Name", ":add-teacher-first-name"],
  ["last_name", "Teacher Last Name:", "Last Name", ":add-teacher-last-name"],
  ["email", "Teacher Email:", "Email", ":add-teacher-email"],
] as const;

/**
 * Needs no observer: it passes the form object on, and `NewPersonForm` reads the values and
 * follows them.
 */
const Form = ({ model }: Props) => (
  <NewPersonForm
    fields={FIELDS}
    kinds={{ email: { type: "email" } }}
    form={model.form}
    button={{ text: "Create Teacher Account", testId: ":create-teacher-account-button" }}
    onSubmit={() => void model.create()}
  />
);

const MoveTeacher = observer(function MoveTeacher({ model }: Props) {
  // The question is gone before the dialog is.
  const { email, teaches_ids = [], org_teaches_orgs_ids = [] } = model.teacher ?? {};
  // Shown when the account has no entries in `org_teaches_orgs_ids`: one class gives "(1 class)",
  // none gives "(0 classes)".
  const count = teaches_ids.length;
  return (
    <div className={styles.form}>
      <p>
        The following teacher account already exists but is not associated with your school. You can transfer
        this account into your school by clicking the green check above.
      </p>
      <p>
        <StaysBehind />
      </p>
      <strong className={styles.address}>
        {email}
        {!org_teaches_orgs_ids.length && ` (${count} ${count === 1 ? "class" : "classes"})`}
      </strong>
      <Checkbox
        label="The above teacher is a current employee of my school or district, and I am authorized to transfer this account to be managed by my school."
        checked={model.hasConfirmedTransfer}
        onChange={(_, isOn) => (model.hasConfirmedTransfer = isOn)}
      />
    </div>
  );
});

const PAGES: Record<NewTeacherPage, DialogPage<NewTeacher>> = {
  getTeacherInfo: { title: "Create Teacher and Add to School", Body: Form },
  processing: {
    title: "Create Teacher and Add to School",
    back: "none",
    // There is no way back from here while the request runs; the model leaves the page when the
    // reply comes or fails.
    Body: () => <Waiting>Processing...</Waiting>,
  },
  mergeTeacher: {
    title: "Move Teacher Into Your School",
    Body: MoveTeacher,
    // Clears the found teacher and the tick of the checkbox along with the return, which going
    // back alone would not do.
    back: (model) => model.forgetTeacher(),
    EndButton: observer(({ model }: Props) => (
      <CheckButton disabled={model.isBusy} onClick={() => void model.move()} />
    )),
  },
  addToClasses: {
    title: "Add Teacher to Classes",
    // `classes` and `name` are set by the model before it opens this page.
    Body: ({ model }) => <ClassPicker choice={model.classes!} name={model.name} />,
    // Can be passed without a wrapper because `finish` is an arrow function and keeps its model.
    // The classes were saved as they were chosen, so the button just closes the dialog with the
    // teacher.
    EndButton: ({ model }) => <CheckButton onClick={model.finish} />,
  },
};

interface NewTeacherDialogProps {
  dialog: OpenDialog<OutsideTeacher>;
  orgId: string;
  skipsClasses: boolean;
}

export default function NewTeacherDialog({ dialog, orgId, skipsClasses }: NewTeacherDialogProps) {
  // Made once for the mounted dialog, so that the typed text and the found teacher survive each
  // new drawing.
  const [model] = useState(() => new NewTeacher(dialog, orgId, skipsClasses));
  return <PagedDialog model={model} pages={PAGES} />;
}
