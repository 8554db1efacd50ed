import { locationService } from "../../console/data/location_service";
import { browserExtensionService } from "../../console/navigation/browser_extension_service";
import { nameWindow } from "../../console/frame/window_title";
import type { NextPlace } from "../../console/router/console_location";
import { router } from "../../console/router/console_router";
import { accountStore } from "../../core/account/account_store";
import { assetUploader } from "../../core/assets/asset_uploader";
import type { EditedItem } from "../../creative_tools";
import { dialogStack } from "../../design/dialogs/open_dialog";
import { tellFailure } from "../../design/dialogs/tell_failure";
import { autosaveService } from "../autosave/autosave_service";
import { unfinishedPosts } from "../autosave/unfinished_posts";
import { CreateSteps } from "./create_steps";
import { EditSteps } from "./edit_steps";
import type { EditorContent } from "./editor_bridge";
import { PostInMaking } from "./post_in_making";
import { validateItem } from "./validate_item";

/** Leads through the steps of a post. The screen around it lives as long as this does. */
export class PostMaker extends PostInMaking {
  readonly finishing = new EditSteps(this);
  readonly creation = new CreateSteps(this, this.finishing);
  #isAsking = false;

  start(): void {
    assetUploader.refresh();
    assetUploader.classId = this.classId;
    assetUploader.deferAssetUploads = this.isFromExtension && !this.classId;
    browserExtensionService.registerDrawingContentListener();
    this.onDispose(
      router.location.addLeaveGuard((next) => this.#mayLeave(next)),
      () => nameWindow(),
      () => browserExtensionService.deregisterDrawingContentListener(),
      () => assetUploader.clearFileUploadMap(),
    );
    void (this.attributes.originalItem ? this.finishing : this.creation).start();
  }

  /** The check button. */
  async next(): Promise<void> {
    if (this.isPosting || this.isDisposed) return;
    await (this.isCreating ? this.creation : this.finishing).next();
  }

  /** The back or exit button. What would be lost is asked for, unless the editor has done that. */
  async back(skipQuestion = false): Promise<void> {
    if (this.isPosting || this.isDisposed) return;
    await (this.isCreating ? this.creation : this.finishing).back(skipQuestion);
  }

  openEditor(content: EditorContent = {}): void {
    const { attributes, itemData, classId, classInfo } = this;
    this.editor.show({
      ...content,
      keptState: itemData.keptState,
      keptPictures: itemData.keptPictures,
      keptPictureMaps: itemData.keptPictureMaps,
      editedItem: attributes.originalItem ? ({ ...itemData } as EditedItem) : null,
      onExit: (_event, skipQuestion) => void this.back(skipQuestion),
      onDone: () => this.finishing.finishDrawing(false),
      onSaveDraft: () => this.finishing.finishDrawing(true),
      onViewPromptInstructions: this.viewInstructions,
      validateItem: () => validateItem(this),
      updateWindowTitle: (title) => nameWindow(title),
      autosaveDrawing: this.autosaveDrawing,
      classId,
      isGoogleBlockedCountry: locationService.isCountryAGoogleBlockedCountries(),
      promptObj: attributes.promptObj,
      attachmentTargetType: attributes.attachmentTargetType,
      videoResolution: classInfo.video_settings === "hd" ? "hd" : "sd",
      hiddenNavBarButtons: this.hiddenNavBarButtons,
      creativeFlowType: this.isCreating ? attributes.createFlowType : attributes.creativeFlowType,
    });
  }

  /** It didn't come, or broke down: one can choose again, and is offered what one had drawn. */
  async editorFailed(): Promise<void> {
    this.editor.close();
    if (this.isNew) this.emptyItem();
    this.enter(this.isNew ? "choose_type" : "loading_item");
    await Promise.all([autosaveService.saveNow(), tellFailure()]);
    unfinishedPosts.checkForAutosave();
    if (this.isNew || (await unfinishedPosts.checkIfRecoveryOffered())) return;
    // For a stored post there is nothing else to choose.
    if (!this.isDisposed) this.attributes.closeScreenFn(true);
  }

  /**
   * On a way out through the browser one finds the question that the buttons ask. Only a session that has ended by itself
   * leads to the sign-out from here, and can't wait.
   */
  #mayLeave({ path, isClosing }: NextPlace): boolean {
    if (!this.hasUnsavedWork) return true;
    if (/^\/(logout|login)(\/|$)/.test(path)) {
      void autosaveService.saveNow();
      unfinishedPosts.spare(accountStore.personId ?? "");
      return true;
    }
    // Whoever presses on has one question before them, not many.
    if (!isClosing && !this.#isAsking) {
      this.#isAsking = true;
      // What was open over the editor belongs to what one leaves.
      dialogStack.leave();
      void this.back().finally(() => (this.#isAsking = false));
    }
    return false;
  }
}
