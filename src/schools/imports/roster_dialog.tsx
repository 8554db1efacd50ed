/*
 * Draws the steps of a roster import, from choosing a file through its issues and a preview of the
 * classes to the confirmation, with a side step for class settings. One RosterImport holds the
 * state for all of them: the pages read from it and call it, and PAGES gives the title, body and
 * footer for each page name. Some pages rely on what the model has by then, as Preview needs a
 * class and Confirm a report.
 */
import { observer } from "mobx-react-lite";
import { useState, type ReactNode } from "react";
import { GDPR_CONSTANTS } from "../../console/constants/links";
import { PagedDialog, Waiting, type DialogPage } from "../../console/paged_dialog/paged_dialog";
import { inWords } from "../../core/shared/in_words";
import { Button } from "../../design/core/button";
import { Checkbox } from "../../design/core/checkbox";
import { joinClasses } from "../../design/core/join_classes";
import { Link } from "../../design/core/link";
import { Select } from "../../design/core/select";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { HelpLink } from "../dashboard/help_link";
import { SupportLink } from "../people/support_link";
import styles from "./imports.module.css";
import { ChooseFile, Lines, Summary } from "./parts";
import {
  RosterImport,
  SIGN_IN_MODES,
  STUDENT_EDITING,
  type Confirmation,
  type RosterOptions,
  type RosterPage,
} from "./roster_import";

const TEMPLATE = "/static/kv/xls/roster_template.xlsx";

type Props = { model: RosterImport };

/**
 * Gives "1 teacher" but "0 teachers" and "2 teachers". The plural is passed in where an added s
 * won't do, as for "classes".
 */
const counted = (count: number, one: string, several = `${one}s`) =>
  `${count} ${count === 1 ? one : several}`;

function Choose({ model }: Props) {
  // The words about a full roster are left out when the dialog was opened to add classes. The
  // steps are the same either way.
  return (
    <div className={styles.page}>
      {!model.options.addsClasses && (
        <>
          <p>
            Upload a full school roster of new classes, teachers and students. Only use this tool to add new
            classes.
          </p>
          <p>
            To update existing classes, use the <HelpLink to="bulkUpdateHelpLink">Bulk Update</HelpLink> tool.
          </p>
        </>
      )}
      <ol className={styles.steps}>
        <li>
          Copy the <Link href={TEMPLATE}>Google Sheets template</Link> or download the{" "}
          <Link href={TEMPLATE}>Microsoft Excel template</Link>. You must use Kivora's roster template.
        </li>
        <li>
          Follow the step by step instructions <HelpLink to="classRostersHelpLink">here</HelpLink> to build
          your class rosters.
        </li>
        <li>Save your class roster data as a CSV file.</li>
        <li>Import your class roster CSV below.</li>
      </ol>
    </div>
  );
}

const Issues = observer(function Issues({ model }: Props) {
  // Template errors go before all else: while there are any, neither data errors nor warnings are
  // listed. The all-clear depends on hasErrors, and so does the Preview button in IssuesFooter, so
  // the two appear together. The summary needs a report and is left out without one.
  const { csvErrors, dataErrors, warnings, report, hasErrors } = model;
  return (
    <div className={styles.page}>
      {report && (
        <>
          <h3>Summary</h3>
          <Summary
            columns={{
              Classes: [`${report.new_classes} new`],
              Teachers: [`${report.new_teachers} new`, `${report.existing_teachers} existing`],
              Students: [`${report.new_students} new`, `${report.existing_students} existing`],
            }}
          />
        </>
      )}
      {hasErrors ? (
        <>
          <h3>{csvErrors.length ? "Template Errors" : "Data Errors"}</h3>
          <Lines lines={csvErrors.length ? csvErrors : dataErrors} />
        </>
      ) : (
        <p>No roster data errors! Click Preview to confirm rosters are correct.</p>
      )}
      {!csvErrors.length && warnings.size > 0 && (
        <>
          <h3>Data Warnings</h3>
          <Lines lines={[...warnings.values()]} />
        </>
      )}
    </div>
  );
});

