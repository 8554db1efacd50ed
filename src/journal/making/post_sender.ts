import { badgeCountsService } from "../../console/navigation/badge_counts_service";
import { accountStore } from "../../core/account/account_store";
import { watchVisit } from "../../core/api/exchange";
import { insist } from "../../core/api/insist";
import { post } from "../../core/api/request";
import { assetUploader } from "../../core/assets/asset_uploader";
import { loggingService } from "../../core/logging/logging_service";
import type { ItemRecord } from "../../core/records/item";
import { scriptOnDemand } from "../../core/utils/load_on_demand";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { tell } from "../../design/dialogs/ask";
import { getUploadParams, type FinishedPost } from "../upload/upload_fields";
import type { PostMaker } from "./post_maker";

const fetchPacking = scriptOnDemand(() => import("../upload/pack_post"));

/** What was chosen for the post at the end; nothing when nobody was asked. */
type LastChoices = Pick<FinishedPost, "folderTags" | "checkedSkillIds">;

/** Packs a finished post, and hands it to the screen that sends it. */
export class PostSender {
  readonly #sending = new OneAtATime();

  /** A try had no answer, and may have arrived. */
  #isUnsure = false;

  constructor(private readonly maker: PostMaker) {}

  /** The zip is being made or sent. */
  get isBusy(): boolean {
    return this.#sending.isBusy;
  }

  /** The new post is thrown away: nobody else may get it. */
  takeBack(): void {
    const { item_id, edit_id } = this.maker.itemData;
    if (!this.#isUnsure) return;
    this.#isUnsure = false;
    void insist(() => post("/api/item/delete", { item_id, edit_id }, { outlivesAccount: true }));
  }

  /** Resolves when the post has arrived, or is back on the step from which it was sent. */
  async send(choices: LastChoices = {}): Promise<void> {
    const { maker } = this;
    const isDeleted = await this.#sending.run(async () => {
      const from = maker.modalState!;
      const isSameVisit = watchVisit();
      if (from === "edit_item") maker.enter("uploading_item");
      const item = await this.#upload(this.#finished(choices));
      if (item && item !== "deleted") this.#arrived(item, isSameVisit());
      else if (maker.modalState !== from) maker.enter(from);
      return item === "deleted";
    });
    if (!isDeleted) return;
    await maker.becomeNewPost();
    void tell({
      title: "This Post Can't Be Changed Any More",
      message: "Your work is still here. Press the check again to keep it as a post of its own.",
    });
  }

  async #upload(post: FinishedPost): Promise<ItemRecord | "deleted" | undefined> {
    const { attributes, keeper } = this.maker;
    try {
      const { packPost } = await fetchPacking();
      const zipFile = await packPost(post);
      // Should the page end before the reply, the service can tell whether just this has arrived.
      const upload_id = await keeper.saveNow();
      this.#isUnsure = this.maker.isNew;
      return await attributes.uploadItemFn({ zipFile, params: { ...getUploadParams(post), upload_id } });
    } catch (error) {
      loggingService.error("A post could not be packed", { error });
      void tell({ title: "Your post could not be sent.", message: "It is still here. Please try again." });
      return undefined;
    }
  }

  #arrived(item: ItemRecord, isSameVisit: boolean): void {
    const { maker } = this;
    this.#isUnsure = false;
    maker.release();
    assetUploader.clearFileUploadMap();
    void maker.keeper.remove();
    // Whoever has come meanwhile has nothing to do with it.
    if (!isSameVisit) return;
    this.#countAnswer();
    maker.attributes.arrivedFn(item, maker.itemData.isDraft ?? false);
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

  #finished(choices: LastChoices): FinishedPost {
    const { attributes, itemUploadType, itemData, classId, taggedStudents } = this.maker;
    return {
      ...attributes,
      itemUploadType,
      ...choices,
      itemData,
      classId,
      taggedStudents: [...taggedStudents],
      poster: poster(),
    };
  }
}

export const poster = () => ({ currentRole: accountStore.currentRole, personId: accountStore.personId });
