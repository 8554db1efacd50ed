import { getBlobFromDataUrl } from "../../core/assets/data_urls";
import { WebEvents } from "../../design/events/web_events";
import { onConsoleEnd } from "../lifetime";

/** What the screenshot extension sends. */
interface Screenshot {
  type: "screenshot";
  siteURL: string;
  imageDataURI: string;
  mimeType?: string;
  cropBounds?: unknown;
  destination?: string;
}

/** Connects an open canvas with the extension that takes screenshots of other pages. */
export class BrowserExtensionService {
  /** Lets the extension know whether there is a canvas. */
  registerCanvasLoadedListeners(): void {
    const tellOpen = () => window.postMessage("canvasLoaded", window.location.origin);
    const tellClosed = () => window.postMessage("canvasUnloaded", window.location.origin);
    document.addEventListener("canvasLoaded", tellOpen);
    document.addEventListener("canvasLoadedInResponseToQuery", tellOpen);
    document.addEventListener("canvasUnloaded", tellClosed);
    onConsoleEnd(() => {
      document.removeEventListener("canvasLoaded", tellOpen);
      document.removeEventListener("canvasLoadedInResponseToQuery", tellOpen);
      document.removeEventListener("canvasUnloaded", tellClosed);
      this.deregisterDrawingContentListener();
    });
  }

  /** While it listens, screenshots reach the canvas as pictures to add. */
  registerDrawingContentListener(): void {
    window.addEventListener("message", addScreenshot);
  }

  deregisterDrawingContentListener(): void {
    window.removeEventListener("message", addScreenshot);
  }
}

/** The extension speaks from within this very page; frames and other windows don't count. */
function addScreenshot({ data, origin, source }: MessageEvent<unknown>): void {
  if (origin !== window.location.origin || source !== window || !isScreenshot(data)) return;
  const { siteURL, imageDataURI, mimeType, cropBounds, destination } = data;
  WebEvents.dispatch(document, "canvasUpdate", {
    action: "add_image",
    siteURL,
    imageURL: imageDataURI,
    file: getBlobFromDataUrl(imageDataURI),
    bounds: cropBounds,
    mimeType,
    ...(destination === "open_tab" && { animation: cropBounds ? "bounce" : "fadeIn" }),
  });
}

function isScreenshot(data: unknown): data is Screenshot {
  const { type, siteURL, imageDataURI } = (data ?? {}) as Partial<Screenshot>;
  return (
    type === "screenshot" &&
    typeof imageDataURI === "string" &&
    imageDataURI.startsWith("data:image/") &&
    /^https?:/i.test(siteURL ?? "")
  );
}

export const browserExtensionService = new BrowserExtensionService();
