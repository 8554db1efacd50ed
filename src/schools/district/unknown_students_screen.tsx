/*
 * Draws the table of students without an id, with a class filter, a save button and a field for
 * the id in each row. It keeps no state of its own: what it shows is read from the controller, and
 * clicks and typing go back there as calls. The columns are handed to DataTable as draw functions,
 * so IdField is an observer itself and follows the draft of its own student.
 */
import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { DataTable, type Column } from "../../console/elements/data_table";
import { ShortNames } from "../../console/elements/short_names";
import { defineScreen } from "../../console/screen";
import { placeFrame } from "../dashboard/place_frame";
import type { UnknownStudent } from "../../core/records/district";
import { Avatar } from "../../design/core/avatar";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { Link } from "../../design/core/link";
import { Select } from "../../design/core/select";
import { TextField } from "../../design/core/text_field";
import { ClassLinks, PersonCell } from "../dashboard/person_cell";
import styles from "./district.module.css";
import { UnknownStudents } from "./unknown_students";

type Props = { controller: UnknownStudents };

const UnknownStudentsScreen = observer(function UnknownStudentsScreen({ controller }: Props) {
  // Without a filter classId is undefined, which the Select below shows as the empty value of "All
  // Classes". The controller's filter turns that value back into undefined.
  const { table, classes, classId, orgId, saving, typed } = controller;
  const columns: Column<UnknownStudent>[] = [
    {
      title: "Student Name",
      width: "25%",
      sortField: "display_name",
      // The profile opens in a tab of its own, so the ids typed on this page stay where they are.
      // Both ids are encoded, as a slash in one would otherwise split the route.
      draw: ({ display_name, person_id, email }) => (
        <PersonCell
          name={display_name}
          href={`#/org/${encodeURIComponent(orgId)}/student/${encodeURIComponent(person_id)}`}
          target="_blank"
        >
          {email}
        </PersonCell>
      ),
    },
    // What the page is for stays in sight on phones.
    { title: "Student ID", draw: (student) => <IdField controller={controller} student={student} /> },
    {
      title: "Profile Photo",
      draw: ({ profile_photo_url, display_name }) => <Avatar src={profile_photo_url} label={display_name} />,
    },
    {
      title: "Classes",
      width: "25%",
      // Archived classes follow the current ones, so a student who has only archived classes still
      // shows where they belong.
      draw: ({ attends, archived_attends }) => (
        <ClassLinks classes={[...attends.objects, ...archived_attends.objects]} target="_blank" />
      ),
    },
    {
      title: "Parents",
      width: "20%",
      draw: ({ parents }) => (
        <ShortNames
          names={parents.objects.map(({ display_name }) => display_name)}
          most={3}
          title="Parents"
        />
      ),
    },
  ];
  return (
    <section className={styles.screen}>
      <div className={styles.columns}>
        <Select
          aria-label="Filter by class:"
          placeholder="Filter by class:"
          value={classId ?? ""}
          options={[
            { value: "", label: "All Classes" },
            ...classes.map(({ class_id, class_name }) => ({ value: class_id, label: class_name })),
          ]}
          onChange={controller.filter}
        />
        <Button
          variant="contained"
          disabled={!typed.length}
          isBusy={saving.isBusy}
          onClick={() => void controller.save()}
        >
          Save
        </Button>
      </div>
      <DataTable
        table={table}
        columns={columns}
        idOf={({ person_id }) => person_id}
        noun={["student", "students"]}
        menuOf={(student) => (
          <Button
            variant="outlined"
            size="small"
            aria-label={`Archive: ${student.display_name}`}
            onClick={() => void controller.archive(student)}
          >
            Archive
          </Button>
        )}
        empty={
          !table.isLoading && (
            <p>
              No students are missing an ID!{" "}
              <Link href={`#/org/${encodeURIComponent(orgId)}/studentList`}>Back to student list</Link>
            </p>
          )
        }
      />
    </section>
  );
});

const IdField = observer(function IdField({
  controller,
  student,
}: Props & { student: Pick<UnknownStudent, "person_id" | "display_name"> }) {
  const { person_id, display_name } = student;
  // There is no draft until something is typed in this row, which is why the reads below allow for
  // undefined.
  const id = controller.idOf(person_id);
  const isTwice = controller.isTwice(person_id);
  // An id is free only if the last look-up was about just what stands here now and found nobody.
  // After "A7" was found free, typing "A78" ends that at once, as checkedText is still "A7". An
  // empty checkedText never counts.
  const isFree = Boolean(id?.checkedText) && id?.checkedText === id?.text.trim() && !id?.holder;
  let hint: ReactNode;
  // The clash on the page goes first. A holder found earlier may still be set when another row
  // takes the same id, since that doesn't start a new look-up here.
  if (isTwice) hint = "ID already on page.";
  else if (id?.holder) {
    hint = (
      <span>
        ID in use by {id.holder.display_name}.{" "}
        <Link onClick={() => void controller.merge(student)}>Click here to merge</Link>
      </span>
    );
  }
  // A field found free before also has to lose its success mark when the same id is typed in
  // another row, so isTwice is asked again for the mark and for the spinner.
  return (
    <TextField
      className={styles.id}
      aria-label={`Student ID of ${display_name}`}
      value={id?.text ?? ""}
      error={Boolean(hint)}
      success={isFree && !isTwice}
      helperText={hint ?? (isFree ? "Available" : undefined)}
      endAdornment={id?.isChecking && !isTwice && <CircularProgress size={16} aria-label="Checking" />}
      onChange={({ target }) => controller.type(person_id, target.value)}
    />
  );
});

export default defineScreen(UnknownStudents, UnknownStudentsScreen, {
  frame: ({ school }) => placeFrame(school, "Unknown Students"),
});
