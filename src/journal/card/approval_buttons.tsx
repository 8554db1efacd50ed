/*
 * Draws the buttons that approve a post, send it back or delete it. It decides nothing itself:
 * each button takes its handler and test id from the caller, and a sendBack of false leaves that
 * button out.
 */
import { observer } from "mobx-react-lite";
import { Button } from "../../design/core/button";
import { Check } from "../../design/icons/check";
import { Delete } from "../../design/icons/delete";
import { Undo } from "../../design/icons/undo";
import { nameDeed } from "../records/item_label";
import type { Post } from "../records/posts";

/**
 * Spread onto a Button after its own props, so a key added here that the button sets already, such
 * as variant, would win over it.
 */
interface Decision {
  testId: string;
  instrument?: string;
  onClick: () => void;
}

interface ApprovalButtonsProps {
  /** Says of which post, where there are others. */
  item?: Post;
  approve: Decision;
  /** Not where nobody would go on with it. */
  sendBack: Decision | false;
  remove: Decision;
}

/** What a teacher may decide about a post that waits. */
export const ApprovalButtons = observer(function ApprovalButtons(props: ApprovalButtonsProps) {
  const { item, approve, sendBack, remove } = props;
  // Without an item this is undefined, so no label is set and the button's visible words name it.
  const name = (deed: string) => item && nameDeed(deed, item);
  return (
    <>
      <Button
        variant="contained"
        color="secondary"
        startIcon={<Check size={20} />}
        aria-label={name("Approve")}
        {...approve}
      >
        Approve
      </Button>
      {sendBack && (
        <Button
          variant="outlined"
          startIcon={<Undo size={20} />}
          aria-label={name("Send Back")}
          {...sendBack}
        >
          Send Back
        </Button>
      )}
      <Button
        variant="outlined"
        color="error"
        startIcon={<Delete size={20} />}
        aria-label={name("Delete")}
        {...remove}
      >
        Delete
      </Button>
    </>
  );
});
