import { computed, observable, reaction, runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { deviceService } from "../../console/device/device_service";
import { get } from "../../core/api/request";
import { LatestOnly } from "../../core/utils/latest_only";
import { reloadItem, type PostPlace } from "../records/load_item";
import type { Post, PostPage } from "../records/posts";
import { conversationParams } from "../records/translation";

interface Translations {
  pages_translated_data: Partial<Record<string, { text: string }>>;
  item_translated_data?: { text: string };
}

/** The pages of a post on show: which one it is, those still to be loaded, and their captions in another language. */
export class PostViewer {
  @observable accessor #pageIndex: number;
  @observable accessor isTranslated = false;
  @observable accessor isLoadingTranslation = false;
  /** Of one version of the post. */
  #translations?: { version: number; reply: Translations };
  readonly #loads = new LatestOnly();

  constructor(
    readonly item: Post,
    private readonly place: PostPlace & { startPageIndex?: number } = {},
  ) {
    this.#pageIndex = place.startPageIndex ?? 0;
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

  get translateMessage(): string {
    return this.isTranslated ? "See Original" : "See Translation";
  }

  goToPage(index: number): void {
    runInAction(() => (this.#pageIndex = index));
    void this.loadPages();
  }

  /** Feeds bring only the first page. */
  async loadPages(): Promise<void> {
    const { item, place } = this;
    if ((item.pages?.objects.length ?? 0) >= (item.num_pages ?? 0)) return;
    const isLatest = this.#loads.start();
    // Without a reply the missing page goes on waiting: the next turn asks again, and so does the connection.
    await reloadItem(item, place).catch(() => {});
    if (isLatest()) runInAction(() => this.#showTranslations());
  }

  /** The connection is back, and somebody may still wait for the page that they turned to. */
  readonly #catchUp = (): void => {
    if (!this.pages[this.pageIndex]) void this.loadPages();
  };

  async toggleTranslation(): Promise<void> {
    if (this.isTranslated) {
      runInAction(() => (this.isTranslated = false));
      return;
    }
    const { item_id, version } = this.item;
    if (this.#translations?.version !== version) {
      runInAction(() => (this.isLoadingTranslation = true));
      const params = { item_id, target_lang: deviceService.getNavigatorLangCode() };
      const reply = await orTell(
        get<Translations>("/api/translate/item_and_comments", {
          ...conversationParams(this.place.conversationInfo),
          ...params,
        }),
      );
      runInAction(() => (this.isLoadingTranslation = false));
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
