/*
 * Supplies the pages on which a student is edited, for a dialog to show among its own. The dialog
 * passes itself as the model: it knows the current page and how to return, while the editor in it
 * holds the student, the form and the saving. The page with the student's rows is the hub: a click
 * on a row opens that row's page, and the back functions decide whether leaving saves, asks or
 * simply returns. The pages with a single text field share one component, which looks up its
 * wording and rules by the page's name. The table at the end needs an entry for every EditorPage.
 */
import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { Show } from "../../../console/elements/show";
import type { DialogPage } from "../../../console/paged_dialog/paged_dialog";
import { accountStore } from "../../../core/account/account_store";
import { isMobileWebviewApp } from "../../../core/environment/environment";
import { Avatar } from "../../../design/core/avatar";
import { Button } from "../../../design/core/button";
import { Form } from "../../../design/core/form";
import { Link } from "../../../design/core/link";
import { List, ListItem, ListItemText } from "../../../design/core/list";
import { TextField } from "../../../design/core/text_field";
import { Right } from "../../../design/icons/right";
import { t } from "../../../strings";
import { StudentFamilyList } from "../../families/student_family_list";
import { IconChoice } from "../../pictures/icon_choice";
import { PhotoChoice } from "../../pictures/photo_choice";
import styles from "./editor_pages.module.css";
import { HomeLearningCode } from "./home_learning_code";
import { ManageClasses } from "./manage_classes";
import type { EditorPage, StudentEditor } from "./student_editor";
import { TEXT_PAGES, textField, type TextPage } from "./text_pages";

/** A dialog that shows these pages beside its own. */
interface EditsStudent {
  /**
   * A plain string, since the dialog has pages besides those of the editor. TextEditor therefore
   * tests it before use.
   */
  page: string;
  isBusy: boolean;
  readonly editor: StudentEditor;
  returnTo(page: EditorPage): void;
  returnAfterQuestion(page: EditorPage): Promise<void>;
}

interface PageProps {
  model: EditsStudent;
}

interface Row {
  page: EditorPage;
  name: string;
  value: ReactNode;
  /**
   * Left out means shown; only an explicit false hides the row.
   */
  isShown?: boolean;
  /**
   * Left out means read-only for a guest. An explicit value wins, so the roster rows with false
   * stay open to staff even then.
   */
  isReadOnly?: boolean;
}

/**
 * Builds the rows anew from the student on every render, in the order in which they appear.
 * Conditions are kept in the rows, and StudentInfo does the filtering.
 */
function rowsOf(editor: StudentEditor): Row[] {
  const { student, isAdministered, schoolId } = editor;
  const isStaff = accountStore.isAdmin();
  // Staff see these ids for any student and may edit them. Others see them read-only, and just for
  // an administered student whose integration matches: with "clever" the Clever row appears and
  // the ClassLink row doesn't.
  const rosterIds = (page: "editCleverIds" | "editClasslinkIds", name: string, provider: string): Row => ({
    page,
    name,
    value: TEXT_PAGES[page].read(student) || "None",
    isReadOnly: !isStaff,
    isShown: isStaff || (isAdministered && student.integration_type === provider),
  });
  // A missing list counts as empty and gives "(0)".
  const count = (list: unknown[] = []) => `(${list.length})`;
  const picture = <Avatar src={student.profile_photo_url} size={32} />;
  return [
    { page: "editStudentFirstName", name: t("studentEditor:firstName"), value: student.first_name },
    { page: "editStudentLastName", name: t("studentEditor:lastName"), value: student.last_name },
    { page: "editName", name: t("studentEditor:displayName"), value: student.display_name },
    { page: "editIcon", name: t("studentEditor:icon"), value: picture },
    { page: "editEmail", name: t("studentEditor:email"), value: student.email },
    {
      page: "changePassword",
      name: t("studentEditor:changeStudentPassword"),
      value: "",
      isShown: editor.canChangePassword,
    },
    {
      page: "editOrgId",
      name: t("studentEditor:studentId"),
      value: student.org_person_id,
      isShown: schoolId !== undefined,
    },
    rosterIds("editCleverIds", t("studentEditor:cleverIds"), "clever"),
    rosterIds("editClasslinkIds", t("studentEditor:classLinkIds"), "classlink"),
    {
      page: "manageClasses",
      name: t("studentEditor:manageClasses"),
      value: count(student.attends_ids),
      isShown: isAdministered && schoolId !== undefined,
    },
    {
      page: "editParents",
      name: t("studentEditor:familyMembers"),
      value: count(student.parents?.objects),
    },
    {
      page: "homeLearningCode",
      name: t("studentEditor:homeLearningStudentCode"),
      value: "",
      isShown: !isMobileWebviewApp() && !editor.isGuest,
    },
  ];
}

