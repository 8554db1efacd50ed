/*
 * Draws what lies over the page: the overlay that the editor names, if there is one, and the
 * introduction to frames. The two are independent, so the introduction can open while the frames
 * picker stays where it is.
 */
import { observer } from "mobx-react-lite";
import type { ComponentType } from "react";
import { CaptionEditor } from "../caption/caption_editor";
import { keepCaptionDraft, saveCaption } from "../caption/save_caption";
import { chooseAudioFile } from "../assets/choose_audio_file";
import { useEditor } from "../editor_context";
import type { Overlay } from "../editor_store";
import { LinkAdderModal } from "../links/link_adder_modal";
import { BackgroundPicker } from "../pickers/background_picker";
import { ShortcutPicker } from "../pickers/shortcut_picker";
import { FramesNuxModal } from "../pickers/frames_nux_modal";
import { ShapePicker } from "../pickers/shape_picker";

export default observer(function Overlays() {
  const { overlay, framesHint } = useEditor();
  // The table stands further down, which works because it is read only when drawing, after the
  // whole module has run.
  const Content = overlay && OVERLAYS[overlay];
  return (
    <>
      {Content && <Content />}
      {framesHint.isShown && <FramesNuxModal />}
    </>
  );
});

const PageCaptionEditor = observer(function PageCaptionEditor() {
  const editor = useEditor();
  return (
    <CaptionEditor
      captionData={editor.pages.currentCaption!}
      saveCaptionData={(caption) => saveCaption(editor, caption)}
      onChange={(caption) => keepCaptionDraft(editor, caption)}
      contentDimensions={editor.canvas.contentDimensions!}
      onPressUpload={(_event, save, onFileSelected) => {
        void chooseAudioFile(editor).then((sound) => {
          // Without a sound neither callback runs, and the caption stays as it was. Otherwise the
          // caption editor first hears that a file was selected and then receives it through its
          // own save.
          if (!sound) return;
          onFileSelected();
          save(sound);
        });
      }}
    />
  );
});

/** What opens over the page, by its name. */
const OVERLAYS: { [name in Overlay]: ComponentType } = {
  caption: PageCaptionEditor,
  shapes: ShapePicker,
  frames: ShortcutPicker,
  background: BackgroundPicker,
  link: LinkAdderModal,
};
