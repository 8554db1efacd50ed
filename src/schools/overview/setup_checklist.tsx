/*
 * Renders a foldable checklist of setup steps for a school, plus a paragraph of rostering help
 * that is exported for other screens too. On each render two feature flags decide which list of
 * steps applies; a step is plain data with its texts, its tracking event and an action that
 * receives the dashboard. A click reports the event and then runs that action, which opens a tab,
 * the bulk update setup or the dialog for existing teachers. Whether the list is unfolded lives in
 * component state and is copied to localStorage, so it outlasts a reload.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { flagStore } from "../../core/flags/flag_store";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { Button } from "../../design/core/button";
import { DownArrow } from "../../design/icons/down_arrow";
import { Right } from "../../design/icons/right";
import { Up } from "../../design/icons/up";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { addExistingTeachers } from "../people/add_people";
import { HelpLink } from "../dashboard/help_link";
import type { SchoolDashboard } from "../dashboard/school_dashboard";
import styles from "./setup_checklist.module.css";

/** For the device: whoever looks after several schools folds it once. */
const STORAGE_KEY = "overview-tab-expanded";
/**
 * Goes with each event sent from this module, so that the toggle, the steps and the help links are
 * all reported under one screen.
 */
const SCREEN = "schoolSetupBanner";

interface Step {
  /**
   * Used as a key into IMAGE_PATHS.EMPTY_STATES, so a further value here needs a picture under the
   * same key there.
   */
  picture: "teacher" | "student" | "classes" | "families";
  /**
   * Doubles as the React key of the list item and so has to be unique within its list.
   */
  title: string;
  details: string;
  button: string;
  event: string;
  /**
   * Receives the dashboard at the click and not when the list is built, which is why the lists can
   * be constants of the module.
   */
  open: (dashboard: SchoolDashboard) => void;
}

/**
 * Both lists end with a step for families that joins this sentence and the next one, so a change
 * of wording shows up in both.
 */
const CONNECT = "To get the most out of Kivora, connect family members to students.";
const SEES = "Families will be able to see student work and stay in the loop with their student’s learning.";

/**
 * The component compares the chosen list with this constant by identity to pick the introduction
 * and the arrow on the buttons. A copy of it, for example from a spread or a map, would be drawn
 * as if it were the shorter list.
 */
const FOUR_STEPS: Step[] = [
  {
    picture: "teacher",
    title: "Step 1: Set Up Teachers",
    event: "clickedBulkUpdateTeachers",
    details:
      "Add new teachers and update existing ones. All teachers will have access to your Kivora Campus account.",
    button: "Bulk Update Teachers",
    open: ({ openTab }) => openTab("teachers"),
  },
  {
    picture: "student",
    title: "Step 2: Set Up Students",
    event: "clickedBulkUpdateStudents",
    details:
      "Add and update students. Students are added to a school directory that’s accessible to all your teachers.",
    button: "Bulk Update Students",
    open: ({ openTab }) => openTab("studentList"),
  },
  {
    picture: "classes",
    title: "Step 3: Set Up Classes",
    event: "clickedBulkUpdateClasses",
    details:
      "If you want teachers to create their own classes, this step is optional. Otherwise, you can add classes and enroll teachers and students yourself.",
    button: "Bulk Update Classes",
    open: ({ openTab }) => openTab("classList"),
  },
  {
    picture: "families",
    title: "Step 4: Connect Families (Optional)",
    details: `${CONNECT} ${SEES}`,
    button: "Bulk Update Families",
    event: "clickedBulkUpdateFamilies",
    open: ({ openTab }) => openTab("families"),
  },
];

/**
 * The roster step has to stay at index 1, because chooseSteps swaps it by position and not by
 * title.
 */
const THREE_STEPS: Step[] = [
  {
    picture: "teacher",
    title: "Step 1: Add Teachers with Existing Kivora Accounts",
    details:
      "Transfer teachers already using free Kivora to your subscription. This ensures teachers will not lose any data or student work during the transfer.",
    button: "Add Existing Teachers",
    event: "clickedAddExistingTeacher",
    // Without a second argument the dialog starts on the tab for adding by email. The promise is
    // dropped with void, since a step's action returns nothing to wait for.
    open: (dashboard) => void addExistingTeachers(dashboard),
  },
  {
    picture: "classes",
    title: "Step 2: Import & Edit Class Rosters",
    details: "Add new class rosters or edit existing classes.",
    button: "Import & Edit Class Rosters",
    event: "clickedSetupSchoolRoster",
    open: ({ bulkUpdates }) => bulkUpdates.openSetup(),
  },
  {
    picture: "families",
    title: "Step 3: Connect Families to Students (Optional)",
    details: `${CONNECT} ${SEES}`,
    button: "Connect Families",
    event: "clickedConnectfamilies",
    open: ({ openTab }) => openTab("families"),
  },
];

/** With imports as they were, the second step only makes new classes. */
const NEW_ROSTER: Step = {
  picture: "classes",
  title: "Step 2: Add New Classes, Teachers and Students",
  details:
    "Upload a full school roster of classes, teachers, and students. Only use this tool to add new classes.",
  button: "Setup School Roster",
  event: "clickedSetupSchoolRoster",
  // Same event and same action as the step it stands in for; only the title, the details and the
  // button text differ.
  open: ({ bulkUpdates }) => bulkUpdates.openSetup(),
};

