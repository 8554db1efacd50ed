import { computed, observable, reaction, runInAction } from "mobx";
import { LatestOnly } from "../../core/utils/latest_only";
import type { Post, PostPage } from "../records/posts";

export interface PageTranslations {
  pages_translated_data: Partial<Record<string, { text: string }>>;
  item_translated_data?: { text: string };
}

/** Where a post on show gets what it hasn't brought along. */
export interface PageSource {
  /** Completes the post, with all its pages. Rejects when that fails. */
  load(): Promise<void>;
  /** Absent where posts aren't translated. Nothing when the reader has been told why not. */
  translate?(): Promise<PageTranslations | undefined>;
}

/** The pages of a post on show: which one it is, those still to be loaded, and their captions in another language. */
export class PostViewer {
  @observable accessor #pageIndex: number;
  @observable accessor isTranslated = false;
  @observable accessor isLoadingTranslation = false;
  /** Of one version of the post. */
  #translations?: { version: number; reply: PageTranslations };
  readonly #loads = new LatestOnly();

  constructor(
    readonly item: Post,
    private readonly source: PageSource,
    startPageIndex = 0,
  ) {
    this.#pageIndex = startPageIndex;
  }

  /** Loads what somebody waits for. Answers what ends that. */
  start(): () => void {
    // The post may have changed while they looked at a page that its new version hasn't brought along.
    const stop = reaction(
      () => !this.pages[this.pageIndex],
      (isMissing) => isMissing && void this.loadPages(),
    );
    window.addEventListener("online", this.#catchUp);
    return () => {
      stop();
      window.removeEventListener("online", this.#catchUp);
      this.#loads.cancel();
    };
  }

  /** The last one, when the page on show was deleted. */
  get pageIndex(): number {
    const count = Math.max(this.pages.length, this.item.num_pages ?? 1);
    return Math.min(this.#pageIndex, count - 1);
  }

  /** A post without pages shows its picture or film as one. */
  @computed get pages(): readonly PostPage[] {
    const { pages, main_image_url = "", main_image_size, video_file_url } = this.item;
    if (pages?.objects.length) return pages.objects;
    return [
      {
        item_page_id: "",
        composite_image_url: main_image_url,
        composite_image_resizable_url: main_image_url,
        composite_image_size: main_image_size ?? { width: 0, height: 0 },
        composite_image_map: {},
        video_url: video_file_url,
        text_can_translate: false,
      },
    ];
  }

  goToPage(index: number): void {
    this.#pageIndex = index;
    void this.loadPages();
  }

  /** Feeds bring only the first page. */
  async loadPages(): Promise<void> {
    const { item, source } = this;
    if ((item.pages?.objects.length ?? 0) >= (item.num_pages ?? 0)) return;
    const isLatest = this.#loads.start();
    // Without a reply the missing page goes on waiting: the next turn asks again, and so does the connection.
    await source.load().catch(() => {});
    if (isLatest()) runInAction(() => this.#showTranslations());
  }

  /** The connection is back, and somebody may still wait for the page that they turned to. */
  readonly #catchUp = (): void => {
    if (!this.pages[this.pageIndex]) void this.loadPages();
  };

  async toggleTranslation(): Promise<void> {
    if (this.isTranslated) {
      this.isTranslated = false;
      return;
    }
    const { version } = this.item;
    if (this.#translations?.version !== version) {
      this.isLoadingTranslation = true;
      const reply = await this.source.translate?.();
      this.isLoadingTranslation = false;
      if (!reply) return;
      this.#translations = { version, reply };
    }
    runInAction(() => {
      this.isTranslated = true;
      this.#showTranslations();
    });
  }

  #showTranslations(): void {
    if (!this.#translations) return;
    const { pages_translated_data: texts, item_translated_data } = this.#translations.reply;
    for (const [index, page] of (this.item.pages?.objects ?? []).entries()) {
      // The words of an older post stand below its first page.
      const translated = texts[page.item_page_id] ?? (index === 0 ? item_translated_data : undefined);
      if (translated) page.translated_caption = translated.text;
    }
  }
}
