/*
 * Asks for confirmation before settings that affect students, families or existing skills are
 * changed. Each function only resolves to whether to go on; saving is left to the caller.
 */
import { HELP_CENTER_URLS } from "../../console/constants/links";
import type { ClassInfo } from "../../core/records/class_info";
import { ask, tell } from "../../design/dialogs/ask";
import { t } from "../../strings";

// What is asked before a setting that others notice at once.

export function askAboutRatingScale(before: number, after: number): Promise<boolean> {
  // The numbers only fill the sentence, as in "from a 4-star rating scale to a 5-star rating
  // scale". The caller has to rule out equal ones first, as the settings model does.
  return ask({
    title: "Warning!",
    message: (
      <>
        Changing this setting will convert all existing skills from a {before}-star rating scale to a {after}
        -star rating scale.{" "}
        <a href={HELP_CENTER_URLS.ratingScaleChanges} target="_blank" rel="noopener noreferrer">
          Learn more.
        </a>
      </>
    ),
    ok: "Confirm Change",
    tone: "NEUTRAL",
  });
}

/** Schools read it, too, before they decide for all their classes. */
export const SIGNS_DEVICES_OUT =
  "Changing this setting will sign out all student devices. Students should sign out now and sign back in so they do not lose work.";

export function askAboutVisibleWork(): Promise<boolean> {
  return ask({
    title: "Warning!",
    message: SIGNS_DEVICES_OUT,
    ok: "Confirm Change",
    tone: "NEUTRAL",
  });
}

/**
 * Turning access off always asks. Turning it on asks only when num_with_access says that some
 * families would get in; otherwise it answers true at once.
 */
export async function askAboutFamilyAccess(isOn: boolean, info: Partial<ClassInfo>): Promise<boolean> {
  if (!isOn) {
    return ask({
      title: "Warning!",
      message:
        "All family members who are currently subscribed will no longer see their child's journal in this class. Are you sure you want to disable family access?",
      ok: "Disable Family Access",
      tone: "DANGER",
    });
  }
  // It only says what is still to do.
  if (!info.students?.objects.length) {
    // Not awaited, and it doesn't stop anything: access can be turned on for a class without
    // students.
    void tell({ message: "You must have at least one student in your class to invite families." });
  }
  // Zero and a missing count both end here, so the question below never speaks of 0 families.
  if (!info.num_with_access) return true;
  return ask({
    title: "Enable Family Access?",
    message: t("families:confirmEnableFamilyAccess", { count: info.num_with_access }),
  });
}
