import type { OpenDialog } from "../console/dialogs/dialog_list";
import type { ItemPerson } from "../core/records/item";
import type { SkillRecord } from "../core/records/skill";
import type { PaletteColor } from "../design/core/palette";
import type { HeldItem } from "./records/held_item";
import type { ConversationInfo } from "./records/translation";
import type { TaggedFoldersHost } from "./tagging/manage_tagged_folders_controller";

/** What a feed passes on with a post that opens large. */
export interface ItemModalOptions {
  /** Without it the post is loaded. */
  item?: HeldItem;
  /** The post was sent in a message. */
  conversationInfo?: ConversationInfo;
  feedType?: string;
  openPageIndex?: number;
  /** The film on that page that plays at once. */
  activePayloadIndex?: number;
  preventTaggedStudentClicks?: boolean;
  showTeacherDraftOverlay?: boolean;
  /** Stands in place of the title made from the post. */
  promptTitle?: string;
  /** A comment that somebody came for, and what they came to do. */
  commentId?: string;
  loginAction?: "feed" | "like" | "comment";
  /** More buttons below the post. They get what the dialog knows and can do. */
  buttonActions?: readonly PostButton[];
  /** The feed takes the post out of its list, or brings it up to date. */
  onApprovalFn?: (item: HeldItem) => void;
  onDeleteFn?: (item: HeldItem) => void;
  onSkillsUpdateFn?: (item: HeldItem) => void;
  onPinItemFn?: (item: HeldItem) => Promise<unknown>;
  onUnpinItemFn?: (item: HeldItem) => Promise<unknown>;
}

interface PostButton {
  title: string;
  color?: PaletteColor;
  onClick: (modal: { item: HeldItem | null; closeModal: () => void }) => void;
}

/** What the preview of an activity's post offers. */
export interface ItemImageModalOptions {
  /** Of the activity. */
  name?: string;
  presentFn?: () => void;
  assignShareFn?: () => void;
  shouldShowPresentBtn?: boolean;
  shouldShowShareBtn?: boolean;
  shareText?: string;
}

/**
 * The dialogs that open from a post. They change the record that they are given, so that the post behind them shows it
 * at once.
 */
interface ItemModals {
  openItemModal(itemId: string, options?: ItemModalOptions): OpenDialog<unknown>;
  /** The work alone. */
  openItemImageModal(item: HeldItem, options?: ItemImageModalOptions): OpenDialog;
  openSeenByModal(people: readonly ItemPerson[]): OpenDialog;
  openPrivateNotesModal(item: HeldItem): OpenDialog;
  openManageTaggedSkillsItem(item: HeldItem, onSkillsUpdate?: (item: HeldItem) => void): OpenDialog;
  /** `onRemoved` hears of the folders that the post has left. */
  openTaggedFoldersEditor(item: HeldItem, onRemoved?: (folderIds: string[]) => void): OpenDialog;
  /** An activity saves its folders itself. */
  openPromptFoldersEditor(host: TaggedFoldersHost): OpenDialog;
  /** `onLeftFeed` hears when the journal on show no longer holds the post. */
  openTaggedStudentsEditor(item: HeldItem, onLeftFeed?: () => void): OpenDialog;
  /** Closes with the new skill. */
  openNewSkillModal(): OpenDialog<SkillRecord>;
  /** "createSkill", or "editSkill" with the skill. Closes with it. */
  openManageSkillsModal(
    startState: "createSkill" | "editSkill",
    skill?: SkillRecord,
  ): OpenDialog<SkillRecord>;
  openDateSelector(item: HeldItem): OpenDialog;
  /** Families that wait to be let into the class on show. */
  openPendingFamiliesModal(): OpenDialog<unknown>;
  /** Makes a PDF of the posts that fit. */
  openExportModal(taskParameters: Record<string, string | undefined>): OpenDialog;
}

declare module "../console/dialogs/modal_service" {
  // eslint-disable-next-line typescript/no-empty-object-type
  interface ModalService extends ItemModals {}
}
