import { loggingService } from "../../core/logging/logging_service";
import type { SavedObject } from "../../canvas";
import type { CanvasStore } from "../drawing/canvas_store";
import { addressForLog } from "../address_for_log";

const TRY_AGAIN_MS = 500;

interface PageRetryRecord {
  /** Loads since the page last was complete. */
  retryCount: number;
  /** The addresses that didn't load, each with what may stand for it in a log. */
  failures: Map<string, string>;
  /** Those that came in the present load after all. */
  recoveries: Map<string, string>;
}

/** Knows which pictures of which pages didn't load, and loads the page on screen again when the network is back. */
export class AssetRetries {
  readonly #records = new Map<string, PageRetryRecord>();

  constructor(private readonly canvas: CanvasStore) {}

  readonly onFailed = ({ src, src_S3id, type }: SavedObject): void => {
    const pageId = this.#pageId;
    const assetUrl = src_S3id ?? addressForLog(src);
    if (src && pageId) {
      const record = this.#record ?? { retryCount: 0, failures: new Map(), recoveries: new Map() };
      record.failures.set(src, assetUrl!);
      this.#records.set(pageId, record);
    }
    loggingService.error("Deserialization Error: Error deserializing JSON Object", {
      ...this.#logData,
      assetUrl,
      objectType: type,
    });
  };

  readonly onSucceeded = ({ src }: SavedObject): void => {
    const record = this.#record;
    const assetUrl = record?.failures.get(src ?? "");
    if (!assetUrl) return;
    record!.failures.delete(src!);
    record!.recoveries.set(src!, assetUrl);
  };

  readonly onCompleted = (isRetry: boolean): void => {
    const record = this.#record;
    if (isRetry) {
      loggingService.info("Deserialization Retry", {
        ...this.#logData,
        assetsRecoveredCount: record?.recoveries.size ?? 0,
        assetsRecovered: [...(record?.recoveries.values() ?? [])].join(","),
        assetsFailedCount: record?.failures.size ?? 0,
        assetsFailed: [...(record?.failures.values() ?? [])].join(","),
        retryAttempt: record?.retryCount,
      });
    }
    if (!record) return;
    if (record.failures.size === 0 && record.recoveries.size > 0) record.retryCount = 0;
    record.recoveries.clear();
  };

  reloadIfNeeded(): void {
    const record = this.#record;
    const { flags, pages } = this.canvas;
    const limit = flags.number("canvas-page-deserialization-max-retry-attempts", Infinity);
    if (!record?.failures.size || record.retryCount >= limit) return;
    const { objects } = pages.currentPage!;
    if (!objects.some(({ src }) => src && record.failures.has(src))) return;
    record.retryCount++;
    void this.#reload();
  }

  /** Not while somebody draws or types: a load would break that off. */
  async #reload(): Promise<void> {
    const { canvas } = this;
    const pageId = this.#pageId;
    while (canvas.isTouched || canvas.scene?.selection.activeLabelIsEditing()) {
      await new Promise((resolve) => setTimeout(resolve, TRY_AGAIN_MS));
    }
    if (this.#pageId === pageId) await canvas.reload();
  }

  get #pageId(): string | undefined {
    return this.canvas.pages.currentPageId;
  }

  get #record(): PageRetryRecord | undefined {
    return this.#records.get(this.#pageId ?? "");
  }

  get #logData() {
    const item = this.canvas.pages.editor.host.editedItem;
    return { item_id: item?.item_id, promptId: item?.in_response_to_prompt_id, pageId: this.#pageId };
  }
}
