/*
 * Draws the dialog for adding a student: a form, a waiting notice and a class picker, one for each
 * page of NewStudent. The form writes into the model's observable fields, and its button calls
 * create(), which alone decides what page comes next.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { ClassPicker } from "../../../classes";
import { GDPR_CONSTANTS } from "../../../console/constants/links";
import { PagedDialog, Waiting, type DialogPage } from "../../../console/paged_dialog/paged_dialog";
import type { SchoolStudent } from "../../../core/records/class_students";
import { Checkbox } from "../../../design/core/checkbox";
import { Link } from "../../../design/core/link";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import { NewPersonForm } from "../new_person_form";
import { NewStudent, type NewStudentPage } from "./new_student";

type Props = { model: NewStudent };

/**
 * The first entry of each row is a key of the model's form, so a field renamed there has to be
 * renamed here too. "as const" keeps these keys as literal types.
 */
const FIELDS = [
  ["firstName", "Student First Name*:", "First Name (required)", ":add-student-first-name"],
  ["lastName", "Student Last Name:", "Last Name", ":add-student-last_name"],
  ["studentId", "Student ID*:", "Student ID (required)", ":add-student-id"],
  ["studentEmail", "Student Email:", "Email", ":add-student-email"],
  [
    "studentPassword",
    "Student Password:",
    "Student Password (required for email sign in)",
    ":add-student-password",
  ],
] as const;

/** Passwords are hidden, and browsers offer none of the administrator's own. */
const KINDS = {
  studentEmail: { type: "email" },
  studentPassword: { type: "password", autoComplete: "new-password" },
};

/**
 * As an observer it draws the consent box as soon as the model's answer turns true, even if the
 * form is already open. The tick is stored on the model, where create() checks it.
 */
const Form = observer(function Form({ model }: Props) {
  const { PARENTAL_CONSENT_TEXT_PART1, PARENTAL_CONSENT_TEXT_PART2, PARENTAL_CONSENT_URL } = GDPR_CONSTANTS;
  return (
    <NewPersonForm
      fields={FIELDS}
      kinds={KINDS}
      form={model.form}
      button={{ text: "Add Student", testId: ":add-student-to-org-btn" }}
      onSubmit={() => void model.create()}
    >
      {model.needsParentalConsent && (
        <div>
          <Checkbox
            label={PARENTAL_CONSENT_TEXT_PART1}
            checked={model.hasParentalConsent}
            onChange={(_, isOn) => (model.hasParentalConsent = isOn)}
          />{" "}
          <Link href={PARENTAL_CONSENT_URL} target="_blank">
            {PARENTAL_CONSENT_TEXT_PART2}
          </Link>
        </div>
      )}
    </NewPersonForm>
  );
});

/**
 * The Record type makes the compiler demand an entry for each page the model can open.
 */
const PAGES: Record<NewStudentPage, DialogPage<NewStudent>> = {
  getStudentInfo: { title: "Add Student", Body: Form },
  processing: { title: "Add Student", back: "none", Body: () => <Waiting>Processing...</Waiting> },
  assignStudentToClasses: {
    title: ({ fullName }) => `Add ${fullName} to Classes`,
    // The classes are undefined until the account is made; NewStudent sets them before it opens
    // this page, which is what the "!" relies on.
    Body: ({ model }) => <ClassPicker choice={model.classes!} name={model.fullName} />,
  },
};

export default function NewStudentDialog(props: { dialog: OpenDialog<SchoolStudent>; orgId: string }) {
  // One model lasts as long as the dialog is mounted; a new one on each render would lose the
  // form.
  const [model] = useState(() => new NewStudent(props.dialog, props.orgId));
  return <PagedDialog model={model} pages={PAGES} />;
}
