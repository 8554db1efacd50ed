import { observable, runInAction } from "mobx";
import { badgeCountsService } from "../../console/navigation/badge_counts_service";
import { accountStore } from "../../core/account/account_store";
import { assetUploader } from "../../core/assets/asset_uploader";
import { loggingService } from "../../core/logging/logging_service";
import type { SkillAssessment } from "../../core/records/item";
import { scriptOnDemand } from "../../core/utils/load_on_demand";
import { tell } from "../../design/dialogs/ask";
import type { EditActions } from "../upload/note_package";
import { getUploadParams, type FinishedPost } from "../upload/upload_fields";
import type { PostMaker } from "./post_maker";

const fetchPacking = scriptOnDemand(() => import("../upload/pack_post"));

/** Packs a finished post, and hands it to the screen that sends it. */
export class PostSender {
  /** The zip is being made or sent. */
  @observable accessor isBusy = false;
  /** What was chosen for the post at the end; nothing when nobody was asked. */
  folderTags: readonly string[] | undefined;
  checkedSkillIds: readonly SkillAssessment[] | undefined;
  /** What the service shall do with the files of a stored post without pages. */
  readonly editActions: EditActions = { rear_image_action: "keep", audio_action: "keep" };

  constructor(private readonly maker: PostMaker) {}

  /** Resolves when the post has arrived, or is back on the step from which it was sent. */
  async send(): Promise<void> {
    if (this.isBusy) return;
    const { maker } = this;
    const from = maker.modalState!;
    const goBack = () => {
      if (maker.modalState !== from) maker.enter(from);
    };
    runInAction(() => (this.isBusy = true));
    if (from === "edit_item") maker.enter("uploading_item");
    try {
      const post = this.#finished();
      const { packPost } = await fetchPacking();
      const zipFile = await packPost(post, this.editActions);
      const hasArrived = await new Promise<boolean>((resolve) => {
        maker.attributes.uploadItemFn({
          zipFile,
          params: getUploadParams(post),
          onUploadSuccess: () => {
            maker.release();
            assetUploader.clearFileUploadMap();
            void maker.copy.remove();
            this.#countAnswer();
            resolve(true);
          },
          onUploadFail: () => {
            runInAction(() => (post.itemData.isNewerThanSent = true));
            resolve(false);
          },
        });
      });
      if (!hasArrived) goBack();
    } catch (error) {
      loggingService.error("A post could not be packed", { error });
      void tell({ title: "Your post could not be sent.", message: "It is still here. Please try again." });
      goBack();
    } finally {
      runInAction(() => (this.isBusy = false));
    }
  }

  /** One activity less waits for the student, unless they had begun or answered it before. */
  #countAnswer(): void {
    const { attributes, classId } = this.maker;
    const { promptObj } = attributes;
    const { personId, currentRole } = accountStore;
    if (!promptObj || !classId || currentRole !== "student" || !personId) return;
    const hasAnswered = promptObj.respondents?.objects.some(({ person_id }) => person_id === personId);
    if (hasAnswered || promptObj.draft_response_item_ids?.length) return;
    badgeCountsService.updateBadgeCount(-1, classId);
  }

  #finished(): FinishedPost {
    const { attributes, itemData, classId, taggedStudents } = this.maker;
    const { folderTags, checkedSkillIds } = this;
    return {
      ...attributes,
      itemData,
      classId,
      folderTags,
      checkedSkillIds,
      taggedStudents: [...taggedStudents],
      poster: poster(),
    };
  }
}

export const poster = () => ({ currentRole: accountStore.currentRole, personId: accountStore.personId });
