/**
 * Stands in for `ask.tsx` in tests without a page to show dialogs on:
 *
 *     vi.mock("../design/dialogs/ask", () => import("../design/dialogs/test_alerts"));
 */
import { isLocalizationKey, localized } from "../../strings";
import type * as real from "./ask";

/** What people have been told and asked, as "Title: message". */
export const alerts: string[] = [];
/** The names of the buttons that are pressed next. Without one nobody answers. */
export const answers: string[] = [];

export const openAlert: typeof real.openAlert = ({ title, message }) => {
  alerts.push([title, message].filter(Boolean).map(toText).join(": "));
  const result = Promise.resolve(answers.shift());
  return { result, closed: result.then(() => {}), isTakenAway: false, dismiss() {}, takeAway() {} } as never;
};

const toText = (words: unknown) =>
  isLocalizationKey(words) || typeof words === "string" ? localized(words) : "(elements)";

export const tell: typeof real.tell = async (words) => {
  if (words.title || words.message) await openAlert(words, {}).closed;
  return true;
};
export const ask: typeof real.ask = async (words) => (await openAlert<string>(words, {}).result) === "ok";
export const choose: typeof real.choose = (words, choices) => openAlert(words, choices).result;
export const withSpinner: typeof real.withSpinner = (_, work) => work;
export const flash: typeof real.flash = async () => true;
