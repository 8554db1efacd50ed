/*
 * Connects the page viewer of a post to the account, the feature flags and the server. It decides
 * from these what the viewer may show, and hands it a source through which the viewer later loads
 * missing pages or asks for a translation. As an observer it renders again when observable values
 * that it reads change.
 */
import { observer } from "mobx-react-lite";
import { type ReactNode } from "react";
import { orTell } from "../../console/alerts/or_tell";
import { accountStore } from "../../core/account/account_store";
import { get } from "../../core/api/request";
import { flagStore } from "../../core/flags/flag_store";
import { reloadItem, type PostPlace } from "../records/load_item";
import type { Post } from "../records/posts";
import { conversationParams } from "../records/translation";
import type { OpenPost } from "./collection_feed_item_page";
import { PostPages } from "./post_pages";
import type { PageSource, PageTranslations } from "./post_viewer";

interface PostViewerElementProps extends PostPlace {
  item: Post;
  /** By itself, not in a feed. */
  isItemModal?: boolean;
  startPageIndex?: number;
  activePayloadIndex?: number;
  /**
   * Has no effect when isItemModal is set: without onOpen, PostPages loads all pages at once and
   * lets them work in place.
   */
  openItemModal?: OpenPost;
  onSetContentZoomed?: (isZoomed: boolean) => void;
  /** Stands at the end of the last line, such as the date. */
  aside?: ReactNode;
}

/** The pages of a post of a journal, as the person who is signed in may see them. */
export const PostViewerElement = observer(function PostViewerElement({
  item,
  isItemModal = false,
  feedType,
  conversationInfo,
  openItemModal,
  ...props
}: PostViewerElementProps) {
  // A flag that is unset, zero or not a number becomes undefined, so that the default size in
  // PostPages applies.
  return (
    <PostPages
      {...props}
      item={item}
      source={pagesOf(item, { feedType, conversationInfo })}
      onOpen={isItemModal ? undefined : openItemModal}
      canShowTranslateButton={accountStore.isLoggedIn() && accountStore.currentRole !== "student"}
      feedThumbnailImageSize={Number(flagStore.value("feed-thumbnail-size")) || undefined}
      animateFeedItemPagingButtons={flagStore.isOn("animate-feed-item-paging-buttons")}
    />
  );
});

function pagesOf(item: Post, place: PostPlace): PageSource {
  return {
    load: () => reloadItem(item, place),
    translate: () => {
      const { item_id } = item;
      // Spread last into the request, so these two win over conversation parameters of the same
      // name.
      const params = { item_id, target_lang: navigator.language };
      return orTell(
        get<PageTranslations>("/api/translate/item_and_comments", {
          ...conversationParams(place.conversationInfo),
          ...params,
        }),
      );
    },
  };
}
