import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { orTell } from "../../console/alerts/or_tell";
import { accountStore } from "../../core/account/account_store";
import { get } from "../../core/api/request";
import { flagStore } from "../../core/flags/flag_store";
import { ItemType } from "../../core/records/enums";
import { OlderPost } from "../post/older_post";
import { reloadItem, type PostPlace } from "../records/load_item";
import type { Post } from "../records/posts";
import { conversationParams } from "../records/translation";
import type { OpenPost } from "../viewer/collection_feed_item_page";
import { PostPages } from "../viewer/post_pages";
import type { PageSource, PageTranslations } from "../viewer/post_viewer";

interface FeedItemContentProps {
  item: Post;
  place?: PostPlace;
  /** Shows it by itself, for whoever has pressed on it. Without it the post is there already, as large as it can be. */
  onOpen?: OpenPost;
  startPageIndex?: number;
  activePayloadIndex?: number;
  onSetContentZoomed?: (isZoomed: boolean) => void;
  /** Stands at the end of the line below the pages. */
  aside?: ReactNode;
}

/** The work itself, as the person who is signed in may see it. */
export const FeedItemContent = observer(function FeedItemContent(props: FeedItemContentProps) {
  const { item, place, onOpen, ...pages } = props;
  if (item.primary_item_type !== ItemType.COLLECTION) {
    return <OlderPost item={item} onOpen={onOpen && (() => onOpen({ pageIndex: 0 }))} />;
  }
  return (
    <PostPages
      {...pages}
      item={item}
      source={pagesOf(item, place)}
      onOpen={onOpen}
      canShowTranslateButton={accountStore.isLoggedIn() && accountStore.currentRole !== "student"}
      feedThumbnailImageSize={Number(flagStore.value("feed-thumbnail-size")) || undefined}
      animateFeedItemPagingButtons={flagStore.isOn("animate-feed-item-paging-buttons")}
    />
  );
});

function pagesOf(item: Post, place?: PostPlace): PageSource {
  const { item_id } = item;
  const params = { ...conversationParams(place?.conversationInfo), item_id, target_lang: navigator.language };
  return {
    load: () => reloadItem(item, place),
    translate: () => orTell(get<PageTranslations>("/api/translate/item_and_comments", params)),
  };
}
