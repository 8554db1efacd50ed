/*
 * Lets one check skills in a list and closes with the ids of the checked ones. SkillChoice holds
 * the checks and brings the sections; the ids that the caller passes are checked first, then
 * loading starts. Until the sections are there, the page waits and can't be confirmed, while the
 * exit button dismisses the dialog without a result.
 */
import { runInAction } from "mobx";
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { ExitButton } from "../../console/elements/exit_button";
import { ModalHeader } from "../../console/elements/modal_header";
import { CheckButton } from "../../console/elements/square_buttons";
import { Waiting } from "../../console/paged_dialog/paged_dialog";
import { Button } from "../../design/core/button";
import { DialogActions, DialogContent } from "../../design/core/dialog";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { Add } from "../../design/icons/add";
import { SkillChoice, TaggedSkillsList } from "../../journal";

interface TagSkillsDialogProps {
  /** Closes with the ids of the chosen skills, joined with commas. */
  dialog: OpenDialog<string>;
  /** Those that are chosen already. */
  skillIds?: string;
  classId?: string;
  promptId?: string;
  orgId?: string;
}

/** Chooses the skills that an activity asks for. */
export default observer(function TagSkillsDialog({ dialog, skillIds, ...place }: TagSkillsDialogProps) {
  // Made once for as long as the dialog is mounted, so checks survive redraws. A later change of
  // classId, promptId or orgId doesn't make another one.
  const [choice] = useState(() => new SkillChoice({ ...place, useClassGradeLevel: false }, Infinity));
  useEffect(() => {
    runInAction(() => {
      // Splitting an empty text gives one empty piece, which would count as a checked skill
      // without the filter: "a,,b" checks a and b. The score is a filler, as the list below
      // ignores scores.
      for (const skill_id of skillIds?.split(",").filter(Boolean) ?? []) {
        choice.checkedSkills.set(skill_id, { skill_id, score: 0 });
      }
    });
    void choice.load();
  }, [choice, skillIds]);
  const isReady = choice.skillSections !== null;
  return (
    <>
      <ModalHeader
        title="Tag Skill"
        endButton={
          <CheckButton
            disabled={!isReady}
            onClick={() => dialog.close([...choice.checkedSkills.keys()].join(","))}
          />
        }
      >
        <ExitButton onClick={() => dialog.dismiss()} />
      </ModalHeader>
      <DialogContent>
        {isReady ? <TaggedSkillsList choice={choice} ignoreScore /> : <Waiting />}
      </DialogContent>
      <DialogActions>
        <Button variant="outlined" startIcon={<Add size={20} />} onClick={() => void choice.addSkill()}>
          New Skill
        </Button>
      </DialogActions>
    </>
  );
});
