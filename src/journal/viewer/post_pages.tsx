import { observer } from "mobx-react-lite";
import { useEffect, useState, type ReactNode } from "react";
import type { Post } from "../records/posts";
import { getTranslateMessage } from "../records/translation";
import { CollectionFeedItem } from "./collection_feed_item";
import type { OpenPost } from "./collection_feed_item_page";
import { PostViewer, type PageSource } from "./post_viewer";

interface PostPagesProps {
  item: Post;
  source: PageSource;
  startPageIndex?: number;
  activePayloadIndex?: number;
  /** Shows it by itself, for whoever has pressed on it. Without it the pages work here, as large as they can be. */
  onOpen?: OpenPost;
  onSetContentZoomed?: (isZoomed: boolean) => void;
  /** For readers whom a translation may help. */
  canShowTranslateButton?: boolean;
  /** Stands at the end of the last line, such as the date. */
  aside?: ReactNode;
  /** Width and height of the box for which feeds ask a page's picture. */
  feedThumbnailImageSize?: number;
  animateFeedItemPagingButtons?: boolean;
}

const USUAL_THUMBNAIL_SIZE = 1024;

/** The pages of a post, whoever looks at them. */
export function PostPages(props: PostPagesProps) {
  return <Viewer key={props.item.item_id} {...props} />;
}

const Viewer = observer(function Viewer({
  item,
  source,
  startPageIndex,
  onOpen,
  feedThumbnailImageSize = USUAL_THUMBNAIL_SIZE,
  ...props
}: PostPagesProps) {
  const [viewer] = useState(() => new PostViewer(item, source, startPageIndex));
  const isAlone = !onOpen;
  useEffect(() => {
    if (isAlone) void viewer.loadPages();
    return viewer.start();
  }, [viewer, isAlone]);
  return (
    <CollectionFeedItem
      {...props}
      item={item}
      pages={viewer.pages}
      pageIndex={viewer.pageIndex}
      onPage={(index) => viewer.goToPage(index)}
      onOpenItemModal={onOpen}
      feedThumbnailImageSize={feedThumbnailImageSize}
      isTranslated={viewer.isTranslated}
      isLoadingTranslation={viewer.isLoadingTranslation}
      translateMessage={getTranslateMessage({ showing_translation: viewer.isTranslated })}
      onTranslate={() => void viewer.toggleTranslation()}
    />
  );
});
