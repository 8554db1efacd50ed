import { useState } from "react";
import { createRoot } from "react-dom/client";
import { alertService } from "../../../src/console/alerts/alert_service";
import { serviceText } from "../../../src/console/alerts/service_text";
import { dialogList } from "../../../src/console/dialogs/dialog_list";
import { features } from "../../../src/console/features";
import { beginConsole } from "../../../src/console/lifetime";
import { OverlayHost } from "../../../src/design/overlays/dom_overlay";
import { AppThemeContainer } from "../../../src/design/theme/app_theme_container";
import "../../../src/design/theme/base.css";
import { I18NProvider } from "../../../src/strings";

beginConsole();
features.CanvasPreview = ({ fabricData }) => <p>{JSON.stringify(fabricData)}</p>;

const page = (id: string) => ({ id, fabricData: { id } });
const canvasDraft = {
  pageData: ["one", "two", "three"].map(page),
  currentPageId: "three",
  unSavedObjects: [{ type: "image/png" }, { type: "image/png" }, { type: "audio/mp3" }],
};

/** Each opens one dialog; whatever it calls back is noted on the page. */
const dialogs: Record<string, (note: (text: string) => () => void) => void> = {
  alert: (note) => {
    const words = serviceText(
      'Ask <b>Priya</b>.<br><a href="javascript:x()">No</a> <img src=x onerror=x()> <i>1 < 2</i>',
    );
    alertService.openAlertModal("Something went wrong", words, false, note("ok"));
  },
  question: (note) =>
    alertService.openAlertModal("Leave?", "Your post\nis kept.", true, note("ok"), (reason) =>
      note(`cancel: ${String(reason)}`)(),
    ),
  list: () =>
    alertService.openListMessageModal("Students", "Not added:", ["Ada", "Ben", "Cem", "Dia"], 2, true),
  danger: (note) =>
    alertService.openColorMessageModal("Delete?", "Gone for ever.", "Delete", "DANGER", note("deleted")),
  learnMore: (note) =>
    alertService.openLearnMoreModal(
      "Approve?",
      "All see it.",
      "https://x.test",
      "Approve",
      "SUCCESS",
      null,
      note("cancelled"),
    ),
  choice: (note) =>
    alertService.openMultiOptionModal("Draft", "What now?", [
      { text: "Save", status: "SUCCESS", id: "save", callback: note("save") },
      { text: "Cancel", status: "CANCEL", id: "cancel" },
    ]),
  typed: (note) =>
    alertService.openTextConfirmationModal("Delete class", "Type DELETE.", true, "DELETE", (text) =>
      note(text)(),
    ),
  draft: (note) =>
    alertService.openAutosaveModal(
      "Welcome back",
      "Here is your post.",
      { type: "canvas", timestamp: Date.now(), data: canvasDraft },
      note("restore"),
      note("discard"),
    ),
  oldDraft: () =>
    alertService.openAutosaveModal("Welcome back", "Here is your post.", {
      type: "canvas",
      timestamp: Date.now() - 31 * 60_000,
      data: canvasDraft,
    }),
  flash: (note) => alertService.flashSuccess("Saved!", 300, note("closed")),
  network: () => alertService.openNetworkAlertModal(["10.0.0/8", "x"]),
  camera: () => alertService.openCameraOrMicPermissionError("No camera", "Allow the camera."),
  spinner: () => {
    alertService.openSpinnerModal("Uploading…");
  },
  questionThatIsTakenAway: (note) => {
    alertService.openAlertModal("Delete?", "", true, note("ok"), note("cancel"));
    setTimeout(() => dialogList.dismissAll(), 300);
  },
};

function Page() {
  const [notes, setNotes] = useState<string[]>([]);
  const note = (text: string) => () => setNotes((earlier) => [...earlier, text]);
  return (
    <main>
      {Object.entries(dialogs).map(([name, open]) => (
        <button key={name} onClick={() => open(note)}>
          {name}
        </button>
      ))}
      <output>{notes.join(", ")}</output>
    </main>
  );
}

createRoot(document.getElementById("root")!).render(
  <AppThemeContainer>
    <Page />
    <I18NProvider>
      <OverlayHost />
    </I18NProvider>
  </AppThemeContainer>,
);
