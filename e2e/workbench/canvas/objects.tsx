/*
 * Extends the editor on `window` with the inputs that menus, buttons and dialogs of objects need.
 * Style changes go back into the editor through `editor.set`, links are answered from its pages,
 * and most other requests are only noted in its `calls`. Sound and link lookups get small replies
 * made up on the spot, so tests need neither a microphone nor a network. The flags are set first,
 * and the finished inputs then become the state to which `beginAnew` returns.
 */
import { createRoot } from "react-dom/client";
import { KivoraVideo } from "../../../src/canvas/objects/kivora_video";
import type { OverlayInputs } from "../../../src/canvas/object_menu/overlay_inputs";
import { canvasLinkUtils } from "../../../src/canvas/links/canvas_link_utils";
import { CreateQuestionModal, EditQuestionModal } from "../../../src/canvas/question_editor/question_modals";
import type { Question } from "../../../src/canvas/questions/question";
import { flagStore } from "../../../src/core/flags/flag_store";
import { layoutSizeOf, SizeClassContext } from "../../../src/design/layout/size_class";
import { appendToDOMWithPromise, OverlayHost } from "../../../src/design/overlays/dom_overlay";
import { I18NProvider } from "../../../src/strings";
import type { EditorWorkbench } from "./editor";
import "./questions";

// The smallest editor with all that the menus, buttons and dialogs of objects need of it.

const { editor } = window as unknown as EditorWorkbench;

flagStore.take({
  "canvas-object-infinite-clone": "ON",
  "creative-tools-frames-replace-on-delete": true,
  "enable-lock-size": true,
  "canvas-custom-alt-text": true,
  "canvas-keyboard-navigation": true,
  "video-captions-mode": "ON",
  "enable-quiz-canvas-widget": "ON",
  "enable-quiz-drag-and-drop": "ON",
  "max-audio-objects-per-page": 2,
  "enable-question-generation": true,
});

// On a phone the first canvas has stretched the window.
const { width, height } = screen;
/**
 * Gives a callback that adds its name and values to the calls of the editor, in the same form as
 * the editor's own.
 */
const note =
  (name: string) =>
  (...values: unknown[]) =>
    void editor.calls.push([name, ...values]);

