/*
 * Draws the dialog for existing teachers: a page with two tabs and a footer whose buttons depend
 * on the tab. The components keep no state of their own. They read the model while rendering as
 * observers and hand clicks and typing back to its methods, which is how a change in the model
 * reaches the screen. The dialog creates the model once and passes it to PagedDialog together with
 * its only page.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { ActionRow } from "../../../console/elements/settings_rows";
import { ShortNames } from "../../../console/elements/short_names";
import { Show } from "../../../console/elements/show";
import { PagedDialog, type DialogPage } from "../../../console/paged_dialog/paged_dialog";
import type { PendingTeacher } from "../../../core/records/school_people";
import { wholeName } from "../../../core/shared/names";
import { Button } from "../../../design/core/button";
import { Link } from "../../../design/core/link";
import { Tab, Tabs } from "../../../design/core/tabs";
import { TextField } from "../../../design/core/text_field";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import styles from "../people.module.css";
import { ExistingTeachers, type ExistingTeachersTab } from "./existing_teachers";

type Props = { model: ExistingTeachers };

const Pending = observer(function Pending({ model }: Props) {
  const { pending, shown, hasHidden, showsHidden } = model;
  // The model creates the list when this tab is opened, so before that there is nothing to draw.
  if (!pending) return null;
  // Nothing counts as empty for Show, because this body has its own text for that case and must
  // still offer the link when all the teachers are hidden.
  return (
    <Show loaded={pending} isEmpty={() => false}>
      {() => (
        <>
          {shown.length ? (
            <>
              <p>These teachers have indicated that they teach at your school.</p>
              <p>Add them below to manage their accounts with your school.</p>
            </>
          ) : (
            <p>There are no pending teachers to add.</p>
          )}
          {hasHidden && !showsHidden && <Link onClick={model.showHidden}>Show Hidden Teachers</Link>}
          <ul>
            {shown.map((teacher) => (
              <TeacherRow key={teacher.person_id} model={model} teacher={teacher} />
            ))}
          </ul>
        </>
      )}
    </Show>
  );
});

const TeacherRow = observer(function TeacherRow({ model, teacher }: Props & { teacher: PendingTeacher }) {
  const { person_id, email, teaches } = teacher;
  const name = wholeName(teacher);
  // The inner name is that of the class and shadows the teacher's. A class "Blue" of grade 2
  // becomes "Blue (Grade: 2)".
  const classes = teaches.objects.map(({ name, grade_level }) => `${name} (Grade: ${grade_level})`);
  // While the model is busy the buttons of all rows are disabled, but only the row whose id it
  // works with shows progress. Hidden teachers have no Hide button, yet they can still be added.
  return (
    <ActionRow
      actions={
        <>
          <Button
            variant="contained"
            color="secondary"
            size="small"
            disabled={model.isDisabled}
            isBusy={model.busyWith === person_id}
            aria-label={`Add: ${name}`}
            onClick={() => void model.add([teacher])}
          >
            Add
          </Button>
          {!model.isHidden(teacher) && (
            <Button
              variant="outlined"
              size="small"
              disabled={model.isDisabled}
              aria-label={`Hide: ${name}`}
              onClick={() => void model.hide([teacher])}
            >
              Hide
            </Button>
          )}
        </>
      }
    >
      <span dir="auto">{name}</span>
      <small>Email: {email}</small>
      <small>
        {classes.length} {classes.length === 1 ? "Class" : "Classes"}:{" "}
        <ShortNames names={classes} most={1} title="Current Classes" />
      </small>
    </ActionRow>
  );
});

const ByEmail = observer(function ByEmail({ model }: Props) {
  const { domains, typed } = model;
  // Three domains read "a, b, and c", two read "a, and b", and one stands alone. With none the
  // value is undefined, which React prints as nothing, and the field below is disabled.
  const list = domains.length > 1 ? `${domains.slice(0, -1).join(", ")}, and ${domains.at(-1)}` : domains[0];
  return (
    <div className={styles.form}>
      <p>Add teachers with existing Kivora accounts by entering their email addresses below.</p>
      <p id="valid-domains">Enter one email per line. Valid email domains include: {list}</p>
      <TextField
        multiline
        fullWidth
        rows={4}
        maxRows={14}
        aria-label="Emails"
        aria-describedby="valid-domains"
        disabled={!domains.length}
        value={typed}
        onChange={({ target }) => model.type(target.value)}
      />
    </div>
  );
});

/**
 * Only the chosen tab's content is mounted. The typed addresses survive a switch because they are
 * kept in the model and not in the field.
 */
const TeachersPage = observer(function TeachersPage({ model }: Props) {
  return (
    <div className={styles.form}>
      <Tabs value={model.tab} onChange={model.openTab} fullWidth aria-label="Teachers">
        <Tab value="pendingTeachers" label="Pending Teachers" />
        <Tab value="bulkMerge" label="Add by Email" />
      </Tabs>
      {model.tab === "bulkMerge" ? <ByEmail model={model} /> : <Pending model={model} />}
    </div>
  );
});

const Footer = observer(function Footer({ model }: Props) {
  const { tab, isDisabled, shown, waiting } = model;
  if (tab === "bulkMerge") {
    return (
      <Button
        variant="contained"
        color="secondary"
        disabled={isDisabled}
        onClick={() => void model.findByEmail()}
      >
        Find Teachers
      </Button>
    );
  }
  // Hide All goes by the waiting teachers and Add All by those on show. Once hidden teachers are
  // revealed, Add All includes them, and it stays enabled even if nobody is waiting any more.
  return (
    <>
      <Button
        variant="outlined"
        disabled={isDisabled || !waiting.length}
        onClick={() => void model.hideAll()}
      >
        Hide All
      </Button>
      <Button
        variant="contained"
        color="secondary"
        disabled={isDisabled || !shown.length}
        onClick={() => void model.add(shown)}
      >
        Add All
      </Button>
    </>
  );
});

/**
 * The key has to match the page name that the model hands to its base class.
 */
const PAGES: Record<"teachers", DialogPage<ExistingTeachers>> = {
  teachers: { title: "Add Teachers to School", Body: TeachersPage, Footer },
};

interface ExistingTeachersDialogProps {
  dialog: OpenDialog;
  orgId: string;
  firstTab: ExistingTeachersTab;
}

export default function ExistingTeachersDialog({ dialog, orgId, firstTab }: ExistingTeachersDialogProps) {
  // The initializer keeps one model across renders; creating it in the body would lose the tab and
  // the typed text on each render. Props that change later have no effect on it.
  const [model] = useState(() => new ExistingTeachers(dialog, orgId, firstTab));
  return <PagedDialog model={model} pages={PAGES} />;
}
