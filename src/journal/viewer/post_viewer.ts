import { computed, observable, runInAction } from "mobx";
import { FEED_TYPES } from "../../console/constants/states";
import { getReply } from "../../console/data/ask_service";
import { deviceService } from "../../console/device/device_service";
import { utilService } from "../../console/utils/util_service";
import type { ErrorDict } from "../../core/records/errors";
import { LatestOnly } from "../../core/utils/latest_only";
import { updateItem, type HeldItem, type HeldPage } from "../records/held_item";
import { loadItem } from "../records/load_item";
import { conversationParams, type ConversationInfo } from "../records/translation";

interface Translations {
  pages_translated_data: Partial<Record<string, { text: string }>>;
  item_translated_data?: { text: string };
}

/** The pages of a post on show: which one it is, those still to be loaded, and their captions in another language. */
export class PostViewer {
  @observable accessor pageIndex: number;
  @observable accessor isTranslated = false;
  @observable accessor isLoadingTranslation = false;
  /** Of one version of the post. */
  #translations?: { version: number; reply: Translations };
  readonly #loads = new LatestOnly();

  constructor(
    readonly item: HeldItem,
    private readonly place: {
      startPageIndex?: number;
      feedType?: string;
      conversationInfo?: ConversationInfo;
    } = {},
  ) {
    this.pageIndex = place.startPageIndex ?? 0;
  }

  /** A post without pages shows its picture or film as one. */
  @computed get pages(): readonly HeldPage[] {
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
    runInAction(() => (this.pageIndex = index));
    void this.loadPages();
  }

  /** Feeds bring only the first page. */
  async loadPages(): Promise<void> {
    const { item, place } = this;
    if ((item.pages?.objects.length ?? 0) >= (item.num_pages ?? 0)) return;
    const isLatest = this.#loads.start();
    const params = {
      ...conversationParams(place.conversationInfo),
      share_token: item.share_token,
      ...(place.feedType === FEED_TYPES.blog && { class_id: item.class_id }),
    };
    // Without a reply the missing page goes on waiting: the next turn asks again, and so does the connection.
    const reply = await loadItem(item.item_id, params, place.feedType).catch(() => null);
    if (!reply || !isLatest()) return;
    runInAction(() => {
      const held = item.pages?.objects ?? [];
      const loaded = reply.item.pages?.objects ?? [];
      if (reply.item.version === item.version) {
        item.pages = { objects: loaded.map((page, index) => held[index] ?? page) };
      } else {
        updateItem(item, reply.item);
      }
      this.#showTranslations();
    });
  }

  /** The connection is back, and somebody may still wait for the page that they turned to. */
  readonly catchUp = (): void => {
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
      try {
        const reply = await getReply<Translations>("/api/translate/item_and_comments", {
          ...conversationParams(this.place.conversationInfo),
          item_id,
          target_lang: deviceService.getNavigatorLangCode(),
        });
        this.#translations = { version, reply };
      } catch (error) {
        void utilService.handleRequestError(error as ErrorDict);
        return;
      } finally {
        runInAction(() => (this.isLoadingTranslation = false));
      }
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

  dispose(): void {
    this.#loads.cancel();
  }
}
