import { badgeCountsService } from "../../console/navigation/badge_counts_service";
import { accountStore } from "../../core/account/account_store";
import { isLtiSession } from "../../core/account/lti_launch";
import { watchVisit } from "../../core/api/exchange";
import { post } from "../../core/api/request";
import { readFileAsDataUrl } from "../../core/assets/asset_data";
import { assetUploader } from "../../core/assets/asset_uploader";
import { loggingService } from "../../core/logging/logging_service";
import type { ItemRecord } from "../../core/records/item";
import { scriptOnDemand } from "../../core/utils/load_on_demand";
import { whenIdle } from "../../core/utils/when_idle";
import { tell } from "../../design/dialogs/ask";
import { readLocalFile } from "../upload/missing_media";
import { getUploadParams, type FinishedPost, type PostTicks } from "../upload/upload_fields";
import type { EditorBridge } from "./editor_bridge";
import type { UploadOutcome } from "./post_attributes";
import type { PostInMaking } from "./post_in_making";
import type { PostKeeper } from "./post_keeper";

const fetchPacking = scriptOnDemand(() => import("../upload/pack_post"));

const EDITOR_COMES_MS = 3000;

/** Packs a finished post, and hands it to the screen that sends it. */
export class PostSender {
  /** A try had no answer, and may have arrived. */
  #isUnsure = false;

  constructor(
    private readonly post: PostInMaking,
    private readonly editor: EditorBridge,
    private readonly keeper: PostKeeper,
  ) {
    // On a line that breaks later it would be missing when the post is done. The editor itself comes first.
    setTimeout(() => whenIdle(() => void fetchPacking().catch(() => {})), EDITOR_COMES_MS);
  }

  /** The new post is thrown away: nobody else may get it. */
  takeBack(): void {
    const { item_id, edit_id } = this.post.itemData;
    if (!this.#isUnsure) return;
    this.#isUnsure = false;
    post("/api/item/delete", { item_id, edit_id }).catch(() => {});
  }

  /** Resolves when the post has arrived, or is back on the step from which it was sent. */
  async send(ticks?: PostTicks): Promise<void> {
    const isDeleted = await this.post.sending.run(async () => {
      const from = this.post.step!;
      const isSameVisit = watchVisit();
      if (from === "edit_item") this.post.enter("uploading_item");
      const item = await this.#upload(this.#finished(ticks));
      if (typeof item === "object") this.#arrived(item, isSameVisit(), ticks);
      else if (this.post.step !== from) this.post.enter(from);
      // What nobody keeps stays here.
      const isKept = this.keeper.hasKeptAll && !isLtiSession();
      if (item === "no access") this.post.goesOnElsewhere = isKept;
      // What belongs to something else that is being written is offered only with that.
      else if (!item) this.post.canWait = isKept && !this.post.attributes.madeFor;
      return item === "deleted";
    });
    if (!isDeleted) return;
    await this.#becomeNewPost();
    void tell({
      title: "This Post Can't Be Changed Any More",
      message: "Your work is still here. Press the check again to keep it as a post of its own.",
    });
  }

  async #upload(finished: FinishedPost): Promise<UploadOutcome> {
    try {
      const { packPost } = await fetchPacking();
      const zipFile = await packPost(finished);
      // Should the page end before the reply, the service can tell whether just this has arrived.
      const upload_id = await this.keeper.saveNow();
      this.#isUnsure = this.post.isNew;
      const params = { ...getUploadParams(finished), upload_id };
      return await this.post.attributes.uploadItemFn({ zipFile, params });
    } catch (error) {
      loggingService.error("A post could not be packed", { error });
      void tell({ title: "Your post could not be sent.", message: "It is still here. Please try again." });
      return undefined;
    }
  }

  #arrived(item: ItemRecord, isSameVisit: boolean, ticks?: PostTicks): void {
    this.#isUnsure = false;
    assetUploader.clearFileUploadMap();
    void this.keeper.end();
    // Whoever has come meanwhile has nothing to do with it.
    if (!isSameVisit) return;
    this.#countAnswer();
    if (ticks && accountStore.isInstructor()) this.#tellOfDeleted(item, ticks);
    const { attributes, itemData } = this.post;
    attributes.arrivedFn(item, itemData.isDraft ?? false);
  }

  /** Of folders and skills that have gone since they were ticked. It stands in the journal, to which the post leads. */
  #tellOfDeleted({ tag_ids, assessments = [] }: ItemRecord, { folders, skills }: PostTicks): void {
    const rated = assessments.map(({ skill_id }) => skill_id);
    const deleted = [
      ...(folders.every((id) => tag_ids.includes(id)) ? [] : ["a folder"]),
      ...(skills.every(({ skill_id }) => rated.includes(skill_id)) ? [] : ["a skill"]),
    ].join(" and ");
    const message = `Somebody has deleted ${deleted} that you chose for this post.`;
    if (deleted) this.post.onDispose(() => void tell({ message }));
  }

  /** One activity less waits for the student, unless they had begun or answered it before. */
  #countAnswer(): void {
    const { attributes, classId } = this.post;
    const { activity } = attributes;
    const { personId, currentRole } = accountStore;
    if (!activity || !classId || currentRole !== "student" || !personId) return;
    const hasAnswered = activity.respondents?.objects.some(({ person_id }) => person_id === personId);
    if (hasAnswered || activity.draft_response_item_ids?.length) return;
    badgeCountsService.updateBadgeCount(-1, classId);
  }

  /** The stored post was deleted meanwhile: what is here becomes one of its own, and goes up whole. */
  async #becomeNewPost(): Promise<void> {
    const { itemData, change } = this.post;
    const voice = itemData.audio && (await readLocalFile(itemData.audio));
    this.post.isStoredPostDeleted = true;
    await this.keeper.moveAfter(() => {
      this.post.itemUploadType = "new";
      change({
        item_id: crypto.randomUUID(),
        version: undefined,
        edit_id: crypto.randomUUID(),
        audio_file_url: undefined,
      });
    });
    if (voice) change({ audio: await readFileAsDataUrl(voice) });
    this.editor.becomeNew();
  }

  #finished(ticks?: PostTicks): FinishedPost {
    const { attributes, itemUploadType, itemData, classId, taggedStudents, poster } = this.post;
    return {
      ...attributes,
      itemUploadType,
      ticks,
      itemData,
      classId,
      taggedStudents: [...taggedStudents],
      poster,
    };
  }
}
