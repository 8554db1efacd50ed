/*
 * Shows two students side by side, with a third column for what the merged one will have, and
 * posts the merge after a confirmation. One MergeChoices object, made for the dialog, links the
 * parts: the radio buttons change it, the third column is drawn from it, and its params go into
 * the request. Classes and parents offer no choice and are joined instead.
 */
import { observer } from "mobx-react-lite";
import { Fragment, useState, type ReactNode } from "react";
import { orTell } from "../../../console/alerts/or_tell";
import { ModalHeader } from "../../../console/elements/modal_header";
import { ShortNames } from "../../../console/elements/short_names";
import { CheckButton } from "../../../console/elements/square_buttons";
import { Waiting } from "../../../console/paged_dialog/paged_dialog";
import { post } from "../../../core/api/request";
import { Avatar } from "../../../design/core/avatar";
import { DialogContent } from "../../../design/core/dialog";
import { Radio } from "../../../design/core/radio";
import { useOneAtATime } from "../../../core/utils/one_at_a_time";
import { ask, flash } from "../../../design/dialogs/ask";
import { useWorkInDialog } from "../../../design/dialogs/dialog_around";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import {
  CHOICES,
  classesOf,
  familyOf,
  MergeChoices,
  union,
  type Choice,
  type Pair,
  type Place,
} from "./merge_choices";
import styles from "./merge_students_dialog.module.css";

const MOST_NAMES = 3;
const COLUMNS = ["Student 1", "Student 2", "Merged Student"] as const;
/** As one reads them: lists have no choice, since they are joined. */
const ROWS = ["display_name", "profile_photo_url", "email", "Classes", "Parents", "org_person_id"] as const;

interface MergeStudentsDialogProps {
  dialog: OpenDialog<boolean>;
  /** The first one stays. */
  students: Pair;
  /** On the pages of a school. */
  orgId?: string;
}

/** Two accounts of one child become one. Closes with true when the service has begun. */
export default observer(function MergeStudentsDialog(props: MergeStudentsDialogProps) {
  const { dialog, students, orgId } = props;
  // Made once, by the function given to useState. Made anew in each render, the choices would fall
  // back to where they started.
  const [choices] = useState(() => new MergeChoices(students));
  const { isBusy, run } = useOneAtATime();
  useWorkInDialog(isBusy);
  const merge = async () => {
    const isSure = await ask({
      message: "Student 1 and Student 2 will be merged. THIS CANNOT BE UNDONE.",
      ok: "Merge",
      tone: "NEUTRAL",
    });
    if (!isSure) return;
    // The params are computed only now, so they hold the choices as they stand after the
    // confirmation.
    const params = { org_id: orgId, ...choices.params };
    const isDone = await run(() => orTell(post("/api/person/student/merge_students", params)));
    // After a failure the dialog stays open, and the columns come back with the same choices,
    // since these are kept in the component's state and not in the radio buttons.
    if (!isDone) return;
    await flash("Starting student merge. It may take a few minutes for journals to combine.", 2000);
    // Comes after the awaited flash, so the dialog is still there while the note is shown.
    dialog.close(true);
  };
  return (
    <>
      <ModalHeader
        title="Merge Students"
        endButton={<CheckButton aria-label="Merge" disabled={isBusy} onClick={() => void merge()} />}
      />
      <DialogContent>
        {isBusy ? (
          <Waiting>Merging Students...</Waiting>
        ) : (
          <div className={styles.columns}>
            {COLUMNS.map((title) => (
              <h3 key={title}>{title}</h3>
            ))}
            {ROWS.map((row) =>
              row in CHOICES ? (
                <ChoiceRow key={row} choices={choices} name={row as Choice} />
              ) : (
                <ListRow
                  key={row}
                  title={row}
                  lists={students.map(row === "Classes" ? classesOf : familyOf)}
                />
              ),
            )}
          </div>
        )}
      </DialogContent>
    </>
  );
});

/**
 * Gives three cells or none, which keeps the rows in step with the three headings. Radio buttons
 * appear only if both students have a value. If one has it, MergeChoices already points to that
 * student, so the value is drawn plainly and the third cell shows the same.
 */
const ChoiceRow = observer(function ChoiceRow({ choices, name }: { choices: MergeChoices; name: Choice }) {
  if (!choices.isShown(name)) return null;
  // The default covers a missing value. With dir="auto" the browser takes the direction of each
  // text from its letters, so names in right-to-left scripts read properly.
  const draw = (value = "") =>
    name === "profile_photo_url" ? <Avatar src={value} size={56} /> : <span dir="auto">{value}</span>;
  return (
    <>
      {choices.students.map((student, place) => {
        // Made for both students, but where there is no choice the one without a value gets an
        // empty cell and not an empty picture.
        const value = draw(student[name]);
        return (
          <Cell key={student.person_id} title={CHOICES[name]}>
            {choices.isOpen(name) ? (
              <Radio
                name={`merged-${name}`}
                label={value}
                aria-label={`${CHOICES[name]}: ${COLUMNS[place]}`}
                checked={choices.chosen[name] === place}
                onChange={() => choices.choose(name, place as Place)}
              />
            ) : (
              student[name] && value
            )}
          </Cell>
        );
      })}
      <Cell title={CHOICES[name]}>{draw(choices.valueOf(name))}</Cell>
    </>
  );
});

/**
 * The union serves as the third column. With classes a, b and c, a the cells list a, b, then c, a,
 * then a, b, c. If neither student has an entry the row is left out, as in ChoiceRow.
 */
function ListRow({ title, lists }: { title: string; lists: { id: string; name: string }[][] }) {
  const all = union(lists);
  if (!all.length) return null;
  return [...lists, all].map((list, place) => (
    // oxlint-disable-next-line react/no-array-index-key -- the columns stay where they are
    <Fragment key={place}>
      <Cell title={title}>
        <ShortNames names={list.map(({ name }) => name)} most={MOST_NAMES} title={title} />
      </Cell>
    </Fragment>
  ));
}

/**
 * Each cell bears the title of its row, because only the columns have headings.
 */
function Cell({ title, children }: { title: string; children?: ReactNode }) {
  return (
    <div className={styles.cell}>
      <strong>{title}:</strong>
      <div>{children}</div>
    </div>
  );
}
