import { reaction, when } from "mobx";
import { isDashboardLoaded } from "../../console/account/dashboard";
import { accountStore } from "../../core/account/account_store";
import { onConsoleEnd } from "../../console/lifetime";
import { loggingService } from "../../core/logging/logging_service";
import { hasUnfinishedWork, openUnfinishedWork } from "../../core/storage/unfinished_work";
import { loadOnDemand } from "../../core/utils/load_on_demand";
import { today } from "../../strings";
import { isClassLost, whoIsHere } from "./author";
import { isNameless, type UnfinishedPost } from "./unfinished_post";
import { postStore } from "./post_store";

const fetchOffers = () => loadOnDemand(() => import("./offer_recovery"));

/** From "Not Mine" to a post of one's own. */
const SAME_CHILD_MS = 20_000;

/** What a page for making posts was opened for, by the names in its address. */
export interface PostPlace {
  /** Whose work it will be: see `authorOf`. */
  author?: string;
  /** Or the screen that asked for the post. */
  classId?: string;
  itemId?: string;
  promptId?: string;
}

/**
 * Offers people to go on with a post that was interrupted: as soon as their account is ready, and where they open the same
 * thing again. It watches from the console's start, so what follows an offer comes in a script of its own.
 */
class UnfinishedPosts {
  #check: Promise<boolean> = Promise.resolve(false);
  #recovered: UnfinishedPost | null = null;
  /** When whoever opened this page had said what is theirs. */
  #askedAtHome = -Infinity;

  watchAccounts(): void {
    // Who then asks for something hears of a failure.
    openUnfinishedWork().catch(() => {});
    const offer = (isReady: boolean) => isReady && this.offer();
    onConsoleEnd(reaction(() => isDashboardLoaded(), offer, { fireImmediately: true }));
  }

  offer(): void {
    const check = this.#offerToWhoIsHere().catch(reportFailure);
    this.#check = check;
    // The answer concerns whoever has waited for it, and no post that is opened later.
    void check.then(() => {
      if (this.#check === check) this.#check = Promise.resolve(false);
    });
  }

  /** True when a dialog was answered, which leads to another screen. Waits while it is open. */
  isAnswered(): Promise<boolean> {
    return this.#check;
  }

  /**
   * A page for a post opens. True when its author goes on with something that they had begun instead, which leads to its own
   * page. The signal takes the question away.
   */
  async offerAt(place: PostPlace, signal: AbortSignal): Promise<boolean> {
    if (await this.#check) return true;
    const classId = place.classId ?? accountStore.getUserClassId();
    if (!place.author || !classId) return false;
    try {
      const records = (await findWork(place.author, classId)).filter((record) => this.#isAskedHere(record));
      if (!records.length) return false;
      const { offerAtPlace } = await fetchOffers();
      return await offerAtPlace(records, place, { signal, recover: this.#recover });
    } catch (error) {
      return reportFailure(error);
    }
  }

  /**
   * Each child who begins a post on the class's device may be the one who left a nameless one there. When a whole day has
   * gone by on which nobody knew it, only whoever opens Kivora there is asked.
   */
  #isAskedHere(record: UnfinishedPost): boolean {
    if (!isNameless(record)) return true;
    const { firstRefusal } = record;
    const isSameChild = Date.now() - this.#askedAtHome < SAME_CHILD_MS;
    return !isSameChild && (!firstRefusal || today().isSame(firstRefusal, "day"));
  }

  /**
   * What somebody has chosen to go on with. Only the first who asks gets it, and only for the stored post that it changes:
   * that one may not have come, and another was opened instead.
   */
  getRecoveredData(itemId?: string): UnfinishedPost | undefined {
    const record = this.#recovered;
    this.#recovered = null;
    return record?.itemId === itemId ? (record ?? undefined) : undefined;
  }

  readonly #recover = (record: UnfinishedPost): void => {
    this.#recovered = record;
  };

  async #offerToWhoIsHere(): Promise<boolean> {
    const person = whoIsHere();
    if (!person) return false;
    const classId = accountStore.getUserClassId();
    const records = classId ? await findWork(person, classId) : [];
    // And what has no name from the time when their class shared this device.
    const isNamed = accountStore.authClass?.class_id === classId && person !== classId;
    if (classId && isNamed) records.push(...(await findWork(classId, classId)));
    if (!records.length && !(await hasUnfinishedWork(person))) return false;
    // Nobody else may find the question, nor the sign-in page under it.
    const visit = new AbortController();
    const stop = when(
      () => whoIsHere() !== person,
      () => visit.abort(),
    );
    try {
      const { offerAtHome } = await fetchOffers();
      return await offerAtHome(records, { signal: visit.signal, recover: this.#recover });
    } finally {
      this.#askedAtHome = Date.now();
      stop();
    }
  }
}

/**
 * What somebody has begun for a class, or for the screen that asked for it. Their other classes offer their own, but work for
 * one that isn't theirs any more goes on here.
 */
async function findWork(person: string, place: string): Promise<UnfinishedPost[]> {
  const isOwnClass = place === accountStore.getUserClassId();
  const posts = await Promise.all(accountStore.idsOf(person).map((id) => postStore.find(id)));
  const found: UnfinishedPost[] = [];
  for (const post of posts.flat()) {
    if (post.classId === place || (isOwnClass && (await isClassLost(post)))) found.push(post);
  }
  return found;
}

function reportFailure(error: unknown): false {
  loggingService.warn("Unfinished work could not be looked for", { error });
  return false;
}

export const unfinishedPosts = new UnfinishedPosts();
