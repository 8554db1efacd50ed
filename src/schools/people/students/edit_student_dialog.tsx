/*
 * Shows the paged dialog in which a school's student is edited. EditedStudent owns the dialog's
 * pages and hands the editing itself to a StudentEditor, which in turn gets the model to work
 * with. The pages are the shared editor pages with a few titles, a way back and a footer changed.
 * The footer reads the student's state from the editor and archives or reactivates them through
 * the model.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { EDITOR_PAGES, StudentEditor, type EditorPage } from "../../../classes";
import { PagedDialog, type DialogPage } from "../../../console/paged_dialog/paged_dialog";
import { PagedModel } from "../../../console/paged_dialog/paged_model";
import { accountStore } from "../../../core/account/account_store";
import type { SchoolStudent } from "../../../core/records/class_students";
import { Button } from "../../../design/core/button";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import { changeStudentStatus } from "../../dashboard/student_status";

/** A student as the whole school knows them, in whatever class they are. */
class EditedStudent extends PagedModel<EditorPage, void> {
  readonly editor: StudentEditor;

  constructor(
    dialog: OpenDialog,
    readonly orgId: string,
    student: SchoolStudent,
  ) {
    super(dialog, "studentInfo");
    this.editor = new StudentEditor(this, student, { orgId });
  }

  /**
   * Unsaved work lives in the editor, so the model passes on its answer.
   */
  override get holdsWork(): boolean {
    return this.editor.holdsWork;
  }

  /** As beside it, what was typed is saved. */
  leavePassword = (): void => {
    // With a password typed, going back starts the save and doesn't itself change the page; with
    // none, it returns at once.
    if (this.editor.isPasswordTyped) void this.editor.savePassword();
    else this.returnTo("studentInfo");
  };

  get student(): SchoolStudent {
    return this.editor.student as SchoolStudent;
  }

  /** Teachers of the school change their students, but not who belongs to it. */
  get mayArchive(): boolean {
    return !(accountStore.currentRole === "teacher" && accountStore.isTeacherInOrg(this.orgId));
  }

  /**
   * The dialog is left through the callback given to changeStudentStatus, not simply when the call
   * ends.
   */
  changeStatus = (): Promise<void> =>
    this.once(() => changeStudentStatus(this.student, this.orgId, () => this.leave()));
}

const StatusButton = observer(function StatusButton({ model }: { model: EditedStudent }) {
  const { student, orgId, isBusy, mayArchive, changeStatus } = model;
  if (!mayArchive) return null;
  // Being active is a matter of one school: a student active only in another one is offered "Set
  // Student to Active" here.
  const isActive = student.student_active_org_ids.includes(orgId);
  return (
    <Button
      fullWidth
      variant="contained"
      color={isActive ? "error" : "secondary"}
      disabled={isBusy}
      onClick={() => void changeStatus()}
    >
      {isActive ? "Archive Student" : "Set Student to Active"}
    </Button>
  );
});

/**
 * Entries after the spread win, and each spreads its shared page first, so that only the named
 * properties differ.
 */
const PAGES: Record<EditorPage, DialogPage<EditedStudent>> = {
  ...EDITOR_PAGES,
  studentInfo: { ...EDITOR_PAGES.studentInfo, Footer: StatusButton },
  changePassword: {
    ...EDITOR_PAGES.changePassword,
    title: "Change Password",
    back: (model) => model.leavePassword(),
  },
  manageClasses: { ...EDITOR_PAGES.manageClasses, title: "Manage Classes" },
  editCleverIds: { ...EDITOR_PAGES.editCleverIds, title: "Edit Clever IDs" },
  editClasslinkIds: { ...EDITOR_PAGES.editClasslinkIds, title: "Edit ClassLink IDs" },
};

interface EditStudentDialogProps {
  dialog: OpenDialog;
  orgId: string;
  student: SchoolStudent;
}

export default function EditStudentDialog({ dialog, orgId, student }: EditStudentDialogProps) {
  // The initializer runs on the first render only, so what is typed survives later ones.
  const [model] = useState(() => new EditedStudent(dialog, orgId, student));
  return <PagedDialog model={model} pages={PAGES} />;
}