const StudentInfo = observer(function StudentInfo({ model: { editor } }: PageProps) {
  // A read-only row gets neither a click handler nor an arrow, so it doesn't look as if it led
  // anywhere.
  return (
    <Show loaded={editor.details}>
      {() => (
        <>
          {editor.isGuest && <p>{t("studentEditor:lookedAfterElsewhere")}</p>}
          <List className={styles.rows}>
            {rowsOf(editor)
              .filter(({ isShown }) => isShown !== false)
              .map(({ page, name, value, isReadOnly = editor.isGuest }) => (
                <ListItem key={page} onClick={isReadOnly ? undefined : () => editor.open(page)}>
                  <ListItemText primary={name} isWhole className={styles.name} />
                  <span dir="auto" className={styles.value}>
                    {value}
                  </span>
                  {!isReadOnly && <Right size={18} />}
                </ListItem>
              ))}
          </List>
        </>
      )}
    </Show>
  );
});

const TextEditor = observer(function TextEditor({ model }: PageProps) {
  const { editor } = model;
  const page = model.page as TextPage;
  // The cast above checks nothing, so this has to come before textField, which expects one of the
  // text pages.
  if (!(page in TEXT_PAGES)) return null;
  const { placeholder, undo: undoName, isOfRoster } = textField(page);
  // A roster field is locked only if this student is rostered too; the message under the field
  // then says why.
  const isFixed = isOfRoster && editor.isRostered;
  const { edited, holdsWork, change, undo } = editor.form;
  // Shown while there is neither a saved address nor a typed one, so it goes with the first
  // character.
  const asksForEmail = page === "editEmail" && !editor.student.email && !edited.text;
  // The key makes a new input for each page. Without it, going from one text page to another would
  // reuse the old one, and autoFocus, which acts on mounting, would not take effect again.
  return (
    <Form className={styles.form} onSubmit={editor.save}>
      <TextField
        key={page}
        fullWidth
        autoFocus
        autoComplete="off"
        type={page === "editEmail" ? "email" : "text"}
        inputMode={page === "editEmail" ? "email" : undefined}
        aria-label={placeholder}
        placeholder={placeholder}
        disabled={isFixed}
        value={edited.text}
        onChange={({ target }) => change({ text: target.value })}
      />
      {undoName && holdsWork && <Link onClick={undo}>{undoName}</Link>}
      {isFixed && <p>{t("studentEditor:thirdPartyRosteredMessage")}</p>}
      {asksForEmail && <p>{t("studentEditor:enterEmailInstructions")}</p>}
    </Form>
  );
});

/**
 * The keys are the names of the form's fields, used both to read and to change them, so they must
 * match the form. Their order is the order on screen.
 */
const PASSWORDS = { password: "Enter New Password", repeated: "Repeat New Password" };

const ChangePassword = observer(function ChangePassword({ model: { editor, isBusy } }: PageProps) {
  // Enter and the button both submit the form, so savePassword has a single way in.
  return (
    <Form className={styles.form} onSubmit={editor.savePassword}>
      {accountStore.currentRole === "teacher" && <p>{t("studentEditor:teacherNotificationMessage")}</p>}
      {Object.entries(PASSWORDS).map(([field, words]) => (
        <TextField
          key={words}
          fullWidth
          autoFocus={field === "password"}
          type="password"
          autoComplete="new-password"
          aria-label={words}
          placeholder={words}
          value={editor.form.edited[field as keyof typeof PASSWORDS]}
          onChange={({ target }) => editor.form.change({ [field]: target.value })}
        />
      ))}
      <Button type="submit" variant="contained" color="secondary" disabled={isBusy}>
        {t("studentEditor:changePassword")}
      </Button>
    </Form>
  );
});

