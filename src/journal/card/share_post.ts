import { tellError } from "../../console/alerts/or_tell";
import { blogDataManager } from "../../console/data/blog_data_manager";
import { router } from "../../console/router/console_router";
import { ApiError } from "../../core/api/api_error";
import { settingsStore } from "../../core/api/settings";
import { NativeBridge, NativeNamespace, isNativeError } from "../../core/host/native_bridge";
import { getNativeErrorAlertStrings } from "../../core/host/native_texts";
import { loggingService } from "../../core/logging/logging_service";
import { tell } from "../../design/dialogs/ask";
import { t } from "../../strings";
import { openShareMenu } from "../post/open_share_menu";
import { downloadOrShareItem, getShareLink } from "../records/item_assets";
import { reloadItem } from "../records/load_item";
import type { FeedCard } from "./feed_card";

/** Where the page lives for others. The phone app shows it from an address of its own. */
const getWebOrigin = () => settingsStore.nativeAppConfig?.tuvoApiEndpoint || window.location.origin;

/** Saves the files of a post, or hands them to the phone app. */
export async function downloadFeedItem({ item, place }: FeedCard): Promise<void> {
  try {
    // Feeds hold only the first page.
    const isPart = (item.num_pages ?? 1) > 1 || item.file_mime_type === "application/pdf";
    if (isPart) await reloadItem(item, place);
    await downloadOrShareItem(item, getWebOrigin());
  } catch (error) {
    tellDownloadFailure(error);
  }
}

/** Of the phone app, of the service, or of a file that could not be fetched. */
export function tellDownloadFailure(error: unknown): void {
  if (isNativeError(error)) {
    const { title, message } = getNativeErrorAlertStrings(error);
    // Whoever has closed the phone's own sheet knows it.
    if (title) void tell({ title, message });
  } else if (error instanceof ApiError) {
    void tellError(error);
  } else {
    void tell({ title: t("downloadFile:errorTitle"), message: t("downloadFile:errorMessage") });
  }
}

export async function shareItem({ item, isOnBlog }: FeedCard): Promise<void> {
  const { blogId } = router.current?.params ?? {};
  const blogUrl = isOnBlog && blogId ? blogDataManager.dashboard(blogId).blog?.url : undefined;
  const linkFrom = (origin: string) =>
    isOnBlog ? `${origin}/#!/item/${encodeURIComponent(item.item_id)}` : getShareLink(origin, item);
  const message = {
    namespace: NativeNamespace.File,
    action: "share",
    parameters: { type: "link", url: linkFrom(getWebOrigin()) },
  };
  if (!NativeBridge.canSendMessage(message)) {
    openShareMenu({ item, shareLink: linkFrom(blogUrl ?? window.location.origin) });
    return;
  }
  await NativeBridge.sendMessage(message).catch((error: unknown) =>
    loggingService.log("The link could not be shared", { error }),
  );
}
