/*
 * Shows an administrator the teachers of one class under one tab, and the rest of the school's
 * teachers under the other. One ClassTeachers, made here, holds the school's list and the request
 * that is running. Both tabs read from it, so a change to the class's teachers moves somebody from
 * one tab to the other without any state of its own here. They also share its lock: while one
 * teacher is being added or removed, the buttons for the others are disabled.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { Show } from "../../console/elements/show";
import { Button } from "../../design/core/button";
import { Chip } from "../../design/core/chip";
import { Tab, Tabs } from "../../design/core/tabs";
import { tell } from "../../design/dialogs/ask";
import { Info } from "../../design/icons/info";
import { t, useText } from "../../strings";
import { ClassTeachers } from "./class_teachers";
import { TeacherSearch } from "./teacher_search";
import { TeacherItem } from "./teacher_item";
import styles from "./teachers.module.css";

interface ClassTeachersListProps {
  orgId: string;
  classId: string;
}

/** For a school's administrators: who teaches the class, and who else could. */
export const ClassTeachersList = observer(function ClassTeachersList({
  orgId,
  classId,
}: ClassTeachersListProps) {
  // Nobody should be asked without words whether a teacher is to go.
  useText("manageTeachers");
  // Made on the first render and kept, so that later renders don't load the school again. It holds
  // the ids of that render: another class needs a newly mounted list.
  const [teachers] = useState(() => new ClassTeachers(orgId, classId));
  const [tab, setTab] = useState<"removeTeachers" | "addTeachers">("removeTeachers");
  // Reading both lists during the render lets the observer follow them. The method add can be
  // taken off its object because it is an arrow function and keeps its this.
  const { inClass, others, changing, add } = teachers;
  return (
    <Show loaded={teachers.school} isEmpty={() => !inClass.length && !others.length} empty={<NoTeachers />}>
      {() => (
        <>
          <Tabs value={tab} onChange={setTab} fullWidth aria-label="Teachers">
            <Tab value="removeTeachers" label="Current Teachers" />
            <Tab value="addTeachers" label="Add Teachers" />
          </Tabs>
          {tab === "removeTeachers" ? (
            <ul>
              {inClass.map((teacher) => (
                <TeacherItem
                  key={teacher.person_id}
                  teacher={teacher}
                  note={!teacher.isInSchool && <CoteacherChip name={teacher.fullName} />}
                >
                  <Button
                    color="error"
                    disabled={changing.isBusy}
                    isBusy={changing.busyWith === teacher.person_id}
                    aria-label={`Remove from Class: ${teacher.fullName}`}
                    onClick={() => void teachers.remove(teacher)}
                  >
                    Remove from Class
                  </Button>
                </TeacherItem>
              ))}
            </ul>
          ) : (
            <TeacherSearch
              teachers={others}
              addingId={changing.busyWith}
              onAdd={(id) => void add(id)}
              onCreateTeacher={teachers.create}
            />
          )}
        </>
      )}
    </Show>
  );
});

/**
 * Stands only where both lists are empty. A class with a single teacher still gets the tabs, even
 * if the school lists nobody else.
 */
function NoTeachers() {
  return <p className={styles.empty}>There are currently no teachers in your school.</p>;
}

/** Says why somebody isn't on the school's own list. */
const CoteacherChip = observer(function CoteacherChip({ name }: { name: string }) {
  return (
    <Chip
      tone="info"
      size="small"
      icon={<Info size={16} />}
      label={t("manageTeachers:addedByCoTeacherChip")}
      onClick={() =>
        void tell({
          title: t("manageTeachers:removalDialog.infoTitle", { teacherName: name }),
          message: t("manageTeachers:orgDashChipDialog.dialogText2"),
          testId: ":org-dashboard-chip-dialog",
        })
      }
    />
  );
});
