import { observer } from "mobx-react-lite";
import type { ComponentType } from "react";
import { CaptionEditor } from "../caption/caption_editor";
import { saveCaption } from "../caption/save_caption";
import { chooseAudioFile } from "../assets/choose_audio_file";
import { useEditor } from "../editor_context";
import type { Overlay } from "../editor_store";

/** What opens over the page, by its name. */
const OVERLAYS: { [name in Overlay]?: ComponentType } = {
  caption: PageCaptionEditor,
};

export const Overlays = observer(function Overlays() {
  const { overlay } = useEditor();
  const Content = overlay && OVERLAYS[overlay];
  return Content && <Content />;
});

function PageCaptionEditor() {
  const editor = useEditor();
  return (
    <CaptionEditor
      captionData={editor.pages.drawingState!.currentCaptionData()}
      saveCaptionData={(caption) => saveCaption(editor, caption)}
      contentDimensions={editor.canvas.contentDimensions!}
      onPressUpload={(_event, save, onFileSelected) => {
        void chooseAudioFile(editor).then((sound) => {
          if (!sound) return;
          onFileSelected();
          save(sound);
        });
      }}
    />
  );
}
