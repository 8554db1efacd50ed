/*
 * Decides what a person may do with a post and builds its menu from that. The function may joins
 * sign-in, learning platform session and the item's own permissions into one answer.
 * getPostOptions first settles whether this role gets a menu at all, then tests each entry against
 * permissions, the state of the card and the callbacks its place provides. An empty array means
 * there is no menu to show.
 */
import { openPdf, openQrCode } from "../../console/alerts/printouts";
import { classService } from "../../console/navigation/class_service";
import { accountStore } from "../../core/account/account_store";
import { isLtiSession } from "../../core/account/lti_launch";
import { isAndroidWebviewApp, isIOSWebviewApp } from "../../core/environment/environment";
import { ItemAttachmentTargetType, ItemType } from "../../core/records/enums";
import type { ItemPermissions } from "../../core/records/item";
import type { MoreOptionsMenuAction } from "../../design/inputs/more_options_menu";
import { t } from "../../strings";
import { openPostDate, openTaggedStudentsEditor } from "../dialogs";
import type { FeedCard } from "./feed_card";
import { downloadFeedItem, shareItem } from "./share_post";
import { openTaggedStudentsList } from "./tagged_people";

/** What is left within a learning platform. */
const LAUNCH_PERMISSIONS: readonly (keyof ItemPermissions)[] = [
  "can_edit_item",
  "can_comment",
  "can_like",
  "is_private_note_button_visible",
];

/**
 * The order of the tests counts: visitors are answered before the item's permissions are looked
 * at, so a visitor may like or comment whatever the item says.
 */
export function may({ item }: FeedCard, permission: keyof ItemPermissions): boolean {
  // Visitors sign in first, and come back to do it.
  if (!accountStore.isLoggedIn()) return permission === "can_like" || permission === "can_comment";
  // The list only takes away. In such a session can_delete is refused even if the item grants it,
  // while can_like still has to be granted by the item.
  if (isLtiSession() && !LAUNCH_PERMISSIONS.includes(permission)) return false;
  // A post without permissions, or without this one, counts as not allowed.
  return Boolean(item.permissions?.[permission]);
}

/** The entries behind the three dots. */
export function getPostOptions(card: FeedCard): MoreOptionsMenuAction[] {
  const { item, place, isInstructor, isParent, isStudent } = card;
  const can = (permission: keyof ItemPermissions) => may(card, permission);
  // Instructors pass without any permission, parents need can_share, and students need one of
  // three. A student who may only delete therefore gets no menu, although the delete entry alone
  // would have passed.
  const canOpen =
    isInstructor ||
    (isParent && can("can_share")) ||
    (isStudent && (can("can_edit_item") || can("can_edit_people") || can("can_share")));
  if (!canOpen) return [];

  // Posts attached to a message or an announcement get neither a QR code nor a printout, even when
  // they may be shared.
  const isMessageAttachment =
    item.attachment_target_type === ItemAttachmentTargetType.MESSAGE ||
    item.attachment_target_type === ItemAttachmentTargetType.ANNOUNCEMENT;
  const canPrint = can("can_share") && !isMessageAttachment;
  const isIOS = isIOSWebviewApp();
  // Not every place provides these. An entry that relies on one needs both the permission and the
  // callback, so a feed without pinItemFn has no pin entry.
  const { deleteItemFn, pinItemFn, unpinItemFn, sendBackAsDraftItemFn } = place;

  // The order here is the order in the menu. A failed condition leaves false or undefined in its
  // slot, which is filtered out at the end.
  const options: (MoreOptionsMenuAction | false | undefined)[] = [
    can("can_delete") &&
      deleteItemFn && {
        title: t("moreOptionsMenu:deleteItem"),
        isDangerAction: true,
        onClick: () => deleteItemFn(item),
      },
    can("can_duplicate") && {
      title: t("moreOptionsMenu:copyAndEdit"),
      onClick: () => void classService.openDuplicateItemPage(item.item_id, item.class_id ?? ""),
    },
    can("can_edit_item") && { title: t("moreOptionsMenu:editItem"), onClick: card.openEditItemPage },
    can("can_edit_people") && {
      title: t("moreOptionsMenu:editPeople"),
      // The place is asked for removeFromFeedFn only when the post has left the feed; without that
      // callback nothing happens.
      onClick: () => openTaggedStudentsEditor({ item, onLeftFeed: () => place.removeFromFeedFn?.(item) }),
    },
    can("can_edit_folder") && {
      title: t("moreOptionsMenu:editFolders"),
      onClick: card.openTaggedFoldersEditor,
    },
    can("can_edit_date") && {
      title: t("moreOptionsMenu:editDate"),
      onClick: () => openPostDate({ item }),
    },
    isInstructor &&
      card.isDraft &&
      !card.isCovered && { title: t("moreOptionsMenu:hideDraft"), onClick: card.toggleCover },
    canPrint && {
      title: t("moreOptionsMenu:getItemQRCode"),
      onClick: () => openQrCode({ itemId: item.item_id }),
    },
    can("can_pin") && pinItemFn && { title: t("moreOptionsMenu:pin"), onClick: () => void pinItemFn(item) },
    can("can_unpin") &&
      unpinItemFn && { title: t("moreOptionsMenu:unpinItem"), onClick: () => void unpinItemFn(item) },
    canPrint && {
      title: t("moreOptionsMenu:printItem"),
      onClick: () => openPdf({ kind: "item", id: item.item_id }),
    },
    !can("can_edit_people") &&
      isInstructor &&
      item.people_tags.objects.length > 0 &&
      !isLtiSession() && {
        title: t("moreOptionsMenu:showTagged"),
        // For instructors who can't change the people, so this never stands beside the edit entry.
        // A learning platform session refuses can_edit_people to everyone, which is why it has to
        // be ruled out separately.
        onClick: () => openTaggedStudentsList(item),
      },
    can("can_share") &&
      !(isAndroidWebviewApp() && item.primary_item_type === ItemType.TEXT) && {
        title: t(isIOS ? "moreOptionsMenu:shareOrSave" : "moreOptionsMenu:save"),
        onClick: () => void downloadFeedItem(card),
      },
    can("can_send_back") &&
      card.isApproved &&
      sendBackAsDraftItemFn && {
        title: t("moreOptionsMenu:sendBack"),
        // Only approved posts can go back, and only where the place knows how to do it.
        onClick: () => sendBackAsDraftItemFn(item),
      },
    // Nobody outside could open the link of any other.
    can("can_share") &&
      card.isApproved &&
      !item.is_teacher_private &&
      item.share_token !== undefined &&
      !isIOS && { title: t("moreOptionsMenu:shareItem"), onClick: () => void shareItem(card) },
  ];
  // Drops the slots left false or undefined and narrows the rest to real menu entries.
  return options.filter((option) => typeof option === "object");
}
