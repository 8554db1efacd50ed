/*
 * Draws the form for creating, editing or just viewing a skill, and leaves its state and saving to
 * ManageSkillsController. Fields write straight into the controller's observable input, and the
 * component, being an observer, redraws from it. The check button and the Enter key lead to the
 * same save(). A locked skill shows the same fields without the means to change them, and a note
 * below.
 */
import { runInAction } from "mobx";
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { GRADE_LEVELS_WITH_ALL } from "../../console/constants/grades";
import { ExitButton } from "../../console/elements/exit_button";
import { ModalHeader } from "../../console/elements/modal_header";
import { CheckButton } from "../../console/elements/square_buttons";
import type { SkillRecord } from "../../core/records/skill";
import { DialogActions, DialogContent } from "../../design/core/dialog";
import { Select } from "../../design/core/select";
import { TextField } from "../../design/core/text_field";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { Waiting } from "../making/waiting";
import { ManageSkillsController, type SkillInput } from "./manage_skills_controller";
import styles from "./skill_form.module.css";

interface SkillFormProps {
  /** Without one, the form makes one. */
  skill?: SkillRecord;
  dialog: OpenDialog<SkillRecord>;
}

export default observer(function SkillForm({ skill, dialog }: SkillFormProps) {
  // Made once and kept across renders. The input lives in it, so the text survives while the form
  // gives way to the waiting sign, and is there again if the save fails.
  const [controller] = useState(() => new ManageSkillsController(dialog, skill));
  // The void matters: React takes what an effect returns for a cleanup function, and start()
  // returns a promise. As it runs after the first render, the grade of a new skill may change from
  // "All" once the class has come.
  useEffect(() => void controller.start(), [controller]);
  // save can be taken out of the controller because it is an arrow function and keeps its this.
  const { inputData, isLocked, isSaving, save } = controller;
  // Builds the props that the text fields share. The name ties value and change to one key of the
  // input, so field("code", ...) reads and writes inputData.code.
  const field = (name: keyof SkillInput, label: string, placeholder: string) => ({
    label,
    placeholder,
    fullWidth: true,
    readOnly: isLocked,
    value: inputData[name],
    // Wrapped in an action, since it changes observable state from an event handler.
    onChange: ({ target }: { target: { value: string } }) =>
      runInAction(() => (inputData[name] = target.value)),
  });
  return (
    <>
      <ModalHeader
        title={skill ? "Skill Info" : "New Skill"}
        endButton={!isLocked && <CheckButton disabled={isSaving} onClick={() => void save()} />}
      >
        <ExitButton onClick={() => dialog.dismiss()} />
      </ModalHeader>
      <DialogContent>
        {isSaving ? (
          <Waiting>Saving...</Waiting>
        ) : (
          <form
            className={styles.form}
            onSubmit={(event) => {
              // Otherwise the browser would submit the form itself and load the page anew.
              event.preventDefault();
              // The check button is gone for a locked skill, but the hidden submit button isn't,
              // so Enter still gets here and has to be stopped.
              if (!isLocked) void save();
            }}
          >
            <TextField autoFocus={!skill} {...field("name", "Name*", "Reading Comprehension")} />
            <TextField {...field("code", "Quick Code*", "4.ELA.1")} />
            <Select
              label="Grade"
              fullWidth
              disabled={isLocked}
              value={inputData.grade_level}
              options={GRADE_LEVELS_WITH_ALL.map((grade) => ({ value: grade as string, label: grade }))}
              onChange={(grade) => runInAction(() => (inputData.grade_level = grade))}
            />
            <TextField {...field("subject", "Subject", "English")} />
            <TextField {...field("category", "Category", "Literacy")} />
            <TextField multiline rows={4} {...field("description", "Description", "Describe skill...")} />
            <p className={styles.hint}>*Name and/or quick code are required.</p>
            {/* Enter in a field saves. */}
            <button type="submit" hidden>
              Save
            </button>
          </form>
        )}
      </DialogContent>
      {isLocked && (
        <DialogActions className={styles.locked}>
          <p>
            This skill is shared across your school and can only be modified by school administrators. Please
            contact your school administrators for assistance.
          </p>
        </DialogActions>
      )}
    </>
  );
});
