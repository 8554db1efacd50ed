/*
 * Compares two school records and merges them into one. The pair is loaded by both ids, clicks on
 * the values gather in `chosen`, and the chosen School ID decides which record survives. `merge`
 * then works out the record that goes, warns if a school account would lose its record, asks, and
 * posts the choices. The dialog closes with true only after the service has replied.
 */
import { Fragment, useState } from "react";
import { orTell } from "../../console/alerts/or_tell";
import { ModalHeader } from "../../console/elements/modal_header";
import { Show } from "../../console/elements/show";
import { CheckButton } from "../../console/elements/square_buttons";
import { get, post } from "../../core/api/request";
import type { ComparedSchool, SchoolMerge } from "../../core/records/school_records";
import { useLoaded } from "../../core/store/use_loaded";
import { ButtonBase } from "../../design/core/button_base";
import { DialogContent } from "../../design/core/dialog";
import { useOneAtATime } from "../../core/utils/one_at_a_time";
import { useWorkInDialog } from "../../design/dialogs/dialog_around";
import { ask, tell, withSpinner } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { t } from "../../strings";
import styles from "./school_records.module.css";

/**
 * One row per entry, in this order. `as const` keeps the field names literal, so that `Chosen` can
 * be built from them; each must be a field of the compared records.
 */
const CHOICES = [
  ["School ID", "school_record_id"],
  ["Name", "name"],
  ["City", "city"],
  ["State", "state"],
  ["Country", "country"],
  ["Zip", "zip"],
  ["Parent School Record", "parent_id"],
  ["External Id", "external_id"],
  ["National Id", "national_id"],
  ["Org Id", "org"],
  ["Closed", "is_closed"],
] as const;

/**
 * These are tested for truth, not for having been clicked: an empty city that was chosen still
 * keeps the button disabled. That is why "Closed", where false is a proper choice, couldn't simply
 * be added here.
 */
const NEEDED = ["school_record_id", "name", "city", "country"] as const;

/** What of either record was chosen. An empty text or "No" is a choice, too. */
export type Chosen = { [Field in (typeof CHOICES)[number][1]]?: ComparedSchool[Field] };

/**
 * Shown for comparison and never sent. The date is the one figure that has to be computed, from
 * seconds to the milliseconds of `Date`, so it handles a missing value itself; the others hand on
 * undefined, which draws nothing.
 */
const FIGURES: [title: string, draw: (school: ComparedSchool) => string | number | undefined][] = [
  [
    "Create Date",
    ({ create_date }) =>
      create_date === undefined ? "" : t("dates:angularMedium", { date: new Date(create_date * 1000) }),
  ],
  ["Monthly Items", (school) => school.approx_28d_items],
  ["All Time Items", (school) => school.approx_total_class_items],
  ["Active Classes", (school) => school.approx_num_active_classes],
  ["All Classes", (school) => school.approx_num_total_classes],
  ["All Students", (school) => school.approx_total_class_students],
  ["All Connected Family Accounts", (school) => school.approx_total_class_parents],
];

interface MergeDialogProps {
  dialog: OpenDialog<true>;
  schoolId: string;
  mergeSchoolId: string;
}

