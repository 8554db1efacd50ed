/*
 * Draws the search field of the conversation list as a form. The text belongs to the parent: each
 * keystroke goes out through `onChange` and comes back as `searchText`, and the button for
 * clearing is there only while that text isn't empty.
 */
import { IconButton } from "../../../design/core/icon_button";
import { TextField } from "../../../design/core/text_field";
import { Close } from "../../../design/icons/close";
import { Search } from "../../../design/icons/search";
import { t } from "../../../strings";

interface ConversationSearchBarProps {
  searchText: string;
  onChange: (text: string) => void;
  onClear: () => void;
  onSubmit: () => void;
}

export function ConversationSearchBar({
  searchText,
  onChange,
  onClear,
  onSubmit,
}: ConversationSearchBarProps) {
  // With a `tabIndex` of -1 the form can take the focus from code without becoming a stop for Tab;
  // the call to `focus` below depends on it.
  return (
    <form
      tabIndex={-1}
      onSubmit={(event) => {
        // Otherwise the browser would submit the form itself and load the page anew.
        event.preventDefault();
        // Phones put their keyboard away, and Tab goes on from here.
        event.currentTarget.focus();
        onSubmit();
      }}
    >
      <TextField
        id="messages-conversation-search-input"
        fullWidth
        value={searchText}
        placeholder={t("messaging:conversationSearch.placeholder")}
        aria-label={t("messaging:conversationSearch.placeholder")}
        startAdornment={<Search size={20} />}
        onChange={({ target }) => onChange(target.value)}
        endAdornment={
          searchText && (
            <IconButton
              size="small"
              aria-label="Clear Search"
              instrument="clearMessagesSearch"
              eventProperties={{ source: "clear button" }}
              onClick={onClear}
            >
              <Close size={16} />
            </IconButton>
          )
        }
      />
    </form>
  );
}
