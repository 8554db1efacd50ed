/*
 * Shows whom an open conversation is with as one row: avatars, the recipients as title, and a
 * subtitle with a role icon. It keeps no state: all of it is derived from the conversation record,
 * and the observer renders it again when observable data it has read changes.
 */
import { observer } from "mobx-react-lite";
import { UserRoleIcon } from "../../../design/icons/user_role_icon";
import type { ConversationRecord } from "../../graphql/records";
import { conversationHeaderSubtitle } from "../list/conversation_subtitle";
import { ListItemLines } from "../list/list_item_lines";
import { ConversationAvatarStack } from "../recipients/conversation_avatar_stack";
import { ConversationRecipientsTitle } from "../recipients/recipients_title";

/** Whom an open conversation is with. */
export const ConversationHeader = observer(function ConversationHeader({
  conversation,
}: {
  conversation: ConversationRecord;
}) {
  // One call yields both, so the words and the icon next to them come from the same reading of the
  // conversation.
  const { text, role } = conversationHeaderSubtitle(conversation);
  return (
    <div data-testid=":conversation-header">
      <ListItemLines
        picture={<ConversationAvatarStack conversation={conversation} iconSize="small" />}
        title={<ConversationRecipientsTitle conversation={conversation} />}
        subtitle={text}
        icon={<UserRoleIcon role={role} />}
      />
    </div>
  );
});
