/*
 * Draws the pages by which a class gets its first students: a question about accounts, one about
 * devices, a column of name fields and a page for a pasted list. The pages keep no answers of
 * their own. They read a FirstStudents model and call its methods, and the table of pages ties
 * each page name of that model to a body, a title and its buttons. "Yes" and both answers about
 * devices hand a sign-in mode to the model, while "No" only leads on to the second question.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useRef } from "react";
import { ImageTextButton } from "../../../console/elements/image_text_button";
import { CheckButton } from "../../../console/elements/square_buttons";
import { pagedDialog, WaitingPage, type DialogPage } from "../../../console/paged_dialog/paged_dialog";
import { ClassSignInMode } from "../../../core/records/enums";
import { Link } from "../../../design/core/link";
import { TextField } from "../../../design/core/text_field";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import { IMAGE_PATHS } from "../../../design/pictures/image_paths";
import { listPasted, PastedNames } from "../pasted_names";
import { FirstStudents } from "./first_students";
import styles from "./first_students_dialog.module.css";

const TITLE = "Add Students to Class";

/**
 * "No" can't settle the mode yet: class codes come in two modes, and only the question about
 * devices tells which one is meant.
 */
function SignInQuestion({ model }: { model: FirstStudents }) {
  return (
    <div className={styles.question}>
      <p>Do you want students to sign in to Kivora using their Google account or email address?</p>
      <div className={styles.answers}>
        <ImageTextButton
          text="Yes"
          image={IMAGE_PATHS.email_sign_in}
          onClick={() => void model.choose(ClassSignInMode.ACCOUNT_SIGN_IN)}
        />
        <ImageTextButton
          text="No"
          image={IMAGE_PATHS.no_email_sign_in}
          onClick={() => model.open("class_code")}
        />
      </div>
    </div>
  );
}

function DeviceQuestion({ model }: { model: FirstStudents }) {
  return (
    <div className={styles.question}>
      <p>Most often, do your students share devices or do they have their own device?</p>
      <div className={styles.answers}>
        <ImageTextButton
          text="Shared Devices"
          image={IMAGE_PATHS.shared_devices}
          onClick={() => void model.choose(ClassSignInMode.CLASS_CODE_SHARED_DEVICE)}
        />
        <ImageTextButton
          text="1:1 Devices"
          image={IMAGE_PATHS.one_to_one_devices}
          onClick={() => void model.choose(ClassSignInMode.CLASS_CODE_SINGLE_DEVICE)}
        />
      </div>
    </div>
  );
}

/**
 * A single row shows the word Skip, two or more show the check button. Both call the same add, so
 * add is also reached with a lone row.
 */
const AddOrSkip = observer(function AddOrSkip({ model }: { model: FirstStudents }) {
  return model.rows.length > 1 ? (
    <CheckButton onClick={() => void model.add()} />
  ) : (
    <Link onClick={() => void model.add()}>Skip</Link>
  );
});

const Names = observer(function Names({ model }: { model: FirstStudents }) {
  const list = useRef<HTMLDivElement>(null);
  // Read from the page at each call, so that rows which came after the last look are found too, in
  // the order they are drawn. It may only be called from effects and events, when the list is
  // mounted.
  const fields = () => [...list.current!.querySelectorAll("input")];
  // Runs once, on mounting. Without the empty list the focus would jump to the last field after
  // every render, also while somebody types in an earlier one.
  useEffect(() => fields().at(-1)?.focus(), []);
  return (
    <div ref={list} className={styles.names}>
      {model.rows.map((row, index) => (
        <TextField
          key={row.id}
          id={`studentName-${index}`}
          fullWidth
          autoComplete="off"
          aria-label="Student name"
          placeholder="Add student name"
          inputClassName={styles.name}
          value={row.name}
          onChange={({ target }) => model.type(row, target.value)}
          onBlur={() => model.leaveRow(row)}
          onPaste={listPasted((list) => model.openPasting(list))}
          onKeyDown={(event) => {
            // Enter goes one field down instead of doing what the browser would do with it. With
            // three fields, Enter in the second focuses the third, and in the third nothing moves,
            // as there is no field at index 3.
            if (event.key !== "Enter") return;
            event.preventDefault();
            fields()[index + 1]?.focus();
          }}
        />
      ))}
      <Link onClick={() => model.openPasting()}>Paste a list of student names</Link>
      <p className={styles.hint}>You can always add more later.</p>
    </div>
  );
});

type Page = DialogPage<FirstStudents>;

/**
 * The record is keyed by the model's page type, so a page added there doesn't compile until it has
 * an entry here.
 */
const PAGES: Record<FirstStudents["page"], Page> = {
  loading: { title: TITLE, Body: WaitingPage },
  sign_up: { title: TITLE, Body: SignInQuestion },
  class_code: { title: TITLE, Body: DeviceQuestion, back: (model) => model.open("sign_up") },
  add_students: {
    title: TITLE,
    Body: Names,
    EndButton: AddOrSkip,
    back: (model) => model.open("class_code"),
    isFirst: (model) => model.isBegun,
  },
  bulk_students: {
    title: TITLE,
    back: (model) => void model.leavePasting(),
    Body: observer(({ model }: { model: FirstStudents }) => (
      <PastedNames value={model.pastedNames} onChange={(names) => model.paste(names)} />
    )),
    EndButton: ({ model }) => <CheckButton onClick={() => model.takePasted()} />,
  },
};

/**
 * The class id and the dialog end in the model's constructor; the pages are given the model alone.
 */
export default pagedDialog(
  PAGES,
  ({ dialog, classId }: { dialog: OpenDialog<ClassSignInMode>; classId: string }) =>
    new FirstStudents(dialog, classId),
);
