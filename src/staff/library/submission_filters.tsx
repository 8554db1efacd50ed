/*
 * Draws the filters above a list of submissions and passes them to its table, which holds what is
 * applied. Selects take effect at once, while the text boxes wait for the form to be submitted and
 * then go together. The rating and the reviewer are offered only for decided submissions.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useRef } from "react";
import { ALL_AND_GRADE_LEVELS, DISPLAY_GRADE_LEVELS_WITH_ALL } from "../../console/constants/grades";
import type { PagedTable } from "../../console/elements/paged_table";
import type { Submission } from "../../core/records/library_approval";
import { Button } from "../../design/core/button";
import { Select } from "../../design/core/select";
import { TextField } from "../../design/core/text_field";
import { Filter } from "../frame/staff_table";
import styles from "./library.module.css";

/**
 * Stands for no filter in the selects: it is shown when none is set, and choose turns it into
 * undefined before the table gets it.
 */
const ALL = "All";
const GRADES = ALL_AND_GRADE_LEVELS.map((value) => ({
  value,
  label: DISPLAY_GRADE_LEVELS_WITH_ALL[value]!,
}));
/**
 * Values are strings, as the select compares them with the filter: "3" has the label ★★★.
 */
const RATINGS = [
  { value: ALL, label: ALL },
  ...[1, 2, 3, 4, 5].map((stars) => ({ value: String(stars), label: "★".repeat(stars) })),
];
/**
 * The keys are both the names of the form's fields and those of the table's filters, so they have
 * to match what the table expects.
 */
const BOXES = {
  query: "Enter submitter email / person_id or prompt_id",
  reviewer_person_id: "Enter Reviewer person_id",
  subject: "Enter one subject keyword (case sensitive) e.g. DigitalCitizenship",
};
type BoxName = keyof typeof BOXES;

interface SubmissionFiltersProps {
  table: PagedTable<Submission>;
  /** By whom, and how well it was rated. */
  isDecided: boolean;
}

export const SubmissionFilters = observer(function SubmissionFilters(props: SubmissionFiltersProps) {
  const { table, isDecided } = props;
  const { filters, shown, isLoading } = table;
  const choose = (name: string) => (value: string) =>
    table.filter({ [name]: value === ALL ? undefined : value });
  // The boxes are drawn from this same list, so on submit the form has a field for each name and
  // the cast to string below holds.
  const names: BoxName[] = ["query", ...(isDecided ? (["reviewer_person_id"] as const) : []), "subject"];
  return (
    <form
      className={styles.filters}
      onSubmit={(event) => {
        // Without this the browser would send the form itself and load the page anew.
        event.preventDefault();
        const form = new FormData(event.currentTarget);
        // " Maths " is applied as "Maths", and a box with only spaces as undefined, like one left
        // empty.
        const typed = names.map((name) => [name, (form.get(name) as string).trim() || undefined] as const);
        table.filter(Object.fromEntries(typed));
      }}
    >
      <Select
        aria-label="Grade"
        startAdornment={<span className={styles.label}>Grade:</span>}
        value={filters.grade_level ?? ALL}
        options={GRADES}
        onChange={choose("grade_level")}
      />
      {isDecided && (
        <Select
          aria-label="Rating"
          startAdornment={<span className={styles.label}>Rating:</span>}
          value={filters.rating ?? ALL}
          options={RATINGS}
          onChange={choose("rating")}
        />
      )}
      <Filter table={table} name="include_test_prompts" label="Include Test Submissions" />
      {shown && shown.total > 0 && !isLoading && (
        <span className={styles.count}>{shown.total} Activities</span>
      )}
      <div className={styles.boxes}>
        {names.map((name) => (
          <Box key={name} name={name} applied={filters[name]} />
        ))}
        <Button type="submit" variant="outlined">
          Search
        </Button>
      </div>
    </form>
  );
});

/** Holds what is looked for, also after a step back, until somebody types. */
function Box({ name, applied = "" }: { name: BoxName; applied?: string }) {
  const box = useRef<HTMLInputElement>(null);
  // The box is uncontrolled, and defaultValue counts only on mount, so a later change of the
  // filter has to be written into it. Text typed but not yet submitted survives a change of grade,
  // because applied stays the same and the effect doesn't run.
  useEffect(() => {
    box.current!.value = applied;
  }, [applied]);
  return (
    <TextField
      ref={box}
      name={name}
      aria-label={BOXES[name]}
      placeholder={BOXES[name]}
      defaultValue={applied}
      autoComplete="off"
      autoCapitalize="none"
      spellCheck={false}
      className={styles.box}
    />
  );
}
