/*
 * Draws the page on which a teacher ticks Google courses, sets a grade for each ticked one and
 * imports them. All state lives in the model's google part: the components read it as observers
 * and send changes back through toggle, import or the choice itself. The list and the button are
 * separate components because the dialog places the button in its footer.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useRef } from "react";
import { GRADE_LEVELS, GRADE_LEVEL_STRING } from "../../console/constants/grades";
import { Pictured } from "../../console/paged_dialog/paged_dialog";
import { Button } from "../../design/core/button";
import { Checkbox } from "../../design/core/checkbox";
import { Select } from "../../design/core/select";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import type { NewClass } from "./new_class";
import styles from "./new_class_dialog.module.css";

type Props = { model: NewClass };

/**
 * Built once on loading, as grades do not change. A level without a name of its own is labelled
 * "Other".
 */
const GRADES = GRADE_LEVELS.map((grade) => ({ value: grade, label: GRADE_LEVEL_STRING[grade] ?? "Other" }));

/** Those of the teacher's courses at Google that are no classes yet. */
export const GoogleCourses = observer(function GoogleCourses({ model }: Props) {
  // Toggle can be taken off its object because it is an arrow function held in a field and so
  // keeps its own this.
  const { courses, fault, toggle } = model.google;
  const reason = useRef<HTMLParagraphElement>(null);
  // Runs after rendering, when the paragraph already holds the new words. Repeating the same
  // mistake scrolls again, because the model makes a new fault object each time and effects
  // compare by identity. The ref is set by then: faults come from choosing or importing courses,
  // and with courses present the paragraph is rendered.
  useEffect(() => {
    // The list may be longer than the dialog.
    if (fault) reason.current!.scrollIntoView({ block: "nearest" });
  }, [fault]);
  // Must stay below the hooks, which React needs to run in the same order on every render.
  if (!courses.length) {
    return (
      <Pictured picture={IMAGE_PATHS.EMPTY_STATES.progress}>
        <p>No Google Rozoruviv courses available to import.</p>
      </Pictured>
    );
  }
  return (
    <>
      <p>
        <strong>Select Google Rozoruviv courses to import</strong>
      </p>
      <p>
        Importing a course will create a corresponding class in Kivora, and add all students in the course.
      </p>
      <ul className={styles.courses}>
        {courses.map((choice) => {
          // These are copies for reading. A new grade is written to choice.gradeLevel, since
          // changing the copy would neither reach the model nor cause a new rendering.
          const { course, gradeLevel, isSelected } = choice;
          return (
            <li key={course.id} className={styles.course}>
              <Checkbox
                checked={isSelected}
                onChange={() => void toggle(choice)}
                label={
                  <span>
                    {course.name}
                    <small>{course.section}</small>
                  </span>
                }
              />
              {isSelected && (
                <Select
                  aria-label={`Grade of ${course.name}`}
                  placeholder="Select grade"
                  value={gradeLevel}
                  options={GRADES}
                  error={Boolean(fault) && !gradeLevel}
                  onChange={(grade) => (choice.gradeLevel = grade)}
                />
              )}
            </li>
          );
        })}
      </ul>
      <p ref={reason} role="alert" className={styles.fault}>
        {fault?.reason}
      </p>
    </>
  );
});

export const ImportButton = observer(function ImportButton({ model }: Props) {
  const { courses, importing, selected } = model.google;
  const { isBusy } = importing;
  // With no courses the page shows just its message, so there is nothing for a button to do. With
  // courses but none ticked, the button stays in view, disabled.
  if (!courses.length) return null;
  return (
    <Button
      variant="contained"
      color="secondary"
      disabled={!selected.length}
      isBusy={isBusy}
      onClick={() => void model.google.import(model.orgId)}
    >
      {isBusy ? "Importing..." : "Import classes"}
    </Button>
  );
});
