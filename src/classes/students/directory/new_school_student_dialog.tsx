/*
 * Shows a dialog for entering a student whom the school's directory seems to lack, and for
 * settling what the look-up found. The component makes one `NewSchoolStudent` model and draws the
 * page that the model names, taken from `PAGES`. The form page writes each change through the
 * model and submits it. The three result pages share `Answers`, which goes back to the form or
 * lets the model finish and close the dialog. Escape and the question about unsaved work are tied
 * to the dialog by effects.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useRef, useState } from "react";
import type { SchoolStudent } from "../../../core/records/class_students";
import { withScreenTracking } from "../../../core/tracking/tracking_context";
import { getStudentNameString } from "../../../core/utils/student_name";
import { Button } from "../../../design/core/button";
import { CircularProgress } from "../../../design/core/circular_progress";
import { DialogActions, DialogContent, DialogTitle } from "../../../design/core/dialog";
import { Form } from "../../../design/core/form";
import { IconButton } from "../../../design/core/icon_button";
import { Radio, RadioGroup } from "../../../design/core/radio";
import { TextField, type TextFieldProps } from "../../../design/core/text_field";
import type { Tracked } from "../../../design/core/tracked";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import { Hide } from "../../../design/icons/hide";
import { Show } from "../../../design/icons/show";
import { t, useText } from "../../../strings";
import { NEW_STUDENT, NewSchoolStudent, type FoundStudent } from "./new_school_student";
import styles from "./new_school_student_dialog.module.css";
import { readForm, type AccountType, type StudentForm } from "./student_form";

interface NewSchoolStudentDialogProps {
  dialog: OpenDialog<FoundStudent>;
  /**
   * The school that is searched for matches and in which a new student is made.
   */
  orgId: string;
  /**
   * Goes to the check of the form, which may depend on how the class signs in.
   */
  classSignInMode: string;
}

interface PageProps {
  model: NewSchoolStudent;
  dialog: OpenDialog<FoundStudent>;
}

export default observer(function NewSchoolStudentDialog(props: NewSchoolStudentDialogProps) {
  // Names the group from which the `t` calls of the pages take their texts.
  useText("addStudentsSchoolDirectory");
  const { dialog, orgId, classSignInMode } = props;
  // The initializer runs once, so the model and what was typed outlast each render. Props that
  // change later do not reach it.
  const [model] = useState(() => new NewSchoolStudent(dialog, orgId, classSignInMode));
  const isForm = model.page === "create_student_form";
  // Escape leaves from the form but does nothing on the result pages. The effect runs again when
  // `isForm` changes, or the handler would go on using the old value.
  useEffect(() => {
    // What was found waits for an answer.
    dialog.onEscape = () => isForm && void dialog.leave();
  }, [dialog, isForm, model]);
  // Passes a function, so that the form is judged when the dialog asks and not when the effect
  // ran. What `askWhile` returns becomes the effect's cleanup.
  useEffect(() => dialog.askWhile(() => model.holdsWork), [dialog, model]);
  // `PAGES` stands at the end of the module, after the components it wraps. That works because it
  // is read at render time, when the module has finished loading.
  const Page = PAGES[model.page];
  return <Page model={model} dialog={dialog} />;
});

/**
 * The page with the form. Which fields it has depends on the account type: "classcode" adds none,
 * "google" adds the email, and "password" adds the email and the password.
 */
