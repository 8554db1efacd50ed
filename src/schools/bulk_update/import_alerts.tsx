import { SupportLink } from "../people/support_link";

/** The older imports read files in the browser, and were never made to work in this one. */
export function unsupportedBrowser(what: "school" | "skills") {
  return (
    <>
      The {what} import process is not supported in this browser. Please use Chrome or Firefox, or contact{" "}
      <SupportLink /> for assistance.
    </>
  );
}
