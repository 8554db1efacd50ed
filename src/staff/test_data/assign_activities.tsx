/*
 * Takes a class through two steps: a form that says which activities it is to get, then a summary
 * of what the service found for it, with the button that assigns them. What is typed lives in one
 * form object, and `checked` decides which step is drawn: verify fills it once findFault has
 * passed the form, and editOptions empties it. In the second step the class and skill IDs come
 * from the reply, while dates, count and statuses still come from the form. Folders can be ticked
 * only there, because their names arrive with the reply.
 */
import { useState } from "react";
import { get, post } from "../../core/api/request";
import { MOST_ACTIVITIES, type CheckedAssignment } from "../../core/records/test_data";
import { Button } from "../../design/core/button";
import { Checkbox } from "../../design/core/checkbox";
import { TextField } from "../../design/core/text_field";
import { flash, tell } from "../../design/dialogs/ask";
import { dropSecondPress } from "../../design/gestures/second_press";
import { KeyboardDatePicker } from "../../design/inputs/date_pickers";
import { useText } from "../../strings";
import { TextBox, ToolForm, useWait } from "../frame/tool_form";
import { dayInSeconds, findFault, STATUSES, type AssignmentForm } from "./assignment";
import { Fact, Names } from "./facts";
import { IdsBox } from "./ids_box";
import styles from "./test_data.module.css";

const FLASH_MS = 1500;

/**
 * The count is kept as typed text, so that an emptied box can stay empty. findFault reads it as
 * Number("") = 0 and refuses it.
 */
const EMPTY: AssignmentForm = {
  classId: "",
  start: null,
  end: null,
  count: "",
  skillIds: "",
  statuses: [],
};

/** Gives a class activities of the community's library, with answers to them. */
export function AssignActivities() {
  const t = useText();
  const [form, setForm] = useState(EMPTY);
  // Undefined while the form is being filled in. Once set, it is both the sign to draw the summary
  // and the data for it.
  const [checked, setChecked] = useState<CheckedAssignment>();
  const [folders, setFolders] = useState<readonly string[]>([]);
  const { isBusy, wait } = useWait();
  const { classId, start, end, count, skillIds, statuses } = form;
  // Lays the changes over the form of this render. Fields that change together must go into one
  // call, as a second call would start from the same old form and undo the first.
  const change = (changes: Partial<AssignmentForm>) => setForm({ ...form, ...changes });

  const verify = async () => {
    // Comes before the request, so that the service is asked only about a form with a class, both
    // dates, a count in range and at least one status.
    const fault = findFault(form);
    if (fault) return tell({ title: fault });
    const params = { class_id: classId, skill_ids: skillIds };
    const reply = await wait(get<CheckedAssignment>("/api/admin/tool/assign_prompts", params));
    // Without a reply the form stays as it was and can be sent again.
    if (!reply) return;
    setChecked(reply);
    // The next button may come up under the pointer.
    dropSecondPress();
  };

  const editOptions = () => {
    // Only the reply and the folder ticks go, since the ticks belong to the class that was
    // checked. The form itself is untouched and comes back filled in.
    setChecked(undefined);
    setFolders([]);
  };

  const assign = async ({ class: { class_id }, skills }: CheckedAssignment) => {
    // The `!` on the dates leans on findFault, which refuses a form without them. Both are cut to
    // the beginning of their day, the end date too. Without ticked folders tag_ids is left
    // undefined instead of being an empty text.
    const done = await wait(
      post("/api/admin/tool/assign_prompts", {
        class_id,
        start_date: dayInSeconds(start!),
        end_date: dayInSeconds(end!),
        statuses: chosen.map(({ value }) => value).join("\n"),
        num_prompts: Number(count),
        skill_ids: skills?.map(({ skill_id }) => skill_id).join(","),
        tag_ids: folders.length ? folders.join(",") : undefined,
      }),
    );
    if (!done) return;
    // The summary and its button go before the message is shown, so the same assignment isn't
    // offered again meanwhile.
    editOptions();
    await flash("Activities successfully assigned", FLASH_MS);
  };

  // Filtering STATUSES, not the ticks, keeps its order: ticking "approved" and then "draft" still
  // gives draft, approved. The request and the summary both use this list.
  const chosen = STATUSES.filter(({ value }) => statuses.includes(value));
  const dateOf = (date: Date | null) => t("dates:angularMediumDate", { date });

  if (checked) {
    return (
      <>
        <dl className={styles.facts}>
          <Fact title={`Class: ${checked.class.name}`}>{checked.class.class_id}</Fact>
          <Fact title="Activities">
            {count} activities from {dateOf(start)} to {dateOf(end)}
          </Fact>
          <Fact title="Statuses:">
            {chosen.map(({ value, label }) => (
              <span key={value}>{label}</span>
            ))}
          </Fact>
          <Fact title="Skills:">
            <Names of={checked.skills} kind="skills" />
          </Fact>
          <Fact title="Folders:">
            {!checked.tags.length && "No folders in this class"}
            {checked.tags.map(({ tag_id, name }) => (
              <Checkbox
                key={tag_id}
                label={name}
                checked={folders.includes(tag_id)}
                onChange={(_, isOn) =>
                  setFolders(isOn ? [...folders, tag_id] : folders.filter((id) => id !== tag_id))
                }
              />
            ))}
          </Fact>
        </dl>
        <ToolForm button="Assign Prompts" run={() => assign(checked)} isBusy={isBusy}>
          <Button variant="outlined" disabled={isBusy} onClick={editOptions}>
            Edit Options
          </Button>
        </ToolForm>
      </>
    );
  }
  return (
    <>
      <p>
        Assigns activities from the community library randomly in the given date range and adds responses
        randomly in the list of statuses specified. Skills and folders are also randomly chosen from those
        provided.
      </p>
      <ToolForm button="Verify" run={verify} isBusy={isBusy}>
        <TextBox label="Class ID" value={classId} onChange={(typed) => change({ classId: typed })} />
        <KeyboardDatePicker
          fullWidth
          disableFuture
          label="Start Date"
          value={start}
          maxDate={end}
          onChange={(date) => change({ start: date })}
        />
        <KeyboardDatePicker
          fullWidth
          disableFuture
          label="End Date"
          value={end}
          minDate={start}
          onChange={(date) => change({ end: date })}
        />
        <TextField
          fullWidth
          type="number"
          min={1}
          max={MOST_ACTIVITIES}
          label={`Number of Prompts to Assign (no more than ${MOST_ACTIVITIES})`}
          value={count}
          onChange={({ target }) => change({ count: target.value })}
        />
        <IdsBox of="skills" value={skillIds} onChange={(typed) => change({ skillIds: typed })} />
        <fieldset className={styles.choices}>
          <legend>Response Status:</legend>
          {STATUSES.map(({ value, label }) => (
            <Checkbox
              key={value}
              label={label}
              checked={statuses.includes(value)}
              onChange={(_, isOn) =>
                change({ statuses: isOn ? [...statuses, value] : statuses.filter((one) => one !== value) })
              }
            />
          ))}
        </fieldset>
      </ToolForm>
    </>
  );
}
