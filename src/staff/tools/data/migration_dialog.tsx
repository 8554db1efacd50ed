/*
 * One dialog for three situations of a region move, chosen by `state`. Two of them merely inform
 * and can just be closed, while "areYouSure" also shows buttons. It closes with true for the
 * confirming button and false for Cancel or the exit button, and the caller acts on that answer.
 */
import { ExitButton } from "../../../console/elements/exit_button";
import { ModalHeader } from "../../../console/elements/modal_header";
import type { OrgInfo } from "../../../core/records/school";
import { Button } from "../../../design/core/button";
import { DialogActions, DialogContent } from "../../../design/core/dialog";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";

const TITLES = {
  inProgress: "Data Migration in Progress!",
  doneMigrating: "Org has Already Migrated",
  areYouSure: "Please Confirm",
};

interface MigrationDialogProps {
  dialog: OpenDialog<boolean>;
  orgData: OrgInfo;
  /**
   * The keys of `TITLES` are the allowed states, so a new title also needs its text in `words`.
   */
  state: keyof typeof TITLES;
  /** Where the data is to go. */
  newRegionPretty?: string;
}

export default function MigrationDialog({ dialog, orgData, state, newRegionPretty }: MigrationDialogProps) {
  const school = `org "${orgData.name}" (${orgData.org_id})`;
  const region = orgData.data_region_pretty;
  // All three texts are built on each render, but `newRegionPretty` appears just in the last, so
  // "areYouSure" needs it. `slice(1)` drops the small "o" to start a sentence: `org "Oak"` becomes
  // `Org "Oak"`.
  const words = {
    inProgress: `Data migration is already in progress for ${school}.`,
    doneMigrating: `O${school.slice(1)} is already in the ${region} region.`,
    areYouSure: `Please confirm that you want to update the data region for ${school} from ${region} to ${newRegionPretty}.`,
  };
  return (
    <>
      <ModalHeader title={TITLES[state]}>
        <ExitButton onClick={() => dialog.close(false)} />
      </ModalHeader>
      <DialogContent>
        <p>{words[state]}</p>
      </DialogContent>
      {state === "areYouSure" && (
        <DialogActions>
          <Button onClick={() => dialog.close(false)}>Cancel</Button>
          <Button variant="contained" onClick={() => dialog.close(true)}>
            Update Data Region
          </Button>
        </DialogActions>
      )}
    </>
  );
}
