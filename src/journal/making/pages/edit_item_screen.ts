import { getPromptById } from "../../../activities";
import { orTell } from "../../../console/alerts/or_tell";
import { navService } from "../../../console/navigation/nav_service";
import { defineScreen } from "../../../console/screen";
import { appConfig } from "../../../console/start/app_config";
import { isLtiSession } from "../../../core/account/lti_launch";
import type { ItemRecord } from "../../../core/records/item";
import { formatItemResponse } from "../../records/item_editor_data";
import { loadItemForEditing } from "../../records/load_item";
import { PostPage } from "./post_page";
import { PostPageController } from "./post_page_controller";

/** The window that opened this one for a single post left this here. */
interface EditingWindow extends Window {
  onFinishEditing?: (outcome: "saved" | "discard") => void;
}

/** Changes a stored post. */
class EditItemController extends PostPageController {
  protected readonly spinnerText = "Saving...";
  protected readonly addsPost = false;

  override start(): void {
    void this.#load();
  }

  async #load(): Promise<void> {
    const { itemId = "", classId, userId } = this.route.params;
    let isHere = true;
    this.onLeave(() => (isHere = false));
    try {
      const { item } = await loadItemForEditing(itemId, userId);
      const answered = item.in_response_to_prompt_id;
      // Without its instructions an answer can be finished all the same.
      const promptObj = answered && (await orTell(getPromptById(answered, classId ?? item.class_id)));
      if (!isHere) return;
      this.make({
        itemUploadType: "edit",
        originalItem: formatItemResponse(item),
        classId: classId ?? item.class_id,
        promptObj: promptObj || undefined,
        currentUserId: userId,
        attachmentTargetType: item.attachment_target_type,
        creativeFlowType: "edit-item",
      });
    } catch (error) {
      if (!isHere) return;
      this.tellAfterwards(error);
      this.#leave();
    }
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
    else if (appConfig.haveNavigated) navService.goBack();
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

export default defineScreen(EditItemController, PostPage);