const StudentIcon = observer(function StudentIcon({ model: { editor } }: PageProps) {
  // The choices carry ids, but the current one is given by its picture's address, because that is
  // what the student record holds.
  return (
    <Show loaded={editor.icons}>
      {(icons) => (
        <IconChoice
          label="Choose Student Icon"
          icons={editor.withPhoto(icons).map(({ icon_id, display_name, thumbnail_url }) => ({
            id: icon_id,
            name: display_name,
            url: thumbnail_url,
          }))}
          current={editor.student.profile_photo_url}
          onChoose={({ id }) => void editor.selectIcon(id)}
        />
      )}
    </Show>
  );
});

/**
 * Returns to the rows without saving anything; it serves the pages that have no typed text to
 * keep.
 */
const back = (model: EditsStudent) => model.returnTo("studentInfo");

const text = (title: string): DialogPage<EditsStudent> => ({
  title,
  Body: TextEditor,
  // Looks the rules up when the arrow is pressed, as one function serves all text pages. Where
  // Enter alone saves, the arrow drops the typed text; elsewhere it hands over to save and doesn't
  // change the page itself.
  back: (model) => {
    const { isSavedByEnterOnly } = textField(model.page as TextPage);
    if (isSavedByEnterOnly) back(model);
    else void model.editor.save();
  },
});

/** What a dialog adds to its own pages to edit a student. Back saves what one has typed. */
export const EDITOR_PAGES: Record<EditorPage, DialogPage<EditsStudent>> = {
  studentInfo: { title: "Edit Student", Body: StudentInfo },
  editName: text("Edit Name"),
  editStudentFirstName: text("Edit Student"),
  editStudentLastName: text("Edit Student"),
  editEmail: text("Edit Email"),
  editOrgId: text("Edit Student ID"),
  editCleverIds: text("Edit Student"),
  editClasslinkIds: text("Edit Student"),
  changePassword: {
    title: "Edit Student",
    Body: ChangePassword,
    // Not saved, as somebody may have thought better of it, and not dropped, as the arrow saves everything else.
    back: (model) =>
      model.editor.isPasswordTyped ? void model.returnAfterQuestion("studentInfo") : back(model),
  },
  editIcon: {
    title: "Edit Icon",
    Body: StudentIcon,
    back,
    // Needs no observer: the editor is used on a click and not while rendering. The footer of the
    // photo page is one, since its button depends on isBusy and on the photo's data.
    Footer: ({ model: { editor } }) => (
      <Button variant="outlined" color="primary" onClick={() => editor.open("takePhoto")}>
        Use Photo
      </Button>
    ),
  },
  takePhoto: {
    title: "Edit Icon",
    // A failure goes straight to the rows, past the icon page, whereas the arrow goes back one
    // step to the icons.
    Body: ({ model }) => <PhotoChoice photo={model.editor.photo} onFailure={() => back(model)} />,
    back: (model) => model.returnTo("editIcon"),
    Footer: observer(({ model: { editor, isBusy } }: PageProps) => (
      <Button
        variant="contained"
        color="secondary"
        disabled={isBusy || !editor.photo.data}
        onClick={() => void editor.uploadPhoto()}
      >
        Set Icon
      </Button>
    )),
  },
  manageClasses: {
    title: "Edit Student",
    Body: ({ model }) => <ManageClasses editor={model.editor} />,
    back,
  },
  editParents: {
    title: "Edit Family Members",
    back,
    Body: ({ model: { editor } }) => (
      <StudentFamilyList student={editor.student} place={editor.placeParams} />
    ),
  },
  homeLearningCode: {
    // A function, unlike the fixed titles, because it contains the name of the student being
    // edited.
    title: ({ editor }) => `${editor.student.display_name}'s Home Learning Code`,
    Body: ({ model }) => <HomeLearningCode student={model.editor.student} />,
    back,
  },
};
