/*
 * Runs a scheduled task by hand and shows what the service reports about it. Choosing a type fills
 * the editor with that type's example parameters; starting posts the type together with the edited
 * text, and the debug messages of the reply land in the read-only field below.
 */
import { useState } from "react";
import { defineScreen, ScreenController } from "../../console/screen";
import { post } from "../../core/api/request";
import { Select } from "../../design/core/select";
import { TextField } from "../../design/core/text_field";
import { StaffPage, staffFrame } from "../frame/staff_page";
import { recordText } from "../frame/texts";
import { ToolForm, useWait } from "../frame/tool_form";
import styles from "./scheduled_tasks_screen.module.css";
import { TASK_TYPES, type TaskType } from "./task_types";

/**
 * `Object.keys` promises plain strings, hence the cast. The order is that of the table, as no key
 * is a bare whole number, which would move to the front.
 */
const TYPES = Object.keys(TASK_TYPES) as TaskType[];

/** For texts that machines read. */
const CODE = { fullWidth: true, rows: 8, maxRows: 24, spellCheck: false, inputClassName: styles.code };

function ScheduledTasksScreen() {
  const [type, setType] = useState(TYPES[0]!);
  // Needs `type` from the line above, so that the first text belongs to the first type.
  const [param, setParam] = useState(() => recordText(TASK_TYPES[type]));
  const [result, setResult] = useState("");
  const { isBusy, wait } = useWait();

  // Overwrites edited parameters and drops the old result, which belonged to another type. The
  // select is disabled during a run, so a late reply can't end up beside the wrong type.
  const choose = (next: TaskType) => {
    setType(next);
    setParam(recordText(TASK_TYPES[next]));
    setResult("");
  };

  const run = async () => {
    setResult("Testing...");
    // The service reads what was typed, and says what is wrong with it.
    const reply = await wait(
      post<{ debug_messages: unknown }>("/api/admin/tests/scheduled_tasks", { test_type: type, param }),
    );
    // Without a reply the field is emptied, or "Testing..." would stay there after a failure.
    setResult(reply ? recordText(reply.debug_messages) : "");
  };

  return (
    <StaffPage>
      <ToolForm button="Start" run={run} isBusy={isBusy}>
        <h2>Step 0</h2>
        <Select
          fullWidth
          label="Select Type"
          value={type}
          onChange={choose}
          disabled={isBusy}
          options={TYPES.map((value) => ({ value, label: value }))}
        />
        <h2>Step 1</h2>
        <TextField
          multiline
          {...CODE}
          label="Enter the param json"
          value={param}
          onChange={({ target }) => setParam(target.value)}
        />
        <h2>Step 2</h2>
        <p>Run the test!</p>
      </ToolForm>
      <TextField multiline {...CODE} readOnly label="Result" value={result} />
    </StaffPage>
  );
}

export default defineScreen(ScreenController, ScheduledTasksScreen, {
  frame: staffFrame("Scheduled Tasks Tests Dashboard"),
});
