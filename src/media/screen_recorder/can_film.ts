import { deviceInfo } from "../../core/environment/device_info";

/** Posts carry films of this type, whatever the browser calls it. */
export const FILM_TYPE = "video/webm";

/** Safari films, too, but older ones in no type that posts take. Whoever offers a camera for films asks first. */
export function canFilm(): boolean {
  return deviceInfo.hasUserMedia && "MediaRecorder" in globalThis && MediaRecorder.isTypeSupported(FILM_TYPE);
}