/**
 * The first flag outranks the second: when it is on, the other one isn't even asked.
 */
function chooseSteps(): Step[] {
  if (flagStore.isOn("use-test-behavior-for-bulk-update-school-setup-checklist")) return FOUR_STEPS;
  // The with method returns a copy, so THREE_STEPS keeps its own second step. That copy is a new
  // array on each render, but React still matches the items by their titles.
  return flagStore.isOn("use-peaceful-coexistence-csv-setup") ? THREE_STEPS : THREE_STEPS.with(1, NEW_ROSTER);
}

/** Leads new administrators through what a school needs. */
export const SetupChecklist = observer(function SetupChecklist({
  dashboard,
}: {
  dashboard: SchoolDashboard;
}) {
  // Only the stored text "false" folds the list. On a first visit getItem gives null, which is not
  // "false", so the list starts unfolded. Passing a function means storage is read on the first
  // render and not on each one.
  const [isOpen, setOpen] = useState(() => localStorage.getItem(STORAGE_KEY) !== "false");
  const steps = chooseSteps();
  // Within a click isOpen is still the state before it. An unfolded list therefore reports
  // "minimizeSetupChecklist", stores "false" and then folds.
  const toggle = () => {
    trackScreenEvent(isOpen ? "minimizeSetupChecklist" : "expandSetupChecklist", SCREEN);
    // Writes "true" or "false" as text, which is the form the initial state compares with.
    localStorage.setItem(STORAGE_KEY, String(!isOpen));
    setOpen(!isOpen);
  };
  return (
    <section className={styles.checklist}>
      <header className={styles.header}>
        <div>
          <h2>{isOpen ? "School Setup Checklist" : "Learn How to Set Up Your School"}</h2>
          {!isOpen && <p>Set up your school by adding classes, teachers, students, and families.</p>}
        </div>
        <Button
          aria-expanded={isOpen}
          testId={isOpen ? ":minimize-school-setup-checklist-btn" : ":expand-school-setup-checklist-btn"}
          endIcon={isOpen ? <Up size={16} /> : <DownArrow size={16} />}
          className={styles.toggle}
          onClick={toggle}
        >
          {isOpen ? "Minimize" : "Expand"}
        </Button>
      </header>
      {isOpen && (
        <div className={styles.body}>
          <Introduction hasFourSteps={steps === FOUR_STEPS} />
          <ol>
            {steps.map(({ picture, title, details, button, event, open }) => (
              <li key={title}>
                <img src={IMAGE_PATHS.EMPTY_STATES[picture]} alt="" />
                <div>
                  <strong>{title}</strong>
                  <p>{details}</p>
                </div>
                <Button
                  variant="contained"
                  testId=":expand-school-setup-checklist-btn"
                  endIcon={steps === FOUR_STEPS && <Right size={16} />}
                  onClick={() => {
                    // Reported before the action runs, so the click is counted even if opening
                    // something throws.
                    trackScreenEvent(event, SCREEN);
                    open(dashboard);
                  }}
                >
                  {button}
                </Button>
              </li>
            ))}
          </ol>
        </div>
      )}
    </section>
  );
});

/**
 * The shorter lists speak of adding new records only, so their introduction points to another tool
 * for updates. The four steps cover updates themselves and need no such link.
 */
function Introduction({ hasFourSteps }: { hasFourSteps: boolean }) {
  return (
    <div className={styles.introduction}>
      {hasFourSteps ? (
        <>
          <p>Set up your school by adding teacher, student, class, and family information.</p>
          <p>Don’t worry; you can add and update information later at any time if anything changes.</p>
        </>
      ) : (
        <p>
          Set up your school by adding <strong>new</strong> classes, teachers, students, and families. To{" "}
          <strong>update</strong> existing information, use the{" "}
          <HelpLink to="bulkUpdateHelpLink" onClick={() => trackScreenEvent("clickedBulkUpdateLink", SCREEN)}>
            Bulk Edit
          </HelpLink>{" "}
          tool.
        </p>
      )}
      <RosterHelp track={(event) => trackScreenEvent(event, SCREEN)} />
    </div>
  );
}

/** For schools whose classes come from elsewhere. */
export function RosterHelp({ track }: { track?: (event: string) => void }) {
  // Without track the links still lead to the instructions, but their clicks are not reported.
  return (
    <p>
      <small>
        If your district uses Clever or ClassLink for rostering, follow the instructions for{" "}
        <HelpLink
          to="cleverHelpLink"
          testId=":clever-rostering-instruction-link"
          onClick={() => track?.("clickedCleverHelpLink")}
        >
          Clever
        </HelpLink>{" "}
        or{" "}
        <HelpLink
          to="classLinkHelpLink"
          testId=":classlink-rostering-instruction-link"
          onClick={() => track?.("clickedClassLinkHelpLink")}
        >
          ClassLink
        </HelpLink>
        .
      </small>
    </p>
  );
}