const IssuesFooter = observer(function IssuesFooter({ model }: Props) {
  // Both labels of the first button call restart. With errors it is the only button, so the way on
  // is a new file.
  return (
    <div className={styles.actions}>
      <Button color="primary" onClick={() => model.restart()}>
        {model.hasErrors ? "Fix CSV & Try Again" : "< Back"}
      </Button>
      {!model.hasErrors && (
        <Button variant="contained" onClick={() => model.showClasses()}>
          {"Preview >"}
        </Button>
      )}
    </div>
  );
});

const Preview = observer(function Preview({ model }: Props) {
  // Here shown must be the index of a class, so this page can't be drawn for an empty list. Both
  // turning buttons stay enabled on the first and last class, which leaves it to the model's turn
  // to keep the index in range.
  const { class_id, class_name, teachers, students, student_sign_in_mode } = model.classes[model.shown]!;
  // Warnings are kept by class id, so the one for this class can stand above its name, while
  // Issues lists them all together.
  const warning = model.warnings.get(class_id);
  // Teachers and students are sorted as copies with toSorted, because sort would reorder the
  // model's own arrays in the middle of drawing. Students have their place as key, since two of
  // them can share a name.
  return (
    <div className={joinClasses(styles.page, styles.preview)}>
      <div className={styles.turner}>
        <Button aria-label="Previous class" color="primary" onClick={() => model.turn(-1)}>
          {"<<"}
        </Button>
        <div>
          {warning && <p>{warning}</p>}
          <h3>
            <bdi>{class_name}</bdi> ({counted(students.length, "student")})
          </h3>
        </div>
        <Button aria-label="Next class" color="primary" onClick={() => model.turn(1)}>
          {">>"}
        </Button>
      </div>
      <p dir="auto">Teachers: {teachers.toSorted((one, other) => one.localeCompare(other)).join(", ")}</p>
      <p>Sign in Mode: {inWords(student_sign_in_mode)}</p>
      <ul className={styles.students}>
        {students
          .toSorted((one, other) => one.name.localeCompare(other.name))
          .map(({ name, status }, index) => (
            <li key={index}>
              <span dir="auto">{name}</span>
              <small>{status}</small>
            </li>
          ))}
      </ul>
    </div>
  );
});

/**
 * This needs no observer, as it only calls the model and reads none of its state.
 */
const PreviewFooter = ({ model }: Props) => (
  <div className={styles.actions}>
    <Button color="primary" onClick={() => model.returnTo("issues")}>
      {"< Back"}
    </Button>
    <Button variant="contained" onClick={() => model.askToConfirm()}>
      {"Finish Import >"}
    </Button>
  </div>
);

const Confirm = observer(function Confirm({ model }: Props) {
  // There has to be a report by now, as its counts make up the text of the second checkbox.
  const { new_classes, new_teachers, new_students } = model.report!;
  // A count of 0 leaves false here, which is filtered out below. With 2 classes, 0 teachers and 1
  // student the label is "Create 2 classes, 1 student".
  const parts = [
    new_classes > 0 && counted(new_classes, "class", "classes"),
    new_teachers > 0 && counted(new_teachers, "teacher"),
    new_students > 0 && counted(new_students, "student"),
  ];
  // The ticks live in the model, so they don't depend on this page staying mounted, and the
  // footer, which is drawn apart from it, can go by the same model.
  const row = (what: Confirmation, label: ReactNode) => (
    <Checkbox
      label={label}
      checked={model.confirmed[what]}
      onChange={(_, isOn) => model.confirm(what, isOn)}
    />
  );
  return (
    <div className={styles.page}>
      <h3>Your import is ready to start!</h3>
      <p>Please click to confirm the following:</p>
      <div className={styles.confirmations}>
        <div>
          {row("validation", "I have reviewed all my classes and they look correct")}
          <small>
            (If not, please stop and contact <SupportLink /> for help.)
          </small>
        </div>
        {row("create", `Create ${parts.filter(Boolean).join(", ")}`)}
        {model.needsParentalConsent && (
          <div>
            {row("parental_consent", GDPR_CONSTANTS.PARENTAL_CONSENT_TEXT_PART1)}{" "}
            <Link href={GDPR_CONSTANTS.PARENTAL_CONSENT_URL} target="_blank">
              {GDPR_CONSTANTS.PARENTAL_CONSENT_TEXT_PART2}
            </Link>
          </div>
        )}
        {row("email", "Email all teachers with sign in instructions (optional)")}
      </div>
      <p>
        <Link onClick={() => model.customize()}>Customize Class Settings</Link>
      </p>
    </div>
  );
});

