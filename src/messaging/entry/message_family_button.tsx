/*
 * Offers one of two buttons, depending on whether the student has family ids. With some, the
 * people are loaded, narrowed to those who may be written to, and passed to openMessagingDraft
 * with the prepared text. Without any, the roles of the class decide whether an invitation is
 * offered at all.
 */
import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { bringOrTell } from "../../console/alerts/or_tell";
import { useLoaded } from "../../core/store/use_loaded";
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
export default function MessageFamilyButton(props: MessageFamilyButtonProps) {
  const { familyIds } = props;
  // The ids serve as the key, so another family mounts a new button with its own load instead of
  // keeping the people of the last one.
  return familyIds.length ? (
    <WriteButton key={familyIds.join(" ")} {...props} />
  ) : (
    <InviteButton {...props} />
  );
}

const WriteButton = observer(function WriteButton(props: MessageFamilyButtonProps) {
  const { text, message, familyIds, disabled } = props;
  // The list can end up empty although there are ids, namely when none of them may be written to.
  // The button is then disabled.
  const family = useLoaded(async () => (await peopleCache.bring(familyIds)).filter(mayWriteTo));
  const write = async () => {
    // After a failed load the button is neither busy nor disabled by its value, so a click gets
    // here and bringOrTell deals with the failure.
    const personRecipients = await bringOrTell(family);
    // Covers both a load that brought nothing and an empty list; the draft stays untouched.
    if (!personRecipients?.length) return;
    await openMessagingDraft(ConversationType.Conversation, { personRecipients, initialMessage: message });
  };
  return (
    <Button
      variant="outlined"
      startIcon={<Messages size={20} />}
      isBusy={!family.value && !family.error}
      instrument="progressSendToFamily"
      testId=":progress-send-to-family"
      disabled={disabled || family.value?.length === 0}
      onClick={() => void write()}
    >
      {text}
    </Button>
  );
});

const InviteButton = observer(function InviteButton(props: MessageFamilyButtonProps) {
  const { text, classId, disabled, onInviteFamily } = props;
  const roles = classDirectory.canMessageRoles(classId);
  // The void keeps the promise from being returned, since React takes what an effect returns for
  // its cleanup.
  useEffect(() => void roles.ensure(), [roles]);
  // Until the roles are known there is no button, rather than a disabled one.
  if (!roles.value?.includes(ClassRecipientRole.Family)) return null;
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
});
