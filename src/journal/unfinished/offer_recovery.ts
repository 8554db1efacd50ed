import { when } from "mobx";
import { isSignInPath } from "../../console/constants/routes";
import { classService } from "../../console/navigation/class_service";
import { isCreativeToolsURL } from "../../console/navigation/creative_tools_url";
import { getOtherPaths } from "../../console/navigation/instance_connector";
import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import { watchPlace } from "../../console/router/watch_place";
import { accountStore } from "../../core/account/account_store";
import { get } from "../../core/api/request";
import { loggingService } from "../../core/logging/logging_service";
import { loadOnDemand } from "../../core/utils/load_on_demand";
import { tell } from "../../design/dialogs/ask";
import { dialog } from "../../design/dialogs/open_dialog";
import { today } from "../../strings";
import { isClassLost, whoIsHere } from "./author";
import { EditMode, isNameless, type UnfinishedPost } from "./unfinished_post";
import { postStore } from "./post_store";
import styles from "./draft_alert.module.css";
import { restoreFiles } from "./restore_files";
import type { PostPlace } from "./unfinished_posts";

/** It waits for an answer, so that no key throws the work away. */
const openDraft = dialog(() => import("./draft_alert"), {
  name: "draftAlert",
  fullWidth: false,
  maxWidth: false,
  paperClassName: styles.paper,
  closesOnEscape: false,
});

/** With a line that doesn't answer. */
const PATIENCE_MS = 5000;

interface Offer {
  /** Takes the question away. */
  signal: AbortSignal;
  /** Keeps the work for the page that opens next. */
  recover: (record: UnfinishedPost) => void;
  /** One child after the other is asked whose it is: none of them throws away what another may want. */
  isForEachChild?: boolean;
}

/** After a sign-in or a reload: one of the posts, and another one the next time. Resolves with whether somebody has answered. */
export async function offerAtHome(records: UnfinishedPost[], offer: Offer): Promise<boolean> {
  const { signal } = offer;
  // Where somebody signs in, whoever was signed in before may have gone.
  const isBack = when(() => !isSignInPath(router.location.path), { signal });
  const isHere = await isBack.then(
    () => true,
    () => false,
  );
  if (!isHere || isForOnePost() || isSharedPost()) return false;
  const answer = await offerFirst(records, offer);
  if (answer === "left") return false;
  const { personId } = accountStore;
  if (!answer && personId && !signal.aborted) {
    void loadOnDemand(() => import("./lost_words"))
      .then(({ giveBackLostWords }) => giveBackLostWords(personId))
      .catch((error: unknown) => loggingService.warn("Lost words could not be looked for", { error }));
  }
  if (answer && answer !== "edit" && isCreativeToolsURL(router.location.path)) navService.goToAccountHome();
  return answer !== undefined;
}

/**
 * What belongs to the place, and all else only where a student of a shared device gives their name: elsewhere it was offered
 * after the sign-in. Whoever deletes it begins anew, where they are.
 */
export async function offerAtPlace(
  records: UnfinishedPost[],
  place: PostPlace,
  offer: Offer,
): Promise<boolean> {
  const here = records.filter((record) => belongsTo(place, record));
  const others = whoIsHere() === place.author ? [] : records.filter((record) => !here.includes(record));
  const isForEachChild = records.some(isNameless);
  return (await offerFirst([...here, ...others], { ...offer, isForEachChild })) === "edit";
}

/** A post of one's own goes on where a new one is begun, and so does what was for a class that has gone. */
function belongsTo({ classId, itemId, promptId }: PostPlace, record: UnfinishedPost): boolean {
  if (record.classId !== (classId ?? accountStore.getUserClassId())) return !itemId && !promptId;
  if (promptId) return record.promptId === promptId;
  return itemId ? record.itemId === itemId : !record.itemId && !record.promptId;
}

/** Such a window was opened by a learning platform, or by another page of Kivora, and nobody wants anything else there. */
function isForOnePost(): boolean {
  const { search } = router.location;
  return "lti_launch_id" in search || ("closeonend" in search && Boolean(window.opener));
}

const isSharedPost = () => /^\/item\/[^/]+\/share(\/|$)/.test(router.location.path);

