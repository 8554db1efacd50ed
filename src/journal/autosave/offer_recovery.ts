import { classService } from "../../console/navigation/class_service";
import { isCreativeToolsURL } from "../../console/navigation/creative_tools_url";
import { getOtherPaths } from "../../console/navigation/instance_connector";
import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import { accountStore } from "../../core/account/account_store";
import { BackendError } from "../../core/api/api_error";
import { get } from "../../core/api/request";
import { loggingService } from "../../core/logging/logging_service";
import { tell } from "../../design/dialogs/ask";
import { dialog } from "../../design/dialogs/open_dialog";
import { AutosaveEditMode, type AutosaveRecord } from "./autosave_record";
import { autosaveStore } from "./autosave_store";
import styles from "./draft_alert.module.css";

/** It waits for an answer, so that no key throws the work away. */
const openDraft = dialog(() => import("./draft_alert"), {
  name: "draftAlert",
  maxWidth: false,
  paperClassName: styles.paper,
  closesOnEscape: false,
});

type Recover = (record: AutosaveRecord) => void;

/**
 * Offers one of the posts, and another one the next time. `recover` keeps the work for the screen that opens next.
 * Resolves with whether somebody has answered.
 */
export async function offerRecovery(records: AutosaveRecord[], recover: Recover): Promise<boolean> {
  if (!canInterrupt() || (await isOpenElsewhere())) return false;
  for (const record of records) {
    if (!isWorthAnOffer(record) || (await hasArrived(record))) {
      await autosaveStore.remove(record);
      continue;
    }
    const answer = await openDraft({ record }).result;
    if (!answer) return false;
    return answer === "edit" ? goOn(record, recover) : discard(record);
  }
  return false;
}

/** Visitors, and windows that were opened for one post, came for something else. */
function canInterrupt(): boolean {
  const { path, search } = router.location;
  const isShared = /^\/item\/[^/]+\/share(\/|$)/.test(path);
  return !isShared && !("lti_launch_id" in search) && !("closeonend" in search && window.opener);
}

function isWorthAnOffer(record: AutosaveRecord): boolean {
  if (!Object.values(AutosaveEditMode).some((mode) => mode === record.editMode)) return false;
  return record.type === "text"
    ? Boolean(record.data.text)
    : record.data.pageData.some(({ isDirty }) => isDirty);
}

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
async function hasArrived({ newItemId, isNewerThanSent }: AutosaveRecord): Promise<boolean> {
  if (!newItemId || isNewerThanSent) return false;
  try {
    const params = { item_id: `item.${newItemId}`, user_id: accountStore.personId };
    await get("/api/item_v2", params, { movesNobody: true });
    return true;
  } catch (error) {
    // The devices that a class shares may not look at what waits for its teacher.
    return error instanceof BackendError && error.errorDict.is_hidden === true;
  }
}

async function goOn(record: AutosaveRecord, recover: Recover): Promise<boolean> {
  const stored = await autosaveStore.get(record);
  if (stored?.id !== record.id) {
    void tell({
      title: "Could not recover item",
      message: stored
        ? "It looks like you've already recovered this item in another website or tab."
        : "It looks like you deleted this recovered item in another website or tab.",
    });
    return false;
  }
  loggingService.info("Autosave recovered", summaryOf(record));
  recover(record);
  openPage(record);
  return true;
}

async function discard(record: AutosaveRecord): Promise<boolean> {
  // Another tab may have gone on with it.
  if ((await autosaveStore.get(record))?.id === record.id) await autosaveStore.remove(record);
  if (isCreativeToolsURL(router.location.path)) navService.goToAccountHome();
  return true;
}

function openPage({ itemId, classId, taggedPersonId, personId, promptId }: AutosaveRecord): void {
  if (itemId) classService.openEditItemPage(itemId, classId, taggedPersonId || personId);
  else if (promptId) classService.respondToPromptWithNewItem(promptId, classId, taggedPersonId);
  // The class on show may be another one.
  else navService.goToPath(`/item/new/class/${encodeURIComponent(classId)}`, true);
}

/** How well the work was kept, for the logs. */
function summaryOf(record: AutosaveRecord): Record<string, unknown> {
  const { type, editMode, timestamp, data } = record;
  const summary = {
    type,
    path: router.current?.pattern,
    msSinceSave: Date.now() - timestamp,
    editMode,
  };
  if (type === "text") {
    const { text, audioTime } = data;
    return { ...summary, noteLength: text.length, ...(audioTime > 0 && { audioLength: audioTime }) };
  }
  const lost = (kind: string) => data.unSavedObjects.filter((object) => object.type.startsWith(kind)).length;
  return {
    ...summary,
    numPages: data.pageData.length,
    storedCompositeImageData: JSON.stringify(data.compositeImageURLs ?? {}).length,
    unrecovered: { image: lost("image"), audio: lost("audio"), video: lost("video") },
  };
}
