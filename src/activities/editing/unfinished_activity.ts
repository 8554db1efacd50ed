import { reaction, when } from "mobx";
import { accountStore } from "../../core/account/account_store";
import { loggingService } from "../../core/logging/logging_service";
import { UnfinishedWork } from "../../core/storage/unfinished_work";
import { choose } from "../../design/dialogs/ask";
import type { ActivityForm, UnfinishedActivity } from "./activity_form";

const unfinished = new UnfinishedWork<UnfinishedActivity>("activities");

/** After the last change of a burst. */
const QUIET_MS = 1000;
/** A page that is loaded anew may come before the old one has quite gone. */
const PATIENCE_MS = 1000;

/**
 * Keeps what a teacher writes, so that they can go on after the page was closed, and offers what was interrupted. Answers
 * what ends that.
 */
export function keepUnfinished(form: ActivityForm): () => void {
  const personId = accountStore.personId ?? "";
  const { prompt_id, state } = form.activity;
  // A copy that was never saved can't be opened again: what was written in it is offered in the next one.
  const place = state === "new" ? "copy" : (prompt_id ?? "new");
  let end = () => {};
  const hasEnded = new Promise<void>((resolve) => (end = resolve));

  const keep = () => {
    if (form.isSaving) return;
    const keeping =
      form.isChanged && !form.isOver
        ? unfinished.save(form.unfinished, personId, place)
        : unfinished.remove(personId, place);
    // The work itself is still on the page.
    keeping.catch((error: unknown) => loggingService.warn("An activity could not be kept", { error }));
  };
  const keepBeforeHiding = () => document.visibilityState === "hidden" && keep();

  const begin = async () => {
    const work = await unfinished.get(personId, place);
    const answer = work && (await offer(work));
    // The page took the question away: it comes again.
    if (work && !answer) return;
    if (answer === "edit") form.restore(work!);
    else keep();
    const stop = reaction(() => [form.content, form.isSaving], keep, { delay: QUIET_MS });
    // A phone may end a page that nobody looks at, without a word.
    document.addEventListener("visibilitychange", keepBeforeHiding);
    await hasEnded;
    stop();
    document.removeEventListener("visibilitychange", keepBeforeHiding);
    await when(() => !form.isSaving);
    keep();
  };
  // In another tab that has the same activity open it isn't lost.
  const name = `unfinished activity ${personId} ${place}`;
  navigator.locks.request(name, { signal: AbortSignal.timeout(PATIENCE_MS) }, begin).catch(() => {});
  return end;
}

function offer({ activity }: UnfinishedActivity): Promise<"delete" | "edit" | undefined> {
  return choose(
    {
      title: "You have an unsaved activity!",
      message: `Would you like to continue ${activity.name ? `“${activity.name}” ` : ""}where you left off?`,
    },
    {
      delete: { text: "Delete", tone: "DANGER", testId: ":discard-autosave-button" },
      edit: { text: "Edit", tone: "NEUTRAL", testId: ":restore-autosave-button", autoFocus: true },
    },
  );
}
