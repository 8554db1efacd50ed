import { observer } from "mobx-react-lite";
import { useEffect, useState, type ReactNode } from "react";
import { accountService } from "../../console/account/account_service";
import { deviceService } from "../../console/device/device_service";
import { featureFlagsService } from "../../console/flags/feature_flags_service";
import { FEATURE_FLAGS } from "../../core/flags/feature_flags";
import { getFeedThumbnailSize } from "../records/item_helpers";
import type { Post } from "../records/posts";
import type { ConversationInfo } from "../records/translation";
import { CollectionFeedItem, type OpenPost } from "./collection_feed_item";
import { PostViewer } from "./post_viewer";

interface PostViewerElementProps {
  item: Post;
  /** By itself, not in a feed. */
  isItemModal?: boolean;
  startPageIndex?: number;
  activePayloadIndex?: number;
  feedType?: string;
  openItemModal?: OpenPost;
  onSetContentZoomed?: (isZoomed: boolean) => void;
  conversationInfo?: ConversationInfo;
  /** Stands at the end of the last line, such as the date. */
  aside?: ReactNode;
}

/** The pages of a post with all that they need from the service. */
export function PostViewerElement(props: PostViewerElementProps) {
  return <Viewer key={props.item.item_id} {...props} />;
}

const Viewer = observer(function Viewer({
  item,
  isItemModal = false,
  startPageIndex,
  feedType,
  conversationInfo,
  openItemModal,
  ...props
}: PostViewerElementProps) {
  const [viewer] = useState(() => new PostViewer(item, { startPageIndex, feedType, conversationInfo }));
  useEffect(() => {
    if (isItemModal) void viewer.loadPages();
    return viewer.start();
  }, [viewer, isItemModal]);
  return (
    <CollectionFeedItem
      {...props}
      item={item}
      pages={viewer.pages}
      pageIndex={viewer.pageIndex}
      onPage={(index) => viewer.goToPage(index)}
      onOpenItemModal={isItemModal ? undefined : openItemModal}
      feedThumbnailImageSize={getFeedThumbnailSize()}
      canShowTranslateButton={accountService.isLoggedIn() && accountService.currentRole !== "student"}
      deviceService={deviceService}
      isTranslated={viewer.isTranslated}
      isLoadingTranslation={viewer.isLoadingTranslation}
      translateMessage={viewer.translateMessage}
      onTranslate={() => void viewer.toggleTranslation()}
      animateFeedItemPagingButtons={Boolean(
        featureFlagsService.variation(FEATURE_FLAGS.ANIMATE_FEED_ITEM_PAGING_BUTTONS),
      )}
      videoCaptionsMode={featureFlagsService.variation(FEATURE_FLAGS.VIDEO_CAPTIONS_MODE)}
    />
  );
});
