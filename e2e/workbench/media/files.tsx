/*
 * Mounts one piece for recording, choosing or showing media, picked by the name after "#" in the
 * address. Handlers made by `tell` append what a piece hands over to `window.chosen`. The photo
 * and the audio variables are made once for the whole page and also put on `window`, so they
 * outlast a piece that is taken away.
 */
import { observable } from "mobx";
import { useState } from "react";
import { createRoot } from "react-dom/client";
import { connectAllFeatures } from "../../../src/app/connect_features";
import { beginConsole } from "../../../src/console/lifetime";
import { router } from "../../../src/console/router/console_router";
import { flagStore } from "../../../src/core/flags/flag_store";
import { OverlayHost } from "../../../src/design/overlays/dom_overlay";
import type { AudioVars } from "../../../src/media/console_elements/audio_clip";
import { AudioClipRecorder } from "../../../src/media/console_elements/audio_clip_recorder";
import { FileUpload } from "../../../src/media/console_elements/file_upload";
import { ImageCapture } from "../../../src/media/console_elements/image_capture";
import { ImageCaptureMobile } from "../../../src/media/console_elements/image_capture_mobile";
import { ItemAudioCaption } from "../../../src/media/console_elements/item_audio_caption";
import { Photo } from "../../../src/media/console_elements/photo";
import { GoogleDrivePicker } from "../../../src/media/drive/google_drive_picker";
import FileUploadModal from "../../../src/media/files/file_upload_modal";
import { I18NProvider, loadi18nNamespaces } from "../../../src/strings";

const ignore = () => {};
connectAllFeatures();
beginConsole();
// The table is empty and the router isn't started here; the pieces are rendered without any route.
router.connect({}, { locationChanged: ignore, routeSucceeded: ignore, routeFailed: ignore });
flagStore.take({
  "max-pages-file-picker": 3,
  "max-video-size-creative-tools": 100_000,
  "image-resize-max-dimension": 2048,
});

declare global {
  interface Window {
    /** What the pieces handed over. */
    chosen: [name: string, ...values: unknown[]][];
  }
}
window.chosen = [];

/**
 * `tell("error")("x")` appends `["error", "x"]`. `void` keeps the new length of the array from
 * being returned to the piece.
 */
const tell =
  (name: string) =>
  (...values: unknown[]) =>
    void window.chosen.push([name, ...values]);

function Sheet() {
  const [isOpen, setOpen] = useState(false);
  // Notes the choice and then closes the sheet. The tags are spread into an array because a `Set`
  // turns into an empty object in JSON; without tags, `undefined` is noted.
  const take = (name: string) => (file: unknown, tags?: Set<string>) => {
    tell(name)(file, tags && [...tags]);
    setOpen(false);
  };
  return (
    <>
      <button type="button" onClick={() => setOpen(true)}>
        Open
      </button>
      <FileUploadModal
        open={isOpen}
        onClose={() => setOpen(false)}
        includeGoogleDrive
        onSelectImages={take("images")}
        onSelectVideo={take("video")}
        onSelectAudio={take("audio")}
        onSelectPDF={take("pdf")}
      />
    </>
  );
}

const photo = new Photo();
/**
 * Observable, so pieces that observe it redraw when a script changes a field through `window`.
 */
const audioVars: AudioVars = observable({});
Object.assign(window, { photo, audioVars });
declare global {
  interface Window {
    photo: Photo;
    audioVars: AudioVars;
  }
}

/**
 * Functions and not elements, so only the piece asked for is built.
 */
const pieces = {
  picture: () => <FileUpload photo={photo} errorFn={tell("error")} />,
  camera: () => <ImageCapture photo={photo} isModal />,
  phoneCamera: () => <ImageCaptureMobile photo={photo} isModal onErrorFn={tell("error")} />,
  voice: () => <AudioClipRecorder audioVars={audioVars} />,
  // The text mixes a web address, markup, a mail address and a line break, followed by 60 * 17 =
  // 1,020 characters of filler.
  caption: () => (
    <ItemAudioCaption
      item={{
        item_id: "item.1",
        primary_item_type: "video",
        text: `See www.kivora.test/a or <b>ask</b> mia@kivora.test.\n${"All about beans. ".repeat(60)}`,
      }}
    />
  ),
  sheet: () => <Sheet />,
  drive: () => (
    <GoogleDrivePicker
      isProcessingFn={tell("processing")}
      setupUploadedFilesFn={tell("files")}
      invalidSetOfFileUploadsFn={tell("mixture")}
    />
  ),
};

/**
 * The name must be a key of `pieces`: the cast checks nothing at run time, and an unknown name
 * would throw.
 */
function Bench() {
  // Once false, it stays so until the page is loaded again. The piece is unmounted, and its
  // cleanup runs while the overlays stay.
  const [isShown, setShown] = useState(true);
  return (
    <>
      {isShown && pieces[location.hash.slice(1) as keyof typeof pieces]()}
      <button type="button" onClick={() => setShown(false)}>
        Take away
      </button>
    </>
  );
}

// The strings are loaded before the first render, so no piece is drawn without them.
await loadi18nNamespaces();
createRoot(document.getElementById("root")!).render(
  <I18NProvider>
    <div style={{ padding: 24, maxWidth: 600 }}>
      <Bench />
    </div>
    <OverlayHost />
  </I18NProvider>,
);
