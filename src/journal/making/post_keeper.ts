import { compareStructural, reaction, toJS } from "mobx";
import type { PageRecord } from "../../canvas";
import { assetUploader } from "../../core/assets/asset_uploader";
import { loggingService } from "../../core/logging/logging_service";
import type { CanvasWork } from "../../creative_tools";
import { authorOf } from "../unfinished/author";
import { getEditMode, hasContent, type PostContent, type PostContext } from "../unfinished/unfinished_post";
import { postStore } from "../unfinished/post_store";
import { preparePages } from "../unfinished/prepare_pages";
import { savePost } from "../unfinished/save_post";
import { isLocalUrl, keepVoicesAtHand, mediaOf, readLocalFile } from "../upload/missing_media";
import type { EditorBridge } from "./editor_bridge";
import type { PostInMaking } from "./post_in_making";

/** After the last change of a burst. */
const QUIET_MS = 1000;
/** How often is kept what goes on: a recording, or a burst without such a pause. */
const KEEP_MS = 5000;

type Describe = () => PostContent | Promise<PostContent>;

/**
 * Keeps a post in the making for its author in this browser. It follows every change, and ends when the post
 * has arrived or they throw it away: whatever else ends the page leaves it.
 */
export class PostKeeper {
  readonly #author: string | undefined;
  /** Names what the post holds: another one with each change. */
  #id: string;
  /** Of what is kept: the device may be full, and have an earlier state. */
  #keptId: string;
  /** What isn't kept yet. */
  #unsaved: Describe | undefined;
  #latest: Describe | undefined;
  /** With what somebody goes on. */
  readonly #former: Describe | undefined;
  #timer: ReturnType<typeof setTimeout> | undefined;
  /** When a burst began, by `performance.now()`. */
  #burstSince: number | undefined;
  /** One save after another: the last one has to stand. */
  #lastSave: Promise<void> = Promise.resolve();
  #savesUnderWay = 0;
  #saves = 0;
  /** The last save that has stored its state ahead of its turn. */
  #ahead: Promise<number> = Promise.resolve(0);
  /** They may take longer than the pages that show them. */
  #hasFiles: Promise<boolean> = Promise.resolve(true);
  /** What only its address leads to, such as a voice that is still recorded. */
  #files: Record<string, Blob> = {};

  constructor(
    private readonly post: PostInMaking,
    private readonly editor: EditorBridge,
  ) {
    const { unfinished, studentId } = post.attributes;
    this.#author = unfinished ? unfinished.personId : authorOf(studentId);
    this.#id = this.#keptId = unfinished?.id ?? crypto.randomUUID();
    this.#latest = this.#former = unfinished && (() => unfinished);
  }

