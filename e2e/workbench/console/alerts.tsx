/*
 * Shows one button for each entry of `dialogs`. A press calls the entry, waits for the promise of
 * its answer and adds that answer to the list in the output. The dialogs are opened by plain
 * function calls, while an `OverlayHost` is mounted beside the page.
 */
import { useState } from "react";
import { createRoot } from "react-dom/client";
import "../../../src/design/theme/base.css";
import { tellInvalidNetworks } from "../../../src/console/alerts/network_alert";
import { tell } from "../../../src/design/dialogs/ask";
import { askForText } from "../../../src/design/dialogs/ask_for_text";
import { openDialog } from "../../../src/design/dialogs/open_dialog";
import { tellFailure } from "../../../src/design/dialogs/tell_failure";
import { OverlayHost } from "../../../src/design/overlays/dom_overlay";
import { ShortList } from "../../../src/design/text/short_list";
import type { UnfinishedPost } from "../../../src/journal/unfinished/unfinished_post";
import DraftAlert from "../../../src/journal/unfinished/draft_alert";
import { I18NProvider } from "../../../src/strings";

const page = (id: string) => ({ id, fabricData: { objects: [] } });
/**
 * The cast by way of `unknown` lets the record hold just these fields. The compiler therefore
 * won't tell when the alert starts to read another one.
 */
const draft = (timestamp: number) =>
  ({
    personId: "person.1",
    type: "canvas",
    timestamp,
    data: {
      pageData: ["one", "two", "three"].map(page),
      currentPageId: "three",
      unSavedObjects: [{ type: "image/png" }, { type: "image/png" }, { type: "audio/mp3" }],
    },
  }) as unknown as UnfinishedPost;

const openDraft = (timestamp: number) =>
  openDialog<"edit" | "delete">((dialog) => <DraftAlert dialog={dialog} record={draft(timestamp)} />, {
    name: "draft",
    closesOnEscape: false,
  }).result;

const FAILURE = {
  error_title: "Something went wrong",
  error_message: "Ask Priya.",
};

/** Each opens a dialog; its answer is noted on the page. */
const dialogs: Record<string, () => Promise<unknown> | undefined> = {
  failure: () => {
    // Two failures are told in a row. The first promise is dropped, so only the answer to the
    // second is noted.
    void tellFailure(FAILURE);
    return tellFailure(FAILURE);
  },
  "failure with a button": () =>
    tellFailure({ ...FAILURE, error_alert_button: { title: "Why?", action: "close" } }),
  list: () =>
    tell({ title: "Students", message: <ShortList entries={["Ada", "Ben", "Cem", "Dia"]} most={2} /> }),
  typed: () => askForText({ title: "Delete class", message: "Type DELETE.", requiredText: "DELETE" }),
  // The time is taken at the press and not at load. The old draft below lies 31 * 60,000 =
  // 1,860,000 ms, or 31 minutes, before it.
  draft: () => openDraft(Date.now()),
  "old draft": () => openDraft(Date.now() - 31 * 60_000),
  network: () => tellInvalidNetworks(["10.0.0/8", "x"]),
};

function Page() {
  const [notes, setNotes] = useState<string[]>([]);
  const open = async (name: string) => {
    // `String` also turns a missing answer into a note, "undefined". If the promise rejects,
    // nothing is added.
    const answer = String(await dialogs[name]!());
    // Several dialogs can be waiting at once. Building on the earlier list, and not on `notes` as
    // it was at the press, keeps answers that came in meanwhile; they stand in the order of
    // answering.
    setNotes((earlier) => [...earlier, answer]);
  };
  return (
    <main>
      {Object.keys(dialogs).map((name) => (
        <button key={name} onClick={() => void open(name)}>
          {name}
        </button>
      ))}
      <output>{notes.join(", ")}</output>
    </main>
  );
}

createRoot(document.getElementById("root")!).render(
  <>
    <Page />
    <I18NProvider>
      <OverlayHost />
    </I18NProvider>
  </>,
);
