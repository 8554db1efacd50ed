import { Button } from "../../design/core/button";
import { Check } from "../../design/icons/check";
import { Delete } from "../../design/icons/delete";
import { Undo } from "../../design/icons/undo";

interface Decision {
  testId: string;
  instrument?: string;
  onClick: () => void;
}

/** What a teacher may decide about a post that waits. */
export function ApprovalButtons(props: { approve: Decision; sendBack: Decision; remove: Decision }) {
  return (
    <>
      <Button variant="contained" color="secondary" startIcon={<Check size={20} />} {...props.approve}>
        Approve
      </Button>
      <Button variant="outlined" startIcon={<Undo size={20} />} {...props.sendBack}>
        Send Back
      </Button>
      <Button variant="outlined" color="error" startIcon={<Delete size={20} />} {...props.remove}>
        Delete
      </Button>
    </>
  );
}
