/*
 * Lets a teacher pick one of several schools and closes the dialog with its id, as soon as the
 * caller's check accepts it.
 */
import { useState } from "react";
import { ModalHeader } from "../../console/elements/modal_header";
import { SelectOrgContainer } from "../../console/elements/select_org_container";
import type { OrgSummary } from "../../core/records/school";
import { DialogContent } from "../../design/core/dialog";
import type { OpenDialog } from "../../design/dialogs/open_dialog";

interface SelectASchoolProps {
  dialog: OpenDialog<string>;
  schools: readonly OrgSummary[];
  /** Tells the reason itself when it refuses a school. */
  isAccepted: (orgId: string) => boolean;
}

/** For teachers who work at several schools. */
export default function SelectASchool({ dialog, schools, isAccepted }: SelectASchoolProps) {
  const [selectedOrg, setSelectedOrg] = useState<string>();
  return (
    <>
      <ModalHeader title="Select A School" />
      <DialogContent>
        <SelectOrgContainer
          orgsToChooseFrom={schools}
          selectedOrg={selectedOrg}
          onSelect={(orgId) => {
            // Marked before the check, so that a refused school is still shown as the chosen one.
            // The dialog then stays open, and another school can be picked.
            setSelectedOrg(orgId);
            if (isAccepted(orgId)) dialog.close(orgId);
          }}
        />
      </DialogContent>
    </>
  );
}
