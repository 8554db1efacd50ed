/*
 * Draws the lists through which somebody is put on classes or taken off them. The exported
 * components read one shared `ClassMembership`: its `current` and `found` fill the rows, and a
 * row's button calls its `change`. When the ids behind it follow, the class moves from one list to
 * the other without any state kept here. `ClassPicker` waits for the school's classes and then
 * nests the current ones inside the searchable others.
 */
import { observer } from "mobx-react-lite";
import { useRef, type ReactNode } from "react";
import { ActionRow } from "../../console/elements/settings_rows";
import { ShortNames } from "../../console/elements/short_names";
import { Show } from "../../console/elements/show";
import { Waiting } from "../../console/paged_dialog/paged_dialog";
import { Button } from "../../design/core/button";
import { Link } from "../../design/core/link";
import { TextField } from "../../design/core/text_field";
import { t } from "../../strings";
import type { ClassMembership, SchoolClass } from "./class_membership";
import styles from "./class_lists.module.css";

/**
 * Limits the rows drawn, not the search. With 120 classes found, the first 50 appear under a
 * message about the limit; with exactly 50 there is no message. Typing more of a name brings up
 * the rest.
 */
const MOST_SHOWN = 50;

interface ListProps {
  choice: ClassMembership;
  nameGrade?: (grade: string) => ReactNode;
}

interface RowsProps extends ListProps {
  classes: readonly SchoolClass[];
  /**
   * Turns the rows round: when true, their buttons remove somebody from the class instead of
   * adding them.
   */
  isCurrent?: boolean;
  onAdded?: () => void;
}

const ClassRows = observer(function ClassRows(props: RowsProps) {
  const { choice, classes, isCurrent = false, nameGrade = (grade) => `Grade ${grade}`, onAdded } = props;
  const change = async (id: string) => {
    // `change` gives false when leaving was declined or the service failed, so `onAdded` runs only
    // after an addition that worked. By then `change` has already emptied the search.
    if ((await choice.change(id, !isCurrent)) && !isCurrent) onAdded?.();
  };
  const words = t(isCurrent ? "studentEditor:removeFromClass" : "studentEditor:addToClass");
  return (
    <ul>
      {classes.map(({ id, class_name, grade_level, currentTeachers }) => (
        <ActionRow
          key={id}
          actions={
            <Button
              variant="outlined"
              color={isCurrent ? "error" : "secondary"}
              disabled={choice.changing.isBusy}
              isBusy={choice.changing.busyWith === id}
              aria-label={`${words}: ${class_name}`}
              onClick={() => void change(id)}
            >
              {words}
            </Button>
          }
        >
          <strong dir="auto">{class_name}</strong>
          <small>
            {nameGrade(grade_level)}
            {currentTeachers.length > 0 && " - "}
            <ShortNames names={currentTeachers} most={1} title="Current Teachers" />
          </small>
        </ActionRow>
      ))}
    </ul>
  );
});

/** The classes that somebody is in. */
export const CurrentClasses = observer(function CurrentClasses(props: ListProps) {
  return <ClassRows {...props} classes={props.choice.current} isCurrent />;
});

interface OtherClassesProps extends ListProps {
  /** Stands between the search and what it finds. */
  children?: ReactNode;
}

/** The other ones, with a search, as schools have hundreds. */
export const OtherClasses = observer(function OtherClasses({ children, ...props }: OtherClassesProps) {
  // `found` is `others` narrowed by `typed`. The field depends on `others`, because with `found`
  // it would vanish as soon as a search matched nothing.
  const { typed, found, others, search } = props.choice;
  // Lets `onAdded` scroll back up to the search. Adding the last of the other classes removes the
  // field and leaves the ref null, hence the `?.` there.
  const field = useRef<HTMLInputElement>(null);
  return (
    <>
      {others.length > 0 && (
        <TextField
          ref={field}
          fullWidth
          autoComplete="off"
          className={styles.search}
          aria-label="Search Classes"
          placeholder="Search Classes"
          value={typed}
          onChange={({ target }) => search(target.value)}
        />
      )}
      {children}
      {found.length > MOST_SHOWN && <p>{t("studentEditor:displayLimitMessage")}</p>}
      {typed && !found.length && (
        <p>
          No Classes Found <Link onClick={() => search("")}>Clear Search</Link>
        </p>
      )}
      <ClassRows
        {...props}
        classes={found.slice(0, MOST_SHOWN)}
        // The class has joined those above.
        onAdded={() => field.current?.scrollIntoView({ block: "center", behavior: "smooth" })}
      />
    </>
  );
});

/** Puts somebody on classes who has just joined the school. */
export const ClassPicker = observer(function ClassPicker({ choice, name }: ListProps & { name: string }) {
  const { value, error } = choice.school;
  // Waits only while there is neither a value nor an error. A failed load goes on to `Show`, which
  // would otherwise never be reached.
  if (!value && !error) return <Waiting>Loading Classes...</Waiting>;
  return (
    <Show
      loaded={choice.school}
      isEmpty={({ classes }) => !classes.length}
      empty={<p>There are currently no classes in your school.</p>}
    >
      {() => (
        <OtherClasses choice={choice}>
          {choice.current.length > 0 && (
            <>
              <h3 className={styles.heading}>Current classes for {name}:</h3>
              <CurrentClasses choice={choice} />
            </>
          )}
          {choice.others.length > 0 && <h3 className={styles.heading}>Classes in your school:</h3>}
        </OtherClasses>
      )}
    </Show>
  );
});
