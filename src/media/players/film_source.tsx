import { getMimeTypeFromUrl } from "../../core/assets/file_types";
import { playableUrl } from "./media_url";

/**
 * Where a player finds its film. Safari plays no WebM that is called MP4, Chrome no film that is called QuickTime: so
 * MP4 is said of what it is, and of all else the browser makes up its mind when it sees the file.
 */
export function FilmSource({ url }: { url: string | null | undefined }) {
  const type = getMimeTypeFromUrl(url) === "video/mp4" ? "video/mp4" : undefined;
  return <source src={playableUrl(url)} type={type} />;
}