async function offerFirst(
  records: UnfinishedPost[],
  { signal, recover, isForEachChild }: Offer,
): Promise<"edit" | "delete" | "gone" | "left" | undefined> {
  if (!records.length || (await isOpenElsewhere())) return undefined;
  for (const stored of records) {
    if (!isWorthAnOffer(stored) || (await hasArrived(stored))) {
      await postStore.remove(stored);
      continue;
    }
    if (signal.aborted) return undefined;
    const record = restoreFiles(stored);
    const question = openDraft({ record, isForEachChild });
    const takeAway = () => question.takeAway();
    signal.addEventListener("abort", takeAway);
    const answer = await question.result;
    signal.removeEventListener("abort", takeAway);
    // It is somebody else's.
    if (!answer && !question.isTakenAway) {
      await noteRefusal(stored);
      continue;
    }
    if (answer === "edit") return (await goOn(record, recover)) ? answer : "gone";
    // The device may take a while to delete it. Whoever has begun a new post meanwhile stays there.
    const isHere = watchPlace();
    if (answer === "delete") await discard(record);
    return isHere() ? answer : "left";
  }
  return undefined;
}

const isWorthAnOffer = ({ editMode }: UnfinishedPost): boolean =>
  Object.values(EditMode).some((mode) => mode === editMode);

/** The work may still be going on there. */
async function isOpenElsewhere(): Promise<boolean> {
  try {
    return (await getOtherPaths()).some(({ isCreativeToolsPath }) => isCreativeToolsPath);
  } catch (error) {
    loggingService.warn("Error using shared worker to check other kivora instances for creative tools", {
      error,
    });
    return false;
  }
}

/** The page may have ended while the post was on its way, so that nobody heard of its arrival. */
async function hasArrived({ id }: UnfinishedPost): Promise<boolean> {
  try {
    const params = { upload_id: id };
    // Nobody can begin anything else before. Sent once more, it is the same post.
    const signal = AbortSignal.timeout(PATIENCE_MS);
    const options = { movesNobody: true, signal };
    const reply = await get<{ has_arrived: boolean }>("/api/item/has_arrived", params, options);
    return reply.has_arrived;
  } catch {
    return false;
  }
}

/** False when another tab was faster, which is told. */
async function goOn(record: UnfinishedPost, recover: Offer["recover"]): Promise<boolean> {
  const stored = await postStore.get(record);
  if (stored?.id !== record.id) {
    void tell({
      title: "Could not recover item",
      message: stored
        ? "It looks like you've already recovered this item in another website or tab."
        : "It looks like you deleted this recovered item in another website or tab.",
    });
    return false;
  }
  const author = accountStore.personId ?? record.personId;
  // A device that is full has it all the same.
  const taken = await postStore.take(stored, author).catch(() => stored);
  loggingService.info("An unfinished post goes on", summaryOf(record));
  const classId = accountStore.getUserClassId();
  // A stored post may still be there to be changed.
  const isMoved = classId && record.editMode !== EditMode.EDIT_POST && (await isClassLost(record));
  const next = restoreFiles(isMoved ? await postStore.makeNew(taken, { classId }) : taken);
  recover(next);
  openPage(next);
  return true;
}

async function noteRefusal(record: UnfinishedPost): Promise<void> {
  // Its author may have no turn before tomorrow.
  if (record.firstRefusal || today().isSame(record.timestamp, "day")) return;
  const stored = await postStore.get(record);
  if (stored?.id !== record.id) return;
  // A device that is full asks on.
  await postStore.savePages({ ...stored, firstRefusal: Date.now() }).catch(() => {});
}

async function discard(record: UnfinishedPost): Promise<void> {
  // Another tab may have gone on with it.
  if ((await postStore.get(record))?.id === record.id) await postStore.remove(record);
}

function openPage({ itemId, classId, taggedPersonId, personId, promptId }: UnfinishedPost): void {
  // Made for a message: it was only offered because this is its page.
  if (classId.startsWith("/")) navService.refresh();
  else if (itemId) classService.openEditItemPage(itemId, classId, taggedPersonId || personId);
  else if (promptId) classService.respondToActivityWithNewItem(promptId, classId, taggedPersonId);
  // The class on show may be another one.
  else navService.goToPath(`/item/new/class/${encodeURIComponent(classId)}`, true);
}

/** How well the work was kept, for the logs. */
function summaryOf(record: UnfinishedPost): Record<string, unknown> {
  const summary = {
    type: record.type,
    path: router.current?.pattern,
    msSinceSave: Date.now() - record.timestamp,
    editMode: record.editMode,
  };
  if (record.type === "photos") return summary;
  if (record.type === "text") {
    const { text, audioTime } = record.data;
    return { ...summary, noteLength: text.length, ...(audioTime > 0 && { audioLength: audioTime }) };
  }
  const { pageData, compositeImageURLs, unSavedObjects } = record.data;
  const lost = (kind: string) => unSavedObjects.filter((object) => object.type.startsWith(kind)).length;
  return {
    ...summary,
    numPages: pageData.length,
    storedCompositeImageData: JSON.stringify(compositeImageURLs ?? {}).length,
    unrecovered: { image: lost("image"), audio: lost("audio"), video: lost("video") },
  };
}