const overlayInputs: OverlayInputs = {
  flowType: "create_template",
  // Setting the input renders the canvas again with the new style, as a real editor would do.
  onLabelStylePresetChange: (labelStylePreset) => editor.set({ labelStylePreset }),
  onShapeStylePresetChange: (shapeStylePreset) => editor.set({ shapeStylePreset }),
  duplicateObject: note("duplicateObject"),
  onEditQuestion: note("onEditQuestion"),
  showAudioLimitPill: note("showAudioLimitPill"),
  showAudioDisabledPill: note("showAudioDisabledPill"),
  followExternalLink: note("followExternalLink"),
  onGoToPage: note("onGoToPage"),
  flashLinkDetails: note("flashLinkDetails"),
  getPagesForLinking: () => ({
    relativePages: ["next_page"],
    absolutePages: editor.state.pageIdList
      .filter((id) => id !== editor.state.currentPageId)
      .map((action) => {
        // The number counts the place among all pages, with the current one included. With three
        // pages and the second open, the choices are Page 1 and Page 3.
        const pageNumber = editor.state.pageIdList.indexOf(action) + 1;
        return {
          action,
          pageNumber,
          testId: ":link-add-to-specific-page-btn",
          text: `Page ${pageNumber}`,
          accessibilityLabel: `Link to Page ${pageNumber}`,
          iconSrc: "/images/icons/add_page.svg",
        };
      }),
  }),
  getLinkRefIdFromPageId: (id) => editor.state.getLinkRefIdFromPageId(id),
  getPageDetails(type, destination) {
    const { state } = editor;
    const pages = state.pageIdList;
    if (type === "relative_page") {
      const { linkedPageIndex, title } = canvasLinkUtils.getRelativePageIndexAndTitle(
        destination,
        state.currentPageIndex,
        pages.length,
      );
      // An index past either end finds no page and gives null, while the title stays.
      return { pageId: pages[linkedPageIndex] ?? null, title };
    }
    const pageId = state.getPageIdFromLinkRefId(destination) ?? null;
    const index = pages.indexOf(pageId!);
    // A reference that leads to no page, or to one no longer in the list, has index -1 and counts
    // as deleted. The first page has index 0 and is titled "Page 1".
    return index < 0 ? { pageId: null, title: "Deleted Page" } : { pageId, title: `Page ${index + 1}` };
  },
  async fetchLinkDetails(url) {
    // The end of the address picks the reply: one that ends in "/bad_url" gets the status
    // `bad_url`, and one with none of these endings gets `ok_url`. A test can thus call up each
    // case by what it types.
    const status = /\/(bad_words_url|network_error|links_disabled|bad_url)$/.exec(url)?.[1] ?? "ok_url";
    return { url_status: status, url, title: "Bean plants" };
  },
  // The added ending lets a test tell a stored sound from the one that was handed in.
  uploadAudio: async ({ audioUrl }) => `${audioUrl}?stored`,
  // Saves a fixed sound at once, without a file dialog.
  onPressUploadAudio: (_, save) => save({ audioUrl: "blob:file" }),
  VoicePlayer: ({ src, onExit, style }) => (
    <button data-testid="player" style={style} onClick={onExit}>
      {src}
    </button>
  ),
  ObjectVoiceRecorderPopover: ({ originalAudio, onSave, onExit, style }) => (
    <div data-testid="recorder" style={{ ...style, padding: 20, background: "white" }}>
      {originalAudio}
      <button onClick={() => onSave({ audioUrl: "blob:voice" })}>Save</button>
      <button onClick={() => onSave({})}>Delete recording</button>
      <button onClick={onExit}>Close</button>
    </div>
  ),
};

// Set before the inputs below, whose render then already uses it. A new frame is another component
// to React, so the canvas inside is mounted afresh.
editor.Frame = ({ children }) => (
  <SizeClassContext value={layoutSizeOf(width, height)}>{children}</SizeClassContext>
);
editor.set({
  ...overlayInputs,
  onObjectSelectionChanged(_, preset) {
    // An identifier that starts with "label" changes the label style and any other the shape
    // style. A selection without a preset leaves both as they were.
    const isLabel = preset?.getPresetIdentifier().startsWith("label");
    if (preset) editor.set(isLabel ? { labelStylePreset: preset } : { shapeStylePreset: preset });
  },
  drawingMode: "select",
  pen: { mode: "select", color: "#000000", size: null },
  dimensions: { width, height },
  freeCanvasDimensions: { x: 0, y: 0, width, height: height - 80 },
  flags: flagStore.snapshot(),
});
// Has to follow the call above. Otherwise `beginAnew` would go back to the bare inputs of the
// editor, without the menus.
editor.inputsAtFirst = editor.inputs;

const { ObjectLocking } = window as unknown as EditorWorkbench;
ObjectLocking.isLockSizeEnabled = true;

// The host for dialogs has a root of its own, so closing or restarting the editor doesn't take it
// away.
createRoot(document.body.appendChild(document.createElement("div"))).render(
  <I18NProvider>
    <OverlayHost />
  </I18NProvider>,
);

/** Resolves to the question that was saved, or to nothing. */
function editQuestion(question?: Question): Promise<Question | void> {
  // Saving passes the question to `close` and so becomes the result. Closing is wrapped to pass
  // nothing on, so that no argument of `onClose` can be taken for a question.
  return appendToDOMWithPromise((close) => {
    const props = { onSave: close, onClose: () => close() };
    return question ? (
      <EditQuestionModal {...props} question={question} />
    ) : (
      <CreateQuestionModal {...props} pageId="item_page.1" />
    );
  });
}

const workbench = { KivoraVideo, editQuestion };
export type ObjectsWorkbench = typeof workbench;
// Adds to the globals the editor has already set, so tests on this page can use both.
Object.assign(window, workbench);
