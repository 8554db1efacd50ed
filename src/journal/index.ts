// It only passes on what other files make: then whoever takes light things from here loads nothing else. The bundler
// counts on it (scripts/treeshake.ts).

export { findAttachedPost, forgetAttachedPosts } from "./unfinished/attached_posts";
export { awaitsName } from "./unfinished/author";
export { unfinishedPosts } from "./unfinished/unfinished_posts";
export { ClassFilterBar } from "./filters/class_filter_bar";
export { leaveGoneFilter } from "./filters/gone_filter";
export { closeCampaign, showsCampaign, startCampaign } from "./feeds/campaign";
export { isRightStudent } from "./feeds/confirm_student";
export { localDay, readCounts, type CalendarCell } from "./calendar/calendar_days";
export { CalendarGrid, EmptyDay } from "./calendar/calendar_grid";
export { CalendarModel, type Day } from "./calendar/calendar_model";
// A post on paper, without what a journal does with it.
export { ActivityLine, PostPaper } from "./post/post_paper";
export { MissingPost } from "./post/missing_post";
export { PostAction } from "./post/post_action";
export { PostPeople } from "./post/post_people";
export { OlderPost } from "./post/older_post";
export { PostPages } from "./viewer/post_pages";
export { Folders, LikedBy, PostLines } from "./post/post_lines";
export { PostComments } from "./post/post_comments";
export { openShareMenu } from "./post/open_share_menu";
export { CommentForm } from "./card/comment_form";
export { openVoiceComment } from "./card/open_voice_comment";

export { PostList } from "./feeds/post_list";
export { PlaceInList } from "./feeds/place_in_list";
export { useLoadWhileScrolling } from "./feeds/load_while_scrolling";
export { feedStateService, type FeedStateService } from "./feeds/feed_state_service";
export { openItemModal, openItemPreview, openPrivateNotes, openFoldersEditor } from "./dialogs";
export { FolderChoice } from "./tagging/folder_choice";
export { TaggedFoldersList } from "./tagging/tagged_folders_list";
export { SkillChoice } from "./tagging/skill_choice";
export { TaggedSkillsList } from "./tagging/tagged_skills_list";
export type * from "./item_modal/item_modal_options";
export { openInFeed } from "./item_modal/open_in_feed";
export { holdApart, isWaiting, posts, renewPost, type Post } from "./records/posts";
export { approvalEntry } from "./records/undecided";
export { PLACES } from "./records/begun_words";
export { draftFor, type Draft } from "./records/draft";
export { offerToSendComment } from "./records/comments";
export { loadItem, loadItemForEditing } from "./records/load_item";
export { WrittenComments } from "./records/written_comments";
export { formatItemResponse, type ItemEditorData } from "./records/item_editor_data";
export { AttachmentDisplay } from "./attachments/attachment_display";
export { getTaggedPeople } from "./records/tagged_people";
export { downloadOrShareItem, getShareLink } from "./records/item_assets";
export {
  approveAll,
  approvePostInSight,
  deletePost,
  isApprovalOfAllConfirmed,
  pinPost,
  sendBackPost,
  unpinPost,
} from "./records/moderation";
export { tellDownloadFailure } from "./card/share_post";
export { CollectionFeedItem } from "./viewer/collection_feed_item";
export { getPostTitle } from "./item_modal/post_title";
export { FeedItem, ItemAttachmentFlow } from "./in_other_screens";
