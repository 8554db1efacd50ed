/*
 * Lists a class as rows of checkboxes: one for everyone, one for each group that has members, and
 * one for each student. A row hands its person ids to one `StudentChoice`, which changes the
 * caller's set; MobX then redraws the rows whose tick has flipped. The component itself doesn't
 * read the set while it renders, so a press alone doesn't redraw the whole list. When it unmounts,
 * the choice reports to the logs.
 */
import { computed, type ObservableSet } from "mobx";
import { observer } from "mobx-react-lite";
import { useMemo, useState, type ReactNode } from "react";
import { accountStore } from "../../core/account/account_store";
import type { ClassInfo, StudentGroup } from "../../core/records/class_info";
import { ClassSignInMode } from "../../core/records/enums";
import { useUnmount } from "../../core/utils/use_unmount";
import { Avatar } from "../../design/core/avatar";
import { Checkbox } from "../../design/core/checkbox";
import { drawing } from "../../design/pictures/picture_address";
import { useText } from "../../strings";
import { Waiting } from "../paged_dialog/paged_dialog";
import { StudentChoice, type ChoiceKind } from "./student_choice";
import styles from "./student_ticks.module.css";

interface StudentTicksProps {
  /** Empty until the class has come. */
  classInfo: Partial<ClassInfo>;
  /** Person ids; the list changes it in place. */
  taggedStudents: ObservableSet<string>;
  /**
   * Without groups the headings are left out, and `report` returns before it logs anything.
   */
  studentGroups?: readonly StudentGroup[];
  /** Whose tick stays as it is. */
  keptStudentId?: string;
  /** They are chosen for a post that isn't finished. */
  isForDraft?: boolean;
}

/** Chooses students of a class: one by one, by group, or all at once. */
export const StudentTicks = observer(function StudentTicks({
  classInfo,
  taggedStudents,
  studentGroups = [],
  keptStudentId,
  isForDraft = false,
}: StudentTicksProps) {
  const t = useText();
  // Made once for each mount, so that the record of presses outlives a redraw. A different set
  // passed in later would be ignored: callers must keep changing the same one.
  const [choice] = useState(() => new StudentChoice(taggedStudents));
  const isStudent = accountStore.currentRole === "student";
  const students = classInfo.students?.objects;
  const everyone = students?.map(({ person_id }) => person_id) ?? [];
  // An empty group would show as checked, because `isChecked` holds for an empty list. A student
  // gets no groups at all, and so no report is logged for them either.
  const groups = isStudent ? [] : studentGroups.filter(({ person_ids }) => person_ids.objects.length > 0);
  useUnmount(() => choice.report(everyone, groups));

  // A missing list means that the class is still loading, an empty one that it has no students.
  // Both returns stand below the hooks, which React needs in the same order at every render.
  if (!students) return <Waiting />;
  if (!students.length) {
    return (
      <div className={styles.empty}>
        <img src={drawing("student")} alt="" />
        <p>Once you have students in your class, their names will appear here.</p>
      </div>
    );
  }
  const isSharedDevice = classInfo.student_sign_in_mode_v2 === ClassSignInMode.CLASS_CODE_SHARED_DEVICE;
  // The row for everyone needs at least two students, as with one it would do the same as that
  // student's own row.
  return (
    <div className={styles.list}>
      {isForDraft && !isSharedDevice && <p>The students you select can see this draft.</p>}
      {groups.length > 0 && <h2>{t("taggedStudentList:groupsHeading")}</h2>}
      {!isStudent && (
        <ul>
          {students.length > 1 && (
            <Row
              image={classInfo.icon_url}
              ground={classInfo.theme?.color}
              people={everyone}
              kind="All"
              testId=":is-every-student-tagged"
              choice={choice}
            >
              {t("taggedStudentList:allStudentsLabel", { class: classInfo.name })}
            </Row>
          )}
          {groups.map(({ person_group_id, name, icon_url, person_ids: { objects } }) => (
            <Row key={person_group_id} image={icon_url} people={objects} kind="Group" choice={choice}>
              {t("taggedStudentList:groupLabel", { group: name })}
              <small>{t("taggedStudentList:studentCount", { count: objects.length })}</small>
            </Row>
          ))}
        </ul>
      )}
      {groups.length > 0 && <h2>{t("taggedStudentList:studentsHeading")}</h2>}
      <ul data-testid=":tagged-students-list">
        {students.map(({ person_id, display_name, profile_photo_url }) => (
          <Row
            key={person_id}
            image={profile_photo_url}
            people={[person_id]}
            kind="IndividualStudent"
            choice={choice}
            disabled={person_id === keptStudentId}
          >
            {display_name}
          </Row>
        ))}
      </ul>
    </div>
  );
});

interface RowProps {
  image?: string;
  /** Behind the picture. */
  ground?: string;
  /**
   * Compared by identity in the `useMemo` of `Row`. An array built during a render of the list,
   * such as `[person_id]`, brings a new computed value with it, which costs one more check and
   * changes no result.
   */
  people: readonly string[];
  /**
   * Becomes the end of the name under which a press is logged, and "Group" also selects the group
   * form of the avatar.
   */
  kind: ChoiceKind;
  testId?: string;
  choice: StudentChoice;
  disabled?: boolean;
  children: ReactNode;
}

const Row = observer(function Row(props: RowProps) {
  // The row observes a computed boolean and not the set itself. If one of 30 students is ticked,
  // the other students' rows check again, find the same answer and aren't drawn; a group's row is
  // drawn only if that tick completes or breaks the group.
  const { image, ground, people, kind, testId, choice, disabled, children } = props;
  // In a large class only what changes is drawn again with each press.
  const isChecked = useMemo(() => computed(() => choice.isChecked(people)), [choice, people]).get();
  return (
    <li>
      <Checkbox
        checked={isChecked}
        disabled={disabled}
        testId={testId}
        className={styles.row}
        onChange={() => choice.toggle(people, kind)}
        label={
          <>
            <Avatar src={image} isGroup={kind === "Group"} imageOnly style={{ background: ground }} />
            <span className={styles.name} dir="auto">
              {children}
            </span>
          </>
        }
      />
    </li>
  );
});
