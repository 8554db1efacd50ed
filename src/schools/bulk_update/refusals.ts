import { CSV_UPDATE_MODEL_TYPES } from "../../console/constants/school_tables";
import type { AlertWords } from "../../design/dialogs/ask";
import { capitalized, pluralOf } from "./labels";
import type { WaitingUpdate } from "./waiting_update";

/** Codes of a school at which no import runs. Any other names the one that does. */
const AT_REST = ["", "activated", "empty", "error"];

/** Two imports would overwrite each other. */
export function refusalWhile(code = ""): AlertWords | undefined {
  if (Object.hasOwn(CSV_UPDATE_MODEL_TYPES, code)) {
    const type = CSV_UPDATE_MODEL_TYPES[code as keyof typeof CSV_UPDATE_MODEL_TYPES];
    return {
      title: `Bulk ${type} updates are still processing`,
      message: "Please wait to make further changes until all currently processing updates are complete.",
    };
  }
  if (AT_REST.includes(code)) return undefined;
  return {
    title: "Import in progress",
    message: "Please wait to make further changes until all current imports are complete.",
  };
}

/** What waits may hold others up. A failed update holds up nobody. */
export function refusalBefore(
  update: WaitingUpdate | undefined,
  tellsToResume: boolean,
): AlertWords | undefined {
  if (!update || update.state === "failed") return undefined;
  const { type, isOwn, isMailed, email, state } = update;
  if (!isOwn) {
    return {
      title: "A bulk data import is already in progress",
      message: `Contact ${email} for more information`,
    };
  }
  if (state === "busy") {
    return {
      title: "Generating your preview",
      message: `We'll send an email to ${email} when the preview is ready`,
    };
  }
  // Who has only closed a preview needs not decide about it first.
  if (!tellsToResume || !isMailed) return undefined;
  return {
    title: `Your ${type} preview is ready`,
    message: `You currently have a ${type} bulk update preview ready. Click on Bulk Update ${capitalized(pluralOf(type))} to resume.`,
  };
}
