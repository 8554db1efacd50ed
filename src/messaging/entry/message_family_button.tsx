import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { Button } from "../../design/core/button";
import { Messages } from "../../design/icons/messages";
import { classDirectory } from "../audiences/class_directory";
import { ClassRecipientRole, ConversationType } from "../graphql/enums";
import { mayWriteTo, peopleCache } from "../people/people_cache";
import { openMessagingDraft } from "./open_messaging_draft";

interface MessageFamilyButtonProps {
  text: string;
  /** Stands ready in the draft. */
  message: string;
  classId: string;
  familyIds: readonly string[];
  disabled?: boolean;
  /** For a student without a family. */
  onInviteFamily: () => void;
}

/** Begins a message to a student's family, or invites one where the class may write to families. */
export default observer(function MessageFamilyButton(props: MessageFamilyButtonProps) {
  const { text, message, classId, familyIds, disabled, onInviteFamily } = props;
  const family = peopleCache.getAll(familyIds);
  const isMissing = !family;
  useEffect(() => {
    if (isMissing) void peopleCache.updateBasicPeopleCache(familyIds);
  }, [isMissing, familyIds]);
  useEffect(() => void classDirectory.loadCanMessageRoles(classId), [classId]);
  if (!familyIds.length) {
    if (!classDirectory.canMessageRoles(classId)?.includes(ClassRecipientRole.Family)) return null;
    return (
      <Button
        variant="outlined"
        startIcon={<Messages size={20} />}
        instrument="progressInviteFamilies"
        testId=":progress-invite-families"
        disabled={disabled}
        onClick={onInviteFamily}
      >
        {text}
      </Button>
    );
  }
  const recipients = family?.filter(mayWriteTo) ?? [];
  return (
    <Button
      variant="outlined"
      startIcon={<Messages size={20} />}
      isBusy={!family}
      instrument="progressSendToFamily"
      testId=":progress-send-to-family"
      disabled={disabled || !recipients.length}
      onClick={() =>
        void openMessagingDraft(ConversationType.Conversation, {
          personRecipients: recipients,
          initialMessage: message,
        })
      }
    >
      {text}
    </Button>
  );
});