  follow(): void {
    const { post, editor } = this;
    postStore.forgetStrayFiles().catch(reportFailure);
    // A phone may end a page that nobody looks at, without a word.
    const saveBeforeHiding = () => document.visibilityState === "hidden" && saveBeforeLeaving();
    document.addEventListener("visibilitychange", saveBeforeHiding);
    // Where the page is left, that comes too late for some browsers to write anything.
    const saveBeforeLeaving = () => {
      editor.tellLatest();
      if (this.#unsaved) this.#save(this.#unsaved, true);
    };
    window.addEventListener("beforeunload", saveBeforeLeaving);
    post.onDispose(
      reaction(
        () => {
          const { itemData, voice } = post;
          const { audioFile, recordingAudio } = voice.audioVars;
          return [itemData.text, itemData.audio, audioFile, recordingAudio];
        },
        () => {
          if (!editor.host) this.#change(() => this.#describeWords());
        },
        { equals: compareStructural },
      ),
      reaction(
        () => [...post.photos.images],
        () => this.#change(() => this.#describePhotos()),
        { equals: compareStructural },
      ),
      reaction(
        () => post.chosen,
        () => this.#latest && this.#change(this.#latest),
        { equals: compareStructural },
      ),
      () => document.removeEventListener("visibilitychange", saveBeforeHiding),
      () => window.removeEventListener("beforeunload", saveBeforeLeaving),
      () => this.#saveBeforeEnd(),
    );
  }

  /** The editor tells its whole work after every change. */
  readonly saveDrawing = (work: CanvasWork): void => {
    if (!this.editor.host) return;
    if (this.#latest === this.#former) keepVoicesAtHand(work.pages);
    this.#change(() => this.#describeDrawing(work));
  };

  /** Resolves to the name of what is kept then. */
  async saveNow(): Promise<string> {
    if (this.#unsaved) this.#save(this.#unsaved);
    await this.#lastSave;
    return this.#keptId;
  }

  /** The device may be full, and what is made for some places is never kept. */
  get hasKeptAll(): boolean {
    return this.#isWanted && this.#keptId === this.#id;
  }

  /** Stores it anew: another tab may have taken along what was kept. False when there is no room for all photos and films. */
  async keepAll(): Promise<boolean> {
    if (this.#latest) this.#save(this.#latest);
    await this.#lastSave;
    return this.hasKeptAll && this.#hasFiles;
  }

  /** Somebody may have signed out in another tab, and taken along what was kept: this page still held it. */
  #saveBeforeEnd(): void {
    this.editor.tellLatest();
    if (this.#latest && !this.post.isReleased) this.#save(this.#latest);
  }

  /** The post has arrived, or is thrown away. */
  async end(): Promise<void> {
    this.post.release();
    await this.remove();
  }

  async remove(): Promise<void> {
    clearTimeout(this.#timer);
    this.#unsaved = this.#latest = undefined;
    await this.#lastSave;
    if (this.#isWanted) await postStore.remove(this.#context).catch(reportFailure);
  }

  /** The post becomes a new one, and its copy with it. */
  async moveAfter(rename: () => void): Promise<void> {
    await this.saveNow();
    const stored = this.#isWanted && (await postStore.get(this.#context).catch(reportFailure));
    rename();
    if (stored) {
      await postStore.makeNew(stored, { newItemId: this.post.itemData.item_id }).catch(reportFailure);
    }
  }

  get #isWanted(): boolean {
    return this.#author !== undefined && Boolean(this.#place);
  }

  /** What is made for something else isn't offered in its class. */
  get #place(): string | undefined {
    const { attributes, classId } = this.post;
    return attributes.madeFor ?? (attributes.attachmentTargetType ? undefined : classId);
  }

  get #context(): PostContext {
    const { isNew, isStoredPostDeleted, attributes, itemData } = this.post;
    const { studentId, activity } = attributes;
    const { item_id, version, edit_id, in_response_to_prompt_id } = itemData;
    return {
      personId: this.#author!,
      taggedPersonId: studentId,
      classId: this.#place ?? "",
      promptId: activity?.prompt_id ?? in_response_to_prompt_id,
      promptTemplateItemId: activity?.template_item_id ?? undefined,
      isPostDeleted: isStoredPostDeleted,
      // All four: what somebody goes on with may still name a stored post that has gone.
      newItemId: isNew ? item_id : undefined,
      itemId: isNew ? undefined : item_id,
      itemVersion: isNew ? undefined : version,
      editId: isNew ? undefined : edit_id,
    };
  }

  #change(describe: Describe): void {
    const { isReleased, sending } = this.post;
    if (!this.#isWanted || isReleased || sending.isBusy) return;
    this.#id = crypto.randomUUID();
    this.#unsaved = this.#latest = describe;
    clearTimeout(this.#timer);
    const now = performance.now();
    this.#burstSince ??= now;
    // Right after a stroke: in the middle of the next one a slow tablet would lag.
    const isDue = now - this.#burstSince > KEEP_MS - QUIET_MS;
    this.#timer = setTimeout(() => this.#save(describe), isDue ? 0 : QUIET_MS);
  }

  #save(describe: Describe, isLeaving = false): void {
    clearTimeout(this.#timer);
    this.#burstSince = undefined;
    const context = this.#context;
    const editMode = getEditMode(this.post.itemUploadType, context);
    const { chosen } = this.post;
    const about = { ...context, editMode, chosen, id: this.#id, timestamp: Date.now() };
    // Begun at once: what the page knows of its files ends with it.
    const describing = Promise.resolve(describe());
    const lastSave = this.#lastSave;
    const isBehind = this.#savesUnderWay++ > 0;
    const number = ++this.#saves;
    const save = async () => {
      const content = await describing;
      const isWorth = hasContent(content, this.post.attributes.originalItem?.pages?.objects);
      // On a slow disk the page may end before the last save does. Mostly browsers still write what they have by then.
      if (isLeaving && isBehind && isWorth) {
        const before = this.#ahead;
        this.#ahead = postStore.savePages({ ...content, ...about }).then(
          () => number,
          () => before,
        );
      }
      await lastSave;
      // Its own state is older than what was stored ahead.
      if (number < (await this.#ahead)) return;
      if (isWorth) this.#hasFiles = (await savePost({ ...content, ...about })).hasFiles;
      else await postStore.remove(context);
      this.#keptId = about.id;
      if (this.#unsaved !== describe || this.#id !== about.id) return;
      if (this.post.voice.isRecording) this.#timer = setTimeout(() => this.#saveAgain(describe), KEEP_MS);
      else this.#unsaved = undefined;
    };
    this.#lastSave = save()
      .catch(reportFailure)
      .finally(() => this.#savesUnderWay--);
  }

  /** What was left in the middle of a recording belongs to whoever goes on with it, or throws it away. */
  #saveAgain(describe: Describe): void {
    if (!this.post.isDisposed) this.#save(describe);
  }

  /** Also a voice that is recorded, or waits for the check button. */
  async #describeWords(): Promise<PostContent> {
    const { itemData, voice } = this.post;
    const { text, audio, audioTime } = itemData;
    const unfinishedVoice = voice.readUnfinished();
    return { type: "text", data: { text, audio, audioTime, ...(await voice.read()), unfinishedVoice } };
  }

  #describePhotos(): PostContent {
    const { images, fileUploadTagsSet } = this.post.photos;
    const files = images.flatMap(({ file }) => file ?? []);
    return { type: "photos", data: { files, tags: [...fileUploadTagsSet] } };
  }

  async #describeDrawing({ pages, ...work }: CanvasWork): Promise<PostContent> {
    const attachment = toJS(this.post.itemData.attachment);
    const stored = assetUploader.getSignedURLs();
    const files = await this.#readFiles(pages, stored);
    const kept = Object.keys(files).map((url) => [url, { signedS3URL: url }]);
    const prepared = preparePages(pages, { ...stored, ...Object.fromEntries(kept) });
    return { type: "canvas", data: { ...toJS(work), ...prepared, files }, attachment };
  }

  /** What hasn't gone up yet, by its address on this page. */
  async #readFiles(pages: readonly PageRecord[], stored: object): Promise<Record<string, Blob>> {
    const files: Record<string, Blob> = {};
    for (const [url] of pages.flatMap(mediaOf)) {
      if (!url || !isLocalUrl(url) || url in stored) continue;
      // At hand where possible: the page may be about to end.
      const file = assetUploader.getFile(url) ?? this.#files[url] ?? (await readLocalFile(url));
      if (file) files[url] = file;
    }
    this.#files = files;
    return files;
  }
}

/** The work itself is still on the page. */
function reportFailure(error: unknown): void {
  loggingService.warn("Unfinished work could not be kept", { error });
}