export default function MergeDialog({ dialog, schoolId, mergeSchoolId }: MergeDialogProps) {
  const loaded = useLoaded(() =>
    get<SchoolMerge>("/api/admin/get_school_merge", {
      school_id_a: schoolId,
      school_id_b: mergeSchoolId,
    }),
  );
  // Undefined means not chosen, whether a field was never clicked or was clicked twice. Choices
  // are kept as values and not as columns: if both records say "US", a click on either marks both,
  // and a second click on either takes it back.
  const [chosen, setChosen] = useState<Chosen>({});
  const { isBusy, run } = useOneAtATime();
  useWorkInDialog(isBusy);

  // Reached through a button that is enabled once the needed fields are chosen. They can only be
  // chosen from loaded records, so `master` is set and `loaded.value` is there.
  const merge = async () => {
    // These two are taken out because the service knows them by other names, `new_school_id` and
    // `parent_school_record`. The rest goes under its own names.
    const { school_record_id: master, parent_id, ...fields } = chosen;
    // The record that wasn't chosen. With "A" as `schoolId` and "B" as `mergeSchoolId`, choosing
    // "B" makes "A" the old one, and choosing "A" makes it "B".
    const old = master === schoolId ? mergeSchoolId : schoolId;
    // Worked out before the question, so that the loss is known while one can still say no.
    const lostAccount = accountWithoutRecord(loaded.value!, chosen);
    const warning = lostAccount
      ? ` Both have a school account: ${lostAccount} won't be in the directory any more.`
      : "";
    const message = `${old} becomes part of ${master}.${warning} This can't be undone.`;
    if (!(await ask({ title: "Merge these schools?", message, ok: "Merge", tone: "DANGER" }))) return;
    const reply = await run(() =>
      orTell(
        withSpinner(
          "Merging schools...",
          post<{ old_school: string; master_school: string }>("/api/admin/merge_schools", {
            new_school_id: master,
            old_school_id: old,
            ...fields,
            parent_school_record: parent_id,
          }),
        ),
      ),
    );
    // After a failure the dialog stays open with its choices, and one can try again.
    if (!reply) return;
    // Closed before the message, which isn't awaited: whoever opened the dialog gets the true at
    // once and not when the message is put away.
    dialog.close(true);
    void tell({
      title: "Schools Merged!",
      message: `${reply.old_school} merged into ${reply.master_school}`,
    });
  };

  return (
    <>
      <ModalHeader
        title="Merge Schools"
        endButton={
          <CheckButton
            disabled={isBusy || !NEEDED.every((name) => chosen[name])}
            onClick={() => void merge()}
          />
        }
      />
      <DialogContent className={styles.page}>
        <Show loaded={loaded}>
          {({ school_a, school_b }) => (
            <>
              <ul className={styles.hints}>
                <li>
                  Click the column of the value you want saved on the master school record for each editable
                  field below.
                </li>
                <li>School ID, Name, City, and Country must all be set.</li>
                <li>
                  If a field is unselected, the original value on the selected school record will be retained.
                </li>
                <li>Some non-editable, informational fields are included at the bottom for reference</li>
              </ul>
              <h3>Editable Fields</h3>
              <div className={styles.comparison}>
                {CHOICES.map(([title, name]) => (
                  <Fragment key={name}>
                    <span className={styles.title}>{title}</span>
                    {[school_a, school_b].map((school) => (
                      <Value
                        key={school.school_record_id}
                        title={title}
                        value={school[name]}
                        isChosen={chosen[name] === school[name]}
                        onChoose={() =>
                          setChosen({
                            ...chosen,
                            [name]: chosen[name] === school[name] ? undefined : school[name],
                          })
                        }
                      />
                    ))}
                  </Fragment>
                ))}
              </div>
              <h3>Informational Fields Only</h3>
              <div className={styles.comparison}>
                {FIGURES.map(([title, draw]) => (
                  <Fragment key={title}>
                    <span className={styles.title}>{title}</span>
                    <span className={styles.figure}>{draw(school_a)}</span>
                    <span className={styles.figure}>{draw(school_b)}</span>
                  </Fragment>
                ))}
              </div>
            </>
          )}
        </Show>
      </DialogContent>
    </>
  );
}

/** One record names one account, and the other school is then found by nobody who looks for it. */
function accountWithoutRecord({ school_a, school_b }: SchoolMerge, chosen: Chosen): string | undefined {
  // Falling through to the second record is right only because a School ID has been chosen by now.
  const master = school_a.school_record_id === chosen.school_record_id ? school_a : school_b;
  // Records without an account drop out, so one account or none can't clash.
  const accounts = [school_a.org, school_b.org].filter(Boolean);
  // `??` lets a chosen empty account stand, as that is a decision. Without a choice the surviving
  // record keeps its own account, and if it has none, the one of the other record counts as kept.
  const kept = chosen.org ?? (master.org || accounts[0]);
  // With accounts "x" and "y", the first record surviving and no account chosen, "x" is kept and
  // "y" is returned. If both name the same account, or just one has any and nothing was chosen,
  // the answer is undefined and no warning appears.
  return accounts.find((account) => account !== kept);
}

interface ValueProps {
  title: string;
  value: string | boolean;
  isChosen: boolean;
  onChoose: () => void;
}

/**
 * A toggle for one value of one record. It keeps no state: `aria-pressed` follows the choices of
 * the dialog.
 */
function Value({ title, value, isChosen, onChoose }: ValueProps) {
  // False becomes "No" and is thereby told apart from an empty text, which shows as a dash and is
  // announced as "empty", so the button always has something to click and a name.
  const words = typeof value === "string" ? value : value ? "Yes" : "No";
  return (
    <ButtonBase
      className={styles.value}
      aria-pressed={isChosen}
      aria-label={`${title}: ${words || "empty"}`}
      onClick={onChoose}
    >
      <span dir="auto">{words || "–"}</span>
    </ButtonBase>
  );
}
