import { reaction, when } from "mobx";
import { accountStore } from "../../core/account/account_store";
import { loggingService } from "../../core/logging/logging_service";
import { UnfinishedWork } from "../../core/storage/unfinished_work";
import { choose } from "../../design/dialogs/ask";
import { findAttachedPost, forgetAttachedPosts } from "../../journal";
import { deletePosts, type ActivityForm, type UnfinishedActivity } from "./activity_form";

const unfinished = new UnfinishedWork<UnfinishedActivity>("activities");

/** After the last change of a burst. */
const QUIET_MS = 1000;
/** A page that is loaded anew may come before the old one has quite gone. */
const PATIENCE_MS = 1000;

/**
 * Keeps what a teacher writes and draws, so that they can go on after the page was closed, and offers what was interrupted.
 * Answers what ends that.
 */
export function keepUnfinished(form: ActivityForm): () => void {
  const personId = accountStore.personId ?? "";
  const { place } = form;
  let end = () => {};
  const hasEnded = new Promise<void>((resolve) => (end = resolve));

  const save = async () => {
    if (form.isOver) await forgetAttachedPosts(personId, form.madeFor);
    const isWorth = !form.isOver && (form.isChanged || form.attaching !== undefined);
    if (isWorth) await unfinished.save(form.unfinished, personId, form.place);
    // What was written for an activity that has gone waits for the next new one.
    if (!isWorth || form.place !== place) await unfinished.remove(personId, place);
  };
  const keep = () => {
    if (form.isSaving) return;
    // The work itself is still on the page.
    save().catch((error: unknown) => loggingService.warn("An activity could not be kept", { error }));
  };
  const keepBeforeHiding = () => document.visibilityState === "hidden" && keep();

  const begin = async () => {
    const work = await unfinished.get(personId, place);
    const post = work?.attaching && (await findAttachedPost(personId, form.madeFor));
    const answer = work && (post || hasContent(work)) ? await offer(work) : "delete";
    // The page took the question away: it comes again.
    if (!answer) return;
    if (answer === "edit") {
      form.restore(work!);
      if (post) await form.goOnAttaching(work!.attaching!, post);
    } else {
      deletePosts(work?.added ?? []);
      await forgetAttachedPosts(personId, form.madeFor);
      keep();
    }
    const changes = () => [form.content, form.isSaving, form.attaching, form.place];
    const stop = reaction(changes, keep, { delay: QUIET_MS });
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

/** Somebody may only have opened the page on which a template is made. */
function hasContent({ activity, chosen = {}, added }: UnfinishedActivity): boolean {
  return Object.keys(activity).length + Object.keys(chosen).length + added.length > 0;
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