const Description = observer(function Description({ model, dialog }: PageProps) {
  const { form, wrongField, showsPassword } = model;
  const { isBusy } = model.sending;
  const { accountType } = form;
  // Gives the effect below the form element, whose last child it scrolls to.
  const fields = useRef<HTMLFormElement>(null);
  // Relies on the added fields being the last children of the form: the email for "google", the
  // password for "password". An element placed after them would be scrolled to instead. With no
  // type chosen yet, nothing moves.
  useEffect(() => {
    // The fields that the method brings come into view with it.
    if (accountType)
      fields.current!.lastElementChild!.scrollIntoView({ block: "nearest", behavior: "smooth" });
  }, [accountType]);
  // The props that the text fields share. They are spread first, so a field can override them, as
  // the password does with `autoComplete`.
  const field = (name: keyof StudentForm): TextFieldProps => ({
    fullWidth: true,
    autoComplete: "off",
    value: form[name],
    // Goes through the model's action rather than writing to the form directly.
    onChange: ({ target }) => model.change(name, target.value),
  });
  // The submit button sits outside the form, among the dialog's actions, and reaches it by the id
  // "new-school-student". An account type of "" is given to the radios as undefined, so none is
  // chosen at first. While a request runs, the spinner takes the place of both buttons.
  return (
    <>
      <DialogTitle>{t("addStudentsSchoolDirectory:createNewStudent")}</DialogTitle>
      <DialogContent>
        <p className={styles.note}>{t("addStudentsSchoolDirectory:newStudentHelper")}</p>
        <Form ref={fields} id="new-school-student" className={styles.form} onSubmit={model.submit}>
          <TextField
            {...field("studentFirstName")}
            autoFocus
            label={t("addStudentsSchoolDirectory:studentFirstName")}
            placeholder={t("addStudentsSchoolDirectory:firstName")}
          />
          <TextField
            {...field("studentLastName")}
            label={t("addStudentsSchoolDirectory:studentLastName")}
            placeholder={t("addStudentsSchoolDirectory:lastName")}
          />
          <TextField
            {...field("studentId")}
            label={t("addStudentsSchoolDirectory:studentIDStar")}
            placeholder={t("addStudentsSchoolDirectory:studentIDPlaceholder")}
          />
          <RadioGroup<AccountType>
            label={t("addStudentsSchoolDirectory:loginTypeHelper")}
            value={accountType || undefined}
            onChange={(value) => model.change("accountType", value)}
          >
            <Radio value="classcode" label={t("addStudentsSchoolDirectory:classCode")} />
            <Radio value="password" label={t("addStudentsSchoolDirectory:email")} />
            <Radio value="google" label={t("addStudentsSchoolDirectory:googleAccount")} />
          </RadioGroup>
          {(accountType === "password" || accountType === "google") && (
            <TextField
              {...field("email")}
              inputMode="email"
              label={t("addStudentsSchoolDirectory:emailAddress")}
              placeholder={t("addStudentsSchoolDirectory:emailAddressPlaceholder")}
              error={wrongField === "email"}
              helperText={wrongField === "email" && t("addStudentsSchoolDirectory:enterValidEmail")}
            />
          )}
          {accountType === "password" && (
            <TextField
              {...field("password")}
              type={showsPassword ? "text" : "password"}
              autoComplete="new-password"
              label={t("addStudentsSchoolDirectory:studentPasswordImportant")}
              placeholder={t("addStudentsSchoolDirectory:studentPasswordPlaceholder")}
              error={wrongField === "password"}
              helperText={wrongField === "password" && t("addStudentsSchoolDirectory:passwordTooShort")}
              endAdornment={
                <IconButton aria-label="toggle password visibility" onClick={model.togglePassword}>
                  {showsPassword ? <Hide size={20} /> : <Show size={20} />}
                </IconButton>
              }
            />
          )}
        </Form>
      </DialogContent>
      <DialogActions>
        {isBusy ? (
          <CircularProgress aria-label="Loading" />
        ) : (
          <>
            <Button
              variant="outlined"
              testId=":cancel-create-new-student"
              instrument="canceledCreateNewStudent"
              onClick={() => dialog.dismiss()}
            >
              {t("addStudentsSchoolDirectory:cancel")}
            </Button>
            <Button
              type="submit"
              form="new-school-student"
              variant="contained"
              color="secondary"
              disabled={!model.canSubmit}
              testId=":submit-create-new-student"
              instrument="submittedNewStudent"
            >
              {t("addStudentsSchoolDirectory:createNewStudent")}
            </Button>
          </>
        )}
      </DialogActions>
    </>
  );
});

/** Whoever it is, by name, id and address. */
function Details({ name, id, email }: { name: string; id?: string; email?: string }) {
  return (
    <span className={styles.details}>
      <strong>{name}</strong>
      {id && <span>{t("addStudentsSchoolDirectory:studentIDWithValue", { studentID: id })}</span>}
      {email && <span>{email}</span>}
    </span>
  );
}

/**
 * Uses `readForm`, as the requests do, so the teacher confirms the values that will be sent and
 * not the raw text of the fields.
 */
const TypedDetails = observer(function TypedDetails({ form }: { form: StudentForm }) {
  const { studentFirstName, studentLastName, studentId, email } = readForm(form);
  return <Details name={`${studentFirstName} ${studentLastName}`} id={studentId} email={email} />;
});

/**
 * Shows the school's own record, which may differ from what was typed; the difference helps to
 * tell whether it is the same student.
 */
function MatchDetails({ student }: { student: SchoolStudent }) {
  const { org_person_id, email } = student;
  return <Details name={getStudentNameString(student)} id={org_person_id} email={email} />;
}

/**
 * What differs between the result pages: the tracking of both buttons and the wording of the
 * second. What the buttons do is the same for all three.
 */
interface AnswersProps {
  model: NewSchoolStudent;
  /**
   * Spread onto the button that returns to the form.
   */
  back: Tracked;
  /**
   * `text` is taken out before the rest is spread, because it is the button's content and not one
   * of its props.
   */
  finish: Tracked & { text: string };
}

