/*
 * Mounts the recipient search of a new conversation with the class chooser and the audit's date
 * range dialog, for work on them outside the rest of the app. The account named in the address's
 * hash is opened and the flags are refreshed before anything is drawn. Chosen classes go into the
 * draft under the placeholder conversation id, which the search input is given too. The range
 * dialog's result is printed as JSON, where it can be read from the page.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { createRoot } from "react-dom/client";
import { openAccount } from "../../../src/core/account/open_account";
import { flagStore } from "../../../src/core/flags/flag_store";
import { OverlayHost } from "../../../src/design/overlays/dom_overlay";
import "../../../src/design/theme/base.css";
import { ClassChooserDialog } from "../../../src/messaging/audiences/class_chooser_dialog";
import { openAuditDateRange } from "../../../src/messaging/audit/dialogs";
import { DRAFT_CONVERSATION_ID } from "../../../src/messaging/graphql/placeholder_ids";
import { draftRecipients } from "../../../src/messaging/people/draft_recipients";
import { RecipientSearchInput } from "../../../src/messaging/screens/recipients/recipient_search_input";
import { I18NProvider } from "../../../src/strings";

/** The recipients of a new conversation, for whoever the address names. */
const Draft = observer(function Draft() {
  const draft = draftRecipients.of(DRAFT_CONVERSATION_ID);
  const [isFocused, setFocused] = useState(false);
  const [isChoosing, setChoosing] = useState(false);
  const [range, setRange] = useState("");
  return (
    <main style={{ display: "flex", flexDirection: "column", height: "100dvh" }}>
      <h1>New Conversation</h1>
      <RecipientSearchInput
        draft={draft}
        openAddClassesDialog={() => setChoosing(true)}
        isClosedToGroup={false}
        open
        isAutocompleteFocused={isFocused}
        setAutocompleteFocused={setFocused}
        fullScreen={innerWidth < 600}
      />
      <ClassChooserDialog
        isOpen={isChoosing}
        onClose={() => setChoosing(false)}
        onChooseClasses={(keys) => {
          draft.addClassRoleKeys(keys);
          setChoosing(false);
        }}
      />
      <button type="button" onClick={async () => setRange(JSON.stringify(await openAuditDateRange().result))}>
        Days
      </button>
      <output>{range}</output>
    </main>
  );
});

/**
 * The hash is split before its parts are decoded, so `#a%2Fb/c` gives "a/b" and "c": an encoded
 * slash stays inside its part.
 */
const [personId, authToken] = location.hash.slice(1).split("/").map(decodeURIComponent);
await openAccount({ personId, authToken });
await flagStore.refresh();

createRoot(document.getElementById("root")!).render(
  <I18NProvider>
    <Draft />
    <OverlayHost />
  </I18NProvider>,
);
