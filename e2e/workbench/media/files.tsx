import { useState } from "react";
import { createRoot } from "react-dom/client";
import "../../../src/console/service_registry";
import { services, startServices } from "../../../src/console/services";
import { OverlayHost } from "../../../src/design/overlays/dom_overlay";
import { AppThemeContainer } from "../../../src/design/theme/app_theme_container";
import { GoogleDrivePicker } from "../../../src/media/drive/google_drive_picker";
import { FileUploadModal } from "../../../src/media/files/file_upload_modal";
import { I18NProvider, loadi18nNamespaces } from "../../../src/strings";

startServices({ router: () => ({ location: { path: "/" } }) as never });
services.featureFlagsService.update({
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

const tell =
  (name: string) =>
  (...values: unknown[]) =>
    void window.chosen.push([name, ...values]);

function Sheet() {
  const [isOpen, setOpen] = useState(false);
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

const pieces = {
  sheet: () => <Sheet />,
  drive: () => (
    <GoogleDrivePicker
      isProcessingFn={tell("processing")}
      setupUploadedFilesFn={tell("files")}
      invalidSetOfFileUploadsFn={tell("mixture")}
    />
  ),
};

await loadi18nNamespaces();
const Piece = pieces[location.hash.slice(1) as keyof typeof pieces];
createRoot(document.getElementById("root")!).render(
  <I18NProvider>
    <AppThemeContainer>
      <div style={{ padding: 24, maxWidth: 600 }}>
        <Piece />
      </div>
      <OverlayHost />
    </AppThemeContainer>
  </I18NProvider>,
);
