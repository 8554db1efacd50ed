/*
 * Shows the families of a class in a dialog with two pages: the students under two headings, and
 * the family of the one chosen. The model loads the students when the list first needs them and
 * joins the three lists of the reply into one. A click on a row stores the student and opens the
 * second page, which works on the same object. Both pages offer the way to the invitation screen
 * in their footer.
 */
import { observable } from "mobx";
import { observer } from "mobx-react-lite";
import { AddButton } from "../../console/elements/add_button";
import { Show } from "../../console/elements/show";
import { pagedDialog, type DialogPage } from "../../console/paged_dialog/paged_dialog";
import { PagedModel } from "../../console/paged_dialog/paged_model";
import { get } from "../../core/api/request";
import type { ClassParentInfo, StudentWithFamily } from "../../core/records/family";
import { Loaded } from "../../core/store/loaded";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { Avatar } from "../../design/core/avatar";
import { ButtonBase } from "../../design/core/button_base";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { Right } from "../../design/icons/right";
import { isolated } from "../../strings";
import styles from "./manage_families.module.css";
import { inviteFamilies } from "./open_invite_screen";
import { StudentFamilyList } from "./student_family_list";

type Page = "student_list" | "single_student";

/** The families of a class, student by student. */
class Families extends PagedModel<Page> {
  readonly students = new Loaded(
    async () => {
      const info = await get<ClassParentInfo>("/api/class/parent_info", { class_id: this.classId });
      // Made observable in depth, so that a change to a student's parents redraws the rows and
      // moves the student to the other heading without a new request.
      return observable(joinLists(info));
    },
    { whenNeeded: true },
  );
  /**
   * Holds the object from the list itself. It is observable already, so MobX stores it as it is
   * and the comparison by === in Rows works. It stays set after the return to the list.
   */
  @observable accessor chosen: StudentWithFamily | null = null;

  constructor(
    dialog: OpenDialog<unknown>,
    readonly classId: string,
  ) {
    super(dialog, "student_list");
  }

  choose(student: StudentWithFamily): void {
    trackScreenEvent("clickEditChildFamilyMembers", "classSettings");
    // Must come before the page opens, since SingleStudent reads the student without asking
    // whether there is one.
    this.chosen = student;
    this.open("single_student");
  }

  invite = (): void => {
    trackScreenEvent("clickOpenFamilyInviteScreen", "classSettings", { source: "manage parents" });
    void inviteFamilies(this.classId);
  };
}

/** Who has connected and waiting family members stands in two lists of the reply, but only once on the screen. */
function joinLists({
  students_with_parents,
  students_with_pending_parents,
  students_without_parents,
}: ClassParentInfo): StudentWithFamily[] {
  // With one connected member in the first list and one waiting in the second, a student comes out
  // once, with two parents. The waiting ones are pushed into the object of the reply, which
  // nothing else uses.
  const students = new Map(students_with_parents.objects.map((student) => [student.person_id, student]));
  for (const { has_connected_family: _, ...student } of students_with_pending_parents.objects) {
    const connected = students.get(student.person_id);
    if (connected) connected.parents.objects.push(...student.parents.objects);
    else students.set(student.person_id, student);
  }
  // The third list is added without a look at the Map, so it must not repeat students of the other
  // two: they would get two rows with the same key. The sorting works on a new array.
  return [...students.values(), ...students_without_parents.objects].sort((one, other) =>
    one.display_name.localeCompare(other.display_name),
  );
}

type Props = { model: Families };

const StudentList = observer(function StudentList({ model }: Props) {
  // Both parts get the full list and pick their own students, so nobody has to be moved by hand
  // when a family changes.
  return (
    <Show loaded={model.students}>
      {(students) => (
        <>
          <Rows model={model} heading="Students with Connected Families" students={students} hasFamily />
          <Rows model={model} heading="Students with No Connected Families" students={students} />
        </>
      )}
    </Show>
  );
});

interface RowsProps extends Props {
  heading: string;
  students: readonly StudentWithFamily[];
  hasFamily?: boolean;
}

/** Who has lost the last family member stands in the other list. */
const Rows = observer(function Rows({ model, heading, students: all, hasFamily = false }: RowsProps) {
  // The > is worked out before the ===. For a student without parents this gives false ===
  // hasFamily, so the student is kept under the second heading, where hasFamily is false, and left
  // out of the first.
  const students = all.filter(({ parents }) => parents.objects.length > 0 === hasFamily);
  // The names are sorted in the array that map has just made, which leaves the order in the model
  // alone, and before isolated works on them. Without parents the joined text is empty and the
  // fallback words appear. After coming back from a student's page, the row of that student takes
  // the focus again.
  return (
    <section>
      <h3 className={styles.heading}>
        {heading} ({students.length})
      </h3>
      <ul className={styles.rows}>
        {students.map((student) => (
          <li key={student.person_id}>
            <ButtonBase
              className={styles.row}
              autoFocus={model.cameFrom !== undefined && model.chosen === student}
              onClick={() => model.choose(student)}
            >
              <Avatar src={student.profile_photo_url} imageOnly />
              <span className={styles.names}>
                <strong>{student.display_name}</strong>
                <span>
                  {student.parents.objects
                    .map(({ display_name }) => display_name)
                    .sort((one, other) => one.localeCompare(other))
                    .map(isolated)
                    .join(", ") || "No connected families"}
                </span>
              </span>
              <Right size={20} />
            </ButtonBase>
          </li>
        ))}
      </ul>
    </section>
  );
});

const SingleStudent = observer(function SingleStudent({ model }: Props) {
  const student = model.chosen!;
  return (
    <>
      <h3 className={styles.student}>{student.display_name}</h3>
      <StudentFamilyList student={student} place={{ class_id: model.classId }} />
    </>
  );
});

const InviteButton = observer(function InviteButton({ model }: Props) {
  // No button until the students are there, so it is also missing while they load.
  if (!model.students.value) return null;
  return <AddButton onClick={model.invite}>+ Invite Families</AddButton>;
});

const PAGES: Record<Page, DialogPage<Families>> = {
  student_list: { title: "Manage Families", Body: StudentList, Footer: InviteButton },
  single_student: {
    title: "Edit Families",
    Body: SingleStudent,
    Footer: InviteButton,
    // The model keeps its chosen student on the way back; Rows needs it to find the row for the
    // focus.
    back: (model) => model.returnTo("student_list"),
  },
};

export default pagedDialog(
  PAGES,
  ({ dialog, classId }: { dialog: OpenDialog<unknown>; classId: string }) => new Families(dialog, classId),
);
