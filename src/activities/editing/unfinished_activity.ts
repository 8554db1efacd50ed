import { reaction, when } from "mobx";
import { accountStore } from "../../core/account/account_store";
import type { ApiError } from "../../core/api/api_error";
import { get } from "../../core/api/request";
import { loggingService } from "../../core/logging/logging_service";
import { UnfinishedWork } from "../../core/storage/unfinished_work";
import { choose } from "../../design/dialogs/ask";
import { askToDiscard } from "../../design/dialogs/ask_to_discard";
import { findAttachedPost, forgetAttachedPosts } from "../../journal";
import { deletePosts, type ActivityForm, type UnfinishedActivity } from "./activity_form";

const store = new UnfinishedWork<UnfinishedActivity>("activities");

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
  let end = () => {};
  let isOpen = true;
  const hasEnded = new Promise<void>((resolve) => (end = resolve)).then(() => void (isOpen = false));

  form.nameSending = () => store.nameSending(personId, form.id);
  const save = async () => {
    if (form.isOver) await forgetAttachedPosts(personId, form.madeFor);
    const isWorth = !form.isOver && (form.isChanged || form.attaching !== undefined);
    if (isWorth) await store.save(form.unfinished, personId, form.id);
    else await store.remove(personId, form.id);
  };
  const keep = () => {
    if (form.saving.isBusy) return;
    // The work itself is still on the page.
    save().catch(reportFailure);
  };
  const keepBeforeHiding = () => document.visibilityState === "hidden" && keep();

  /** False when another tab works on it: there it isn't lost. */
  const hold = (id: string) =>
    new Promise<boolean>((resolve) => {
      const options = { signal: AbortSignal.timeout(PATIENCE_MS) };
      const untilEnd = () => {
        resolve(true);
        return hasEnded;
      };
      navigator.locks
        .request(`unfinished activity ${personId} ${id}`, options, untilEnd)
        .catch(() => resolve(false));
    });

  const begin = async () => {
    for (const { id, work } of await findWork(form, personId).catch(reportFailure)) {
      if (!isOpen || !(await hold(id))) continue;
      const newId = form.id;
      form.id = id;
      const post = work.attaching && (await findAttachedPost(personId, form.madeFor));
      const answer = post || hasContent(work) ? await offer(work) : "delete";
      // The page took the question away: it comes again.
      if (!answer) return;
      if (answer === "edit") {
        form.restore(work);
        if (post) await form.goOnAttaching(work.attaching!, post);
        break;
      }
      deletePosts(work.added);
      await forgetAttachedPosts(personId, form.madeFor);
      await store.remove(personId, id);
      form.id = newId;
    }
    void hold(form.id);
    const stop = reaction(() => [form.content, form.saving.isBusy, form.attaching], keep, {
      delay: QUIET_MS,
    });
    // A phone may end a page that nobody looks at, without a word.
    document.addEventListener("visibilitychange", keepBeforeHiding);
    await hasEnded;
    stop();
    document.removeEventListener("visibilitychange", keepBeforeHiding);
    await when(() => !form.saving.isBusy);
    keep();
  };
  void begin();
  return end;
}

interface Begun {
  id: string;
  work: UnfinishedActivity;
}

/** What was begun for the same activity, and where a new one is written what has lost its own. The latest comes first. */
async function findWork({ about }: ActivityForm, personId: string): Promise<Begun[]> {
  const found: Begun[] = [];
  for (const { id, work } of await store.find(personId)) {
    if (work.about === about) found.push({ id, work });
    else if (!about && (await isGone(work.about!))) found.push({ id, work: withoutActivity(work) });
  }
  return found.sort((one, other) => other.work.timestamp - one.work.timestamp);
}

/** Deleted, or not theirs to see any more. */
async function isGone(prompt_id: string): Promise<boolean> {
  try {
    await get("/api/prompt", { prompt_id }, { movesNobody: true });
    return false;
  } catch (error) {
    return (error as ApiError).isOutOfReach;
  }
}

/** With all its words, and without what was chosen for its students. */
const withoutActivity = (work: UnfinishedActivity): UnfinishedActivity => ({
  ...work,
  activity: { ...work.words, ...work.activity },
  former: {},
  chosen: {},
  removed: [],
});

function reportFailure(error: unknown): never[] {
  loggingService.warn("An activity could not be kept", { error });
  return [];
}

/** Somebody may only have opened the page on which a template is made. */
function hasContent({ activity, chosen, added }: UnfinishedActivity): boolean {
  return Object.keys(activity).length + Object.keys(chosen).length + added.length > 0;
}

async function offer(work: UnfinishedActivity): Promise<"delete" | "edit" | undefined> {
  const name = work.activity.name ?? work.words.name;
  const answer = await choose(
    {
      title: "You have an unsaved activity!",
      message: `Would you like to continue ${name ? `“${name}” ` : ""}where you left off?`,
    },
    {
      delete: { text: "Delete", tone: "DANGER", testId: ":discard-autosave-button" },
      edit: { text: "Edit", tone: "NEUTRAL", testId: ":restore-autosave-button", autoFocus: true },
    },
  );
  const choice = answer === "delete" ? await askToDiscard() : answer;
  return choice === "cancel" ? offer(work) : choice;
}
