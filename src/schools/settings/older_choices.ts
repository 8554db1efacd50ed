import { SIGNS_DEVICES_OUT } from "../../classes";
import { orgDataManager } from "../../console/data/org_data_manager";
import { askForText } from "../../design/dialogs/ask_for_text";
import type { SchoolChoice } from "./class_choices";

const CONFIRMATION = "UPDATE ALL CLASSES";
const DIGITS: Partial<Record<string, string>> = { true: "1", false: "0" };

/** Before a school's choices reach the classes that are there. Answers nothing when they are to stay as they are. */
export function confirmForAllClasses(choices: readonly SchoolChoice[]): Promise<string | undefined> {
  const words = [
    ...choices.filter(({ signsOut }) => signsOut).map(({ text }) => `${text}: ${SIGNS_DEVICES_OUT}`),
    `Warning, you are about to update the class settings for all existing classes, which may change how teachers have set up their class. Please confirm by typing "${CONFIRMATION}" in the box below.`,
  ];
  return askForText({
    message: words.join("\n\n"),
    requiredText: CONFIRMATION,
  });
}

/** For schools that decide only about the classes that are there. */
export function sendOlderChoices(org_id: string, chosen: (readonly [key: string, value: string])[]) {
  const written = chosen.map(([key, value]) => [key, DIGITS[value] ?? value]);
  return orgDataManager.change("/api/org/edit_class_settings", { org_id, ...Object.fromEntries(written) });
}
