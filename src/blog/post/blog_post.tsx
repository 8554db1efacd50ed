/*
 * Fits the journal's parts for a post to the public blog, both in the feed and alone in a dialog.
 * In the feed a click on the work opens the post by itself; alone, that handler is left out. Pages
 * and older comments are fetched by loadPost, which renews the shared post rather than handing the
 * result to this component.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { orTell } from "../../console/alerts/or_tell";
import { ItemType } from "../../core/records/enums";
import {
  ActivityLine,
  Folders,
  getTaggedPeople,
  LikedBy,
  OlderPost,
  PostComments,
  PostLines,
  PostPages,
  PostPaper,
  PostPeople,
  type Post,
} from "../../journal";
import { useBlog } from "../blog";
import { openPost } from "../dialogs";
import { loadPost } from "./blog_posts";
import { CommentFooter } from "./comment_footer";

interface BlogPostProps {
  item: Post;
  /** By itself, not in the feed: large, and with all that was said to it. */
  isAlone?: boolean;
  /**
   * This and the next two are passed on to PostPages untouched; a post that isn't a collection
   * makes no use of them.
   */
  startPageIndex?: number;
  activePayloadIndex?: number;
  onSetContentZoomed?: (isZoomed: boolean) => void;
}

/**
 * A window 599 pixels wide gets the 600 image, one of 600 gets the 800 image. The width is read
 * while drawing, so resizing alone changes nothing until the next drawing.
 */
const SMALL_WINDOW = 600;
const IMAGE_SIZE = { small: 600, usual: 800 };

/** A post as everybody may see it: whoever looks, nothing leads into the class. */
export const BlogPost = observer(function BlogPost({ item, isAlone = false, ...pages }: BlogPostProps) {
  const blog = useBlog();
  // The prop gives just the starting value; later the state changes through showAllComments.
  const [showsAllComments, setShowsAllComments] = useState(isAlone);
  const people = blog.dashboard?.blog.show_student_names ? getTaggedPeople(item) : [];
  const open = (startPageIndex?: number, activePayloadIndex?: number) =>
    openPost({ blog, itemId: item.item_id, startPageIndex, activePayloadIndex });
  const showAllComments = async () => {
    // Lists bring only the latest ones. Without the others the link stays, to be pressed again.
    if (await orTell(loadPost(item.item_id))) setShowsAllComments(true);
  };
  return (
    <PostPaper
      item={item}
      above={
        <>
          {people.length > 0 && <PostPeople people={people} isEveryone={item.is_tagged_with_everyone} />}
          {item.in_response_to_prompt && <ActivityLine name={item.in_response_to_prompt.name} />}
        </>
      }
      drawWork={(date) =>
        item.primary_item_type === ItemType.COLLECTION ? (
          <PostPages
            {...pages}
            item={item}
            source={{
              // The post that loadPost returns is dropped on purpose: a post already held under
              // this id is renewed in place, so its pages arrive through the item.
              load: async () => {
                await loadPost(item.item_id);
              },
            }}
            onOpen={
              isAlone ? undefined : ({ pageIndex, activePayloadIndex }) => open(pageIndex, activePayloadIndex)
            }
            aside={date}
          />
        ) : (
          <OlderPost
            item={item}
            onOpen={isAlone ? undefined : () => open()}
            feedImageSize={window.innerWidth < SMALL_WINDOW ? IMAGE_SIZE.small : IMAGE_SIZE.usual}
          />
        )
      }
    >
      <PostLines>
        <Folders item={item} />
        <LikedBy item={item} isCut={!isAlone} />
      </PostLines>
      <PostComments item={item} showsAll={showsAllComments} onShowAll={showAllComments} />
      <CommentFooter item={item} isAlone={isAlone} />
    </PostPaper>
  );
});
