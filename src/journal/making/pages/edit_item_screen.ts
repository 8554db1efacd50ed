import { getActivityById } from "../../../console/data/activities";
import { getFontFamiliesFromPages, fetchCanvasFonts } from "../../../canvas";
import { orTell } from "../../../console/alerts/or_tell";
import { classDataManager } from "../../../console/data/class_data_manager";
import { navService } from "../../../console/navigation/nav_service";
import type { RouteParams } from "../../../console/router/search";
import { defineScreen } from "../../../console/screen";
import type { ApiError } from "../../../core/api/api_error";
import { accountStore } from "../../../core/account/account_store";
import { isLtiSession } from "../../../core/account/lti_launch";
import { APPROVAL_STATUS } from "../../../core/records/enums";
import type { ItemRecord } from "../../../core/records/item";
import type { EditedItem } from "../../../creative_tools";
import { studentAtWork } from "../../feeds/questions";
import { isClassLost } from "../../unfinished/author";
import { EditMode, type UnfinishedPost } from "../../unfinished/unfinished_post";
import { postStore } from "../../unfinished/post_store";
import { restoreFiles } from "../../unfinished/restore_files";
import { discussionOf } from "../../records/discussion";
import { formatItemResponse } from "../../records/item_editor_data";
import { loadItemForEditing } from "../../records/load_item";
import { PostPage } from "./post_page";
import { PostPageController } from "./post_page_controller";

/** The window that opened this one for a single post left this here. */
interface EditingWindow extends Window {
  onFinishEditing?: (outcome: "saved" | "discard") => void;
}

/** A post that was asked for ahead, until the screen takes it. */
let early: { itemId?: string; token?: string; reply: Promise<{ item: ItemRecord } | undefined> } | undefined;

function askAhead(params: RouteParams): void {
  const { itemId = "" } = params;
  // What goes wrong is told to whoever asks again.
  const options = { movesNobody: true };
  const reply = loadItemForEditing(itemId, studentAtWork(params), undefined, options).catch(() => undefined);
  early = { itemId, token: accountStore.authToken, reply };
}

/** Who has changed accounts meanwhile asks in their own name. */
async function loadPost(itemId: string, studentId?: string, movesNobody = false): Promise<ItemRecord> {
  const isOwn = early?.itemId === itemId && early.token === accountStore.authToken;
  const reply = isOwn ? early!.reply : undefined;
  early = undefined;
  return ((await reply) ?? (await loadItemForEditing(itemId, studentId, undefined, { movesNobody }))).item;
}

/** Changes a stored post. */
class EditItemController extends PostPageController {
  protected readonly spinnerText = "Saving...";

  protected override open(): void {
    void this.#load();
  }

  async #load(): Promise<void> {
    const { itemId = "", classId } = this.route.params;
    try {
      const item = await loadPost(itemId, this.studentId, this.unfinished !== undefined);
      // The editor can only show the page when its words have their final width.
      const pages = item.pages as EditedItem["pages"];
      void fetchCanvasFonts(getFontFamiliesFromPages(pages?.objects ?? []));
      const answered = item.in_response_to_prompt_id;
      const ownClass = classId ?? item.class_id;
      // The next step waits for it, and tells when it doesn't come.
      if (answered && ownClass && accountStore.currentRole !== "parent") {
        classDataManager.load(ownClass).catch(() => {});
      }
      // Without its instructions an answer can be finished all the same: nobody needs to hear of it.
      const activity = answered && (await getActivityById(answered, ownClass).catch(() => undefined));
      if (this.signal.aborted) return;
      // Nobody has said yet whose a copy is.
      const isCopy = this.unfinished?.editMode === EditMode.COPY_AND_EDIT;
      this.make({
        itemUploadType: isCopy ? "duplicate" : "edit",
        originalItem: formatItemResponse(item),
        discussion: discussionOf(item),
        classId: ownClass,
        activity: activity || undefined,
        studentId: this.studentId,
        attachmentTargetType: item.attachment_target_type,
        creativeFlowType: "edit-item",
      });
    } catch (error) {
      if (this.signal.aborted) return;
      if (this.unfinished && (error as ApiError).isOutOfReach) {
        await this.#makeNew(this.unfinished);
        return;
      }
      this.tellAfterwards(error);
      this.#leave();
    }
  }

  /** The post was deleted, or given to others. What is kept here of its change holds all its pages. */
  async #makeNew(unfinished: UnfinishedPost): Promise<void> {
    const isMoved = await isClassLost(unfinished);
    const place = isMoved ? { classId: accountStore.getUserClassId() } : {};
    this.unfinished = restoreFiles(await postStore.makeNew(unfinished, place));
    const { promptId, classId } = this.unfinished;
    const activity = promptId && (await orTell(getActivityById(promptId, classId)));
    this.make({
      itemUploadType: "new",
      classId,
      activity: activity || undefined,
      studentId: this.studentId,
      creativeFlowType: "edit-item",
    });
  }

  /** A draft is, once it is finished, and what became a post of its own as the stored one was gone or changed. */
  protected override addsPost({ item_id }: ItemRecord): boolean {
    const { itemUploadType, itemData, attributes } = this.maker!.post;
    const wasDraft = attributes.originalItem?.approval_status === APPROVAL_STATUS.DRAFT;
    return wasDraft || itemUploadType !== "edit" || item_id !== itemData.item_id;
  }

  protected override goOn(item: ItemRecord, isDraft: boolean): void {
    if (!this.#tellOpener("saved")) super.goOn(item, isDraft);
  }

  async close(skipQuestion = false): Promise<void> {
    if (await this.giveUp(skipQuestion)) this.#leave();
  }

  #leave(): void {
    if (this.#tellOpener("discard") || this.returnToMessage()) return;
    if (isLtiSession()) this.closeWindow();
    else if (navService.hasNavigated) navService.goBack();
    else navService.goToAccountHome();
  }

  /** False when this is no window of its own. */
  #tellOpener(outcome: "saved" | "discard"): boolean {
    const { onFinishEditing } = window as EditingWindow;
    if (!("closeonend" in this.route.params) || !window.opener || !onFinishEditing) return false;
    onFinishEditing(outcome);
    window.close();
    return true;
  }
}

export default defineScreen(EditItemController, PostPage, {
  frame: { fillsWindow: true, windowTitle: { i18nKey: "windowTitles:creativeTools.canvas" } },
  prepare: askAhead,
});
