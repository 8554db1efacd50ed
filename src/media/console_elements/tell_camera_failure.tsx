import { HELP_CENTER_URLS } from "../../console/constants/links";
import { tell } from "../../design/dialogs/ask";
import { getMediaService } from "./get_media_service";

/** `name` is that of the browser's error. */
export function tellCameraFailure(name: string): Promise<boolean> {
  const message = (
    <>
      {getMediaService.getErrorMessage(name)}{" "}
      <a href={HELP_CENTER_URLS.cameraPermissions} target="_blank" rel="noopener noreferrer">
        Learn More
      </a>
    </>
  );
  return tell({ title: getMediaService.getErrorTitle(name), message });
}
