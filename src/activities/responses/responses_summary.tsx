/*
 * Renders an activity's question summary above one tile for each student's response. The summary
 * appears when both flags in `SUMMARY_FLAGS` are on; the list of tiles does not depend on them.
 * Because the component is an observer, it reads the flags afresh in each render and can follow a
 * change in the store. Pressing a tile hands its whole student record to `onOpen`, so what opens
 * is left to the parent.
 */
import { observer } from "mobx-react-lite";
import { flagStore } from "../../core/flags/flag_store";
import type { Activity } from "../../core/records/activity";
import { ScreenreaderHeader } from "../../design/text/screenreader_header";
import { t } from "../../strings";
import type { StudentResponse } from "./activity_responses";
import { QuestionsSummary } from "./questions_summary";
import { ResponseTile } from "./response_tile";
import styles from "./responses.module.css";

/** Without one of them the answers stand alone. */
const SUMMARY_FLAGS = ["enable-prompt-response-thumbnails-react", "enable-quiz-reporting"] as const;

interface ResponsesSummaryProps {
  activity: Activity;
  /**
   * Tiles are keyed by `id`, so ids must be unique within the list. An empty array gives an empty
   * list.
   */
  students: readonly StudentResponse[];
  onOpen: (student: StudentResponse) => void;
}

/** How the answers to an activity's questions fall, and below it what each student has made. */
export const ResponsesSummary = observer(function ResponsesSummary({
  activity,
  students,
  onOpen,
}: ResponsesSummaryProps) {
  return (
    <>
      {SUMMARY_FLAGS.every((flag) => flagStore.isOn(flag)) && (
        <QuestionsSummary activity={activity} students={students} />
      )}
      <ScreenreaderHeader text={t("promptView:studentResponsesScreenreader")} />
      <ul className={styles.tiles}>
        {students.map((student) => (
          <li key={student.id}>
            <ResponseTile student={student} onOpen={() => onOpen(student)} />
          </li>
        ))}
      </ul>
    </>
  );
});
