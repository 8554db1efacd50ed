import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { ItemType } from "../../core/records/enums";
import { OlderPost } from "../post/older_post";
import { PostViewerElement } from "../viewer/post_viewer_element";
import type { FeedCard } from "./feed_card";

interface FeedItemContentProps {
  card: FeedCard;
  startPageIndex?: number;
  activePayloadIndex?: number;
  onSetContentZoomed?: (isZoomed: boolean) => void;
  /** Stands at the end of the line below the pages. */
  aside?: ReactNode;
}

/** The work itself. */
export const FeedItemContent = observer(function FeedItemContent({ card, ...pages }: FeedItemContentProps) {
  const { item, place } = card;
  if (item.primary_item_type !== ItemType.COLLECTION) {
    return <OlderPost item={item} onOpen={place.notClickable ? undefined : () => card.openItemModal()} />;
  }
  return (
    <PostViewerElement
      {...pages}
      item={item}
      isItemModal={place.notClickable}
      feedType={place.feedType}
      conversationInfo={place.conversationInfo}
      openItemModal={({ pageIndex, activePayloadIndex }) => card.openItemModal(pageIndex, activePayloadIndex)}
    />
  );
});
