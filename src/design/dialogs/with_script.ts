import { tellFailure } from "./tell_failure";

/**
 * Uses a script that comes only for this: `withScript(fetchDialogs, (dialogs) => dialogs.showSize(page))`. When it doesn't
 * come, an alert says so.
 */
export async function withScript<Script>(
  fetchScript: () => Promise<Script>,
  use: (script: Script) => unknown,
): Promise<void> {
  let script: Script;
  try {
    script = await fetchScript();
  } catch {
    await tellFailure();
    return;
  }
  await use(script);
}
