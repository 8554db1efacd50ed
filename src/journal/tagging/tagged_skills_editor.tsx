/*
 * Runs the dialog for tagging a post with skills. The controller, made once per opening, loads the
 * choice and saves it, and the list works directly on that choice. The list and the check button
 * wait until the sections have come, and both are withheld again during saving.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { AddButton } from "../../console/elements/add_button";
import { ModalHeader } from "../../console/elements/modal_header";
import { CheckButton } from "../../console/elements/square_buttons";
import { DialogActions, DialogContent } from "../../design/core/dialog";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { Waiting } from "../making/waiting";
import type { Post } from "../records/posts";
import { ManageTaggedSkillsController } from "./manage_tagged_skills_controller";
import { TaggedSkillsList } from "./tagged_skills_list";

interface TaggedSkillsEditorProps {
  item: Post;
  onSkillsUpdate?: (item: Post) => void;
  dialog: OpenDialog;
}

export default observer(function TaggedSkillsEditor(props: TaggedSkillsEditorProps) {
  const { item, onSkillsUpdate, dialog } = props;
  // Made on the first render only: a later item or onSkillsUpdate from the parent does not reach
  // this controller.
  const [controller] = useState(() => new ManageTaggedSkillsController(item, onSkillsUpdate, dialog));
  useEffect(() => {
    void controller.start();
  }, [controller]);
  const { choice, saving } = controller;
  // Null stands for sections not yet loaded. An empty array counts as ready, so that the list can
  // say that there are no skills.
  const isReady = choice.skillSections !== null;
  return (
    <>
      <ModalHeader
        title="Tag Skill"
        endButton={
          <CheckButton disabled={!isReady || saving.isBusy} onClick={() => void controller.updateSkills()} />
        }
      />
      <DialogContent>
        {isReady && !saving.isBusy ? (
          <TaggedSkillsList choice={choice} />
        ) : (
          <Waiting>{saving.isBusy ? "Saving..." : undefined}</Waiting>
        )}
      </DialogContent>
      <DialogActions>
        <AddButton onClick={() => void choice.addSkill()}>New Skill</AddButton>
      </DialogActions>
    </>
  );
});
