/*
 * Shows the name of a conversation and, for those who may edit, swaps it for a small form.
 * ConversationLabel holds whether editing is on; LabelEditor holds the text being typed and reads
 * progress and errors from the request state on the conversation. Saving closes the form when
 * nothing changed or when the update succeeded. Cancelling clears the request state and closes
 * too.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { Button } from "../../../design/core/button";
import { Form } from "../../../design/core/form";
import { TextField } from "../../../design/core/text_field";
import { Info } from "../../../design/icons/info";
import { t } from "../../../strings";
import type { Conversation } from "../../conversations/conversation";
import { updateConversationLabel } from "../../conversations/conversation_settings";
import styles from "./conversation_label.module.css";
import { conversationTitle } from "./conversation_title";

interface ConversationLabelProps {
  conversation: Conversation;
  canEdit: boolean;
}

/** A name for a conversation; without one it is called after its people. */
export const ConversationLabel = observer(function ConversationLabel({
  conversation,
  canEdit,
}: ConversationLabelProps) {
  const [isEditing, setEditing] = useState(false);
  const text = conversationTitle(conversation);
  // Both are checked, so losing the right to edit while typing brings back the plain name.
  if (canEdit && isEditing) {
    // The editor is mounted anew at each opening, so it starts from the current name and not from
    // text abandoned earlier.
    return <LabelEditor conversation={conversation} close={() => setEditing(false)} />;
  }
  return (
    <>
      <div dir="auto" className={styles.label}>
        {text}
      </div>
      {canEdit && (
        <Button
          variant="outlined"
          instrument="clickEditConversationLabelButton"
          testId=":edit-conversation-label-btn"
          onClick={() => setEditing(true)}
        >
          {t("messaging:conversationLabel.editButtonTitle")}
        </Button>
      )}
    </>
  );
});

/**
 * Characters of a title made from names that are offered as a starting text. An existing label is
 * not cut.
 */
const LONGEST_START = 250;

/**
 * 300 characters become the first 250, trimmed, with three dots after them: 253 at most. Exactly
 * 250 stay as they are.
 */
function shortened(text: string): string {
  return text.length > LONGEST_START ? `${text.slice(0, LONGEST_START).trim()}...` : text;
}

const LabelEditor = observer(function LabelEditor({
  conversation,
  close,
}: {
  conversation: Conversation;
  close: () => void;
}) {
  // Worked out once and then fixed. If people join while somebody types, the comparison in save
  // still uses the text the editor opened with.
  const [start] = useState(() => conversation.label || shortened(conversationTitle(conversation)));
  const [input, setInput] = useState(start);
  // This state belongs to the conversation and outlives the editor.
  const request = conversation.requests.of("updateConversationLabel");
  const { isLoading, error } = request;

  const save = async () => {
    // As a label, the names of the people would stay when others come, and tell them to everybody.
    const isUnchanged = input.trim() === start.trim();
    // Unchanged text closes without a request. A falsy result keeps the form open with what was
    // typed, so it can be sent again. An emptied field is sent as an empty string, which
    // conversationTitle treats as no label, and the names return.
    if (isUnchanged || (await updateConversationLabel(conversation.id, input.trim()))) close();
  };
  const cancel = () => {
    // Otherwise an error from a failed save would still show when the editor is next opened.
    request.forget();
    close();
  };

  return (
    <Form className={styles.editor} onSubmit={save}>
      <TextField
        multiline
        fullWidth
        // eslint-disable-next-line jsx-a11y/no-autofocus -- somebody has just asked for it
        autoFocus
        rows={1}
        maxRows={7}
        aria-label={t("messaging:conversationLabel.editButtonTitle")}
        value={input}
        disabled={isLoading}
        error={error !== undefined}
        helperText={error && t("messaging:conversationLabel.errorSaving")}
        inputClassName={styles.input}
        testId=":edit-label-text-area"
        onChange={({ target }) => setInput(target.value)}
      />
      <div className={styles.actions}>
        <Info size={16} />
        <span className={styles.hint}>{t("messaging:conversationLabel.visible")}</span>
        <Button
          variant="outlined"
          size="small"
          disabled={isLoading}
          instrument="editConversationLabelCancelButtonClick"
          testId=":edit-conversation-label-cancel-btn"
          onClick={cancel}
        >
          {t("common:cancelButtonTitle")}
        </Button>
        <Button
          type="submit"
          variant="contained"
          size="small"
          disabled={isLoading}
          instrument="editConversationLabelSaveButtonClick"
          testId=":edit-conversation-label-save-btn"
        >
          {t("common:save")}
        </Button>
      </div>
    </Form>
  );
});