const ConfirmFooter = observer(function ConfirmFooter({ model }: Props) {
  const isOne = model.report!.new_classes === 1;
  // The button waits for mayCreate and is off while the model is busy, so a second click can't
  // start another import during the first.
  return (
    <div className={styles.actions}>
      <Button color="primary" onClick={() => model.showClasses()}>
        {"< Back"}
      </Button>
      <Button
        variant="contained"
        color="secondary"
        disabled={!model.mayCreate || model.isBusy}
        onClick={() => void model.create()}
      >
        Create {model.report!.new_classes} {isOne ? "Class" : "Classes"}
      </Button>
    </div>
  );
});

const ClassSettings = observer(function ClassSettings({ model }: Props) {
  // Both fields show the model's draft. Each hands choose only its own setting, and the footer
  // decides between saving and leaving.
  const { student_sign_in_mode, student_editing_enabled } = model.draft;
  // Object.entries widens the keys to plain strings. The cast gives them their names back, so the
  // mode that comes from the Select fits what choose takes.
  const modes = Object.entries(SIGN_IN_MODES) as [keyof typeof SIGN_IN_MODES, string][];
  return (
    <div className={styles.page}>
      <Select
        fullWidth
        label="Student sign in mode"
        options={modes.map(([value, label]) => ({ value, label }))}
        value={student_sign_in_mode}
        onChange={(mode) => model.choose({ student_sign_in_mode: mode })}
      />
      <Select
        fullWidth
        label="Students can edit their own posts"
        options={STUDENT_EDITING.map((value) => ({ value, label: value }))}
        value={student_editing_enabled}
        onChange={(editing) => model.choose({ student_editing_enabled: editing })}
      />
    </div>
  );
});

const ClassSettingsFooter = ({ model }: Props) => (
  <div className={styles.actions}>
    <Button color="primary" onClick={() => void model.leaveChoices()}>
      {"< Back"}
    </Button>
    <Button variant="contained" onClick={() => model.saveChoices()}>
      {"Save >"}
    </Button>
  </div>
);

/**
 * The Record makes the compiler ask for an entry for each page name of the model, so a new step
 * can't be left without a page. A title is a function where it depends on the model's state.
 */
const PAGES: Record<RosterPage, DialogPage<RosterImport>> = {
  import: {
    title: ({ options }) => (options.addsClasses ? "Add New Classes" : "Set Up School Roster"),
    Body: Choose,
    // Choosing a file is itself the step onwards, so there is no separate button for it.
    Footer: ({ model }) => <ChooseFile onChoose={(file) => void model.addFile(file)} />,
  },
  processing: { title: "Processing", Body: () => <Waiting>Processing...</Waiting> },
  issues: { title: "Import Status", Body: Issues, Footer: IssuesFooter },
  preview: {
    // The index counts from 0 and the title from 1, so the first of 12 classes reads "1 / 12".
    title: ({ shown, classes }) => `Class Preview (${shown + 1} / ${classes.length})`,
    Body: Preview,
    Footer: PreviewFooter,
  },
  final_confirmation: { title: "Final Confirmation", Body: Confirm, Footer: ConfirmFooter },
  default_class_settings: {
    title: "Customize Class Settings",
    Body: ClassSettings,
    Footer: ClassSettingsFooter,
  },
};

interface RosterDialogProps extends RosterOptions {
  dialog: OpenDialog;
}

/**
 * What is left of the props after dialog is taken out goes to the model as its options.
 */
export default function RosterDialog({ dialog, ...options }: RosterDialogProps) {
  // The function given to useState runs only on the first render, so one import lasts as long as
  // the dialog is mounted. Made anew on each render, it would lose the chosen file and the ticks.
  // Options that change later don't reach it.
  const [model] = useState(() => new RosterImport(dialog, options));
  return <PagedDialog model={model} pages={PAGES} />;
}
