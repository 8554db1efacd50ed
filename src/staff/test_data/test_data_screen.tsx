/*
 * Shows two tools for test data under tabs, one at a time. Both are mounted from the start and the
 * one not open is merely hidden, so each keeps its state, including a summary waiting to be sent,
 * while the other is in use.
 */
import { useState } from "react";
import { defineScreen, ScreenController } from "../../console/screen";
import { Tab, Tabs } from "../../design/core/tabs";
import { StaffPage, staffFrame } from "../frame/staff_page";
import { AssignActivities } from "./assign_activities";
import { CreateAnswers } from "./create_answers";
import styles from "./test_data.module.css";

/**
 * The title is label, key and tab value at once, so no two entries may share one.
 */
const TABS = [
  { title: "Assign Prompts", Tool: AssignActivities },
  { title: "Create Prompt Responses", Tool: CreateAnswers },
];

/** Both stand there all the time, so that nothing typed is lost with a look at the other. */
function TestDataScreen() {
  const [open, setOpen] = useState(TABS[0]!.title);
  return (
    <StaffPage>
      <Tabs value={open} onChange={setOpen} aria-label="Test data">
        {TABS.map(({ title }) => (
          <Tab key={title} value={title} label={title} />
        ))}
      </Tabs>
      {TABS.map(({ title, Tool }) => (
        <section key={title} aria-label={title} hidden={title !== open} className={styles.tool}>
          <Tool />
        </section>
      ))}
    </StaffPage>
  );
}

export default defineScreen(ScreenController, TestDataScreen, { frame: staffFrame("QA Tools Dashboard") });
