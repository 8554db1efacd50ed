import { buildSettings } from "../../core/build_settings";
import { Link } from "../../design/core/link";

/** The older imports read files in the browser, and were never made to work in this one. */
export function unsupportedBrowser(what: "school" | "skills") {
  return (
    <>
      The {what} import process is not supported in this browser. Please use Chrome or Firefox, or contact{" "}
      <Link href={buildSettings.supportRequestUrl} target="_blank">
        Kivora Support
      </Link>{" "}
      for assistance.
    </>
  );
}