/** Back to the form, or on with the student. */
const Answers = observer(function Answers({ model, back, finish: { text, ...finish } }: AnswersProps) {
  // `onClick` comes after the spread props, so they cannot replace it. The spinner removes both
  // buttons while the model is sending, which keeps a second press from creating the student
  // twice.
  return (
    <DialogActions>
      {model.sending.isBusy ? (
        <CircularProgress aria-label="Loading" />
      ) : (
        <>
          <Button variant="outlined" {...back} onClick={model.goBack}>
            {t("addStudentsSchoolDirectory:goBackEdit")}
          </Button>
          <Button variant="contained" color="secondary" {...finish} onClick={() => void model.finish()}>
            {text}
          </Button>
        </>
      )}
    </DialogActions>
  );
});

/**
 * Shown when the look-up brought nobody. `choice` is then `NEW_STUDENT`, so the second button
 * creates the student from the typed details above it.
 */
const NoMatch = observer(function NoMatch({ model }: PageProps) {
  return (
    <>
      <DialogTitle>{t("addStudentsSchoolDirectory:addNewStudentsToClass")}</DialogTitle>
      <DialogContent className={styles.found}>
        <p>{t("addStudentsSchoolDirectory:newStudentsWillbeAdded")}</p>
        <TypedDetails form={model.form} />
      </DialogContent>
      <Answers
        model={model}
        back={{
          testId: ":school-directory-back-and-edit-btn",
          instrument: "clickedGoBackAndEditFromNoMatch",
        }}
        finish={{
          testId: ":add-to-school-directory-class-btn",
          instrument: "clickedAddStudentToClassFromNoMatch",
          text: t("addStudentsSchoolDirectory:addToSchoolDirectoryClass"),
        }}
      />
    </>
  );
});

/**
 * Shown for an exact match. There is nothing to choose and no way to create a student from here:
 * the teacher takes this one or goes back to change the form.
 */
const SingleMatch = observer(function SingleMatch({ model }: PageProps) {
  // `matches[0]` is there because `#show` opens this page solely after putting the one student
  // into the list.
  return (
    <>
      <DialogTitle>{t("addStudentsSchoolDirectory:studentMatchFound")}</DialogTitle>
      <DialogContent className={styles.found}>
        <p>{t("addStudentsSchoolDirectory:foundMatchingSingleStudent")}</p>
        <MatchDetails student={model.matches[0]!} />
        <p className={styles.note}>{t("addStudentsSchoolDirectory:contactAdminToUpdateStudent")}</p>
      </DialogContent>
      <Answers
        model={model}
        back={{ testId: ":single-student-go-back-and-edit", instrument: "clickedGoBackAndEdit" }}
        finish={{
          testId: ":single-student-add-student-to-class",
          instrument: "clickedAddStudentToClass",
          text: t("addStudentsSchoolDirectory:addStudentToClass"),
        }}
      />
    </>
  );
});

/**
 * Shown for similar names. The first match is already chosen when the page opens, so pressing on
 * without a choice takes that student; a new one has to be picked on purpose.
 */
const NameMatch = observer(function NameMatch({ model }: PageProps) {
  const { matches, choice } = model;
  // The ids of the matches and `NEW_STUDENT` share one radio group, and `finish` tells them apart.
  // The event records which kind it was: `pickedMatchedStudent` is false for the last radio and
  // true for the others.
  return (
    <>
      <DialogTitle>{t("addStudentsSchoolDirectory:similarStudentsFound")}</DialogTitle>
      <DialogContent className={styles.found}>
        <RadioGroup
          label={t("addStudentsSchoolDirectory:addOneOfExistingStudents")}
          value={choice}
          onChange={model.chooseMatch}
        >
          {matches.map((student) => (
            <Radio
              key={student.person_id}
              value={student.person_id}
              label={<MatchDetails student={student} />}
            />
          ))}
          <Radio
            value={NEW_STUDENT}
            label={
              <span className={styles.details}>
                {t("addStudentsSchoolDirectory:createNewStudentInsteadOfMatchFound")}
                <TypedDetails form={model.form} />
              </span>
            }
          />
        </RadioGroup>
      </DialogContent>
      <Answers
        model={model}
        back={{
          testId: ":multiple-students-go-back-and-edit-student",
          instrument: "clickedGoBackAndEdit",
        }}
        finish={{
          testId: ":multiple-students-add-student-to-class",
          instrument: "clickedAddStudentToClass",
          eventProperties: { pickedMatchedStudent: choice !== NEW_STUDENT },
          text: t("addStudentsSchoolDirectory:addStudentToClass"),
        }}
      />
    </>
  );
});

/**
 * The keys are the page names of the model, so a new page needs an entry here. Wrapping happens
 * once, at module level: done during render it would make a new component each time, and React
 * would mount the page afresh and lose the focus. The form and the page without a match are
 * tracked as the same screen.
 */
const PAGES = {
  create_student_form: withScreenTracking("createNewStudent")(Description),
  no_match_found: withScreenTracking("createNewStudent")(NoMatch),
  single_match_found: withScreenTracking("singleStudentMatchFound")(SingleMatch),
  name_match_found: withScreenTracking("multipleStudentsMatchFound")(NameMatch),
};
