/*
 * Opens the editor on a copy that the service has made, or, on a device that a class shares, on a
 * new post built from the template. The base class calls open once no earlier work is to be
 * finished first. The loaded record then goes to make, which creates the maker that the page waits
 * for. While loading, each wait is followed by a look at the signal, so that a screen somebody has
 * left neither opens an editor nor tells of an error.
 */
import { getActivityById } from "../../../console/data/activities";
import { navService } from "../../../console/navigation/nav_service";
import { defineScreen } from "../../../console/screen";
import { accountStore } from "../../../core/account/account_store";
import { BackendError } from "../../../core/api/api_error";
import { post } from "../../../core/api/request";
import { loggingService } from "../../../core/logging/logging_service";
import type { ItemRecord } from "../../../core/records/item";
import { formatItemResponse, newItemFromTemplate } from "../../records/item_editor_data";
import { loadItemForEditing } from "../../records/load_item";
import { PostPage } from "./post_page";
import { PostPageController } from "./post_page_controller";

const NO_PERSON = 612;

/**
 * Makes a post of the copy of another one, or an answer of the copy of an activity's template. Nobody sees the copy
 * before it is posted.
 */
class DuplicateItemController extends PostPageController {
  protected readonly spinnerText = "Uploading...";
  /**
   * Holds for both upload types made here, so goOn treats the post as an addition: unless it
   * returns to a message, it shows the post first and reloads the student list of its class.
   */
  protected readonly addsPost = () => true;

  protected override open(): void {
    void this.#duplicate();
  }

  async #duplicate(): Promise<void> {
    const { itemId, classId, promptId } = this.route.params;
    const { studentId } = this;
    try {
      // Without a promptId there is no activity, and the post from the address is copied. When the
      // activity can't be fetched the catch takes over, before anything is copied.
      const activity = promptId ? await getActivityById(promptId, classId) : undefined;
      if (this.signal.aborted) return;
      // Its teacher may have drawn another template since the address was made.
      const sourceId = activity?.template_item_id ?? itemId;
      // The devices of a class own nothing, copies neither: there the answer is a new post with the template's pages.
      if (activity && accountStore.isClassCodeSharedStudent()) {
        const { item } = await loadItemForEditing(sourceId!);
        if (this.signal.aborted) return;
        this.make({
          itemUploadType: "new",
          originalItem: newItemFromTemplate(item),
          activity,
          classId,
          studentId,
          creativeFlowType: "edit-item",
        });
        return;
      }
      // With itemId "a" in the address and an activity whose template_item_id is "b", "b" is
      // copied; without an activity it is "a".
      const { new_obj: copy } = await post<{ new_obj: ItemRecord }>("/api/item/duplicate_v2", {
        item_id: sourceId,
        user_id: studentId,
        prompt_id: promptId,
        send_data: "1",
        load_content: "1",
      });
      // The signal isn't passed to the request, so leaving meanwhile doesn't call it off; it only
      // keeps the editor from opening.
      if (this.signal.aborted) return;
      this.make({
        itemUploadType: "duplicate",
        originalItem: formatItemResponse(copy),
        classId,
        activity,
        studentId,
        creativeFlowType: "edit-item",
      });
    } catch (error) {
      if (!this.signal.aborted) this.#fail(error);
    }
  }

  #fail(error: unknown): void {
    if (error instanceof BackendError && error.code === NO_PERSON) {
      loggingService.info("Failed to Duplicate Item -- No User Found", {
        action: "Duplicate Item",
        error: error.errorDict.error_title,
        person_id: accountStore.personId,
        class_id: this.route.params.classId,
      });
      navService.logoutUserWithoutAccess();
      return;
    }
    // Has to come before leaving: outside an LTI session it only registers the message, and
    // leaving sets it off.
    this.tellAfterwards(error);
    this.#leave();
  }

  async close(skipQuestion = false): Promise<void> {
    if (await this.giveUp(skipQuestion)) this.#leave();
  }

  #leave(): void {
    if (navService.hasNavigated) navService.goBack();
    else navService.goToAccountHome();
  }
}

export default defineScreen(DuplicateItemController, PostPage, {
  frame: { fillsWindow: true, windowTitle: { i18nKey: "windowTitles:creativeTools.canvas" } },
});
