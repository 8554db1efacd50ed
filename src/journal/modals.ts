import type { OpenDialog } from "../console/dialogs/dialog_list";
import type { ItemPerson } from "../core/records/item";
import type { HeldItem } from "./records/held_item";
import type { ConversationInfo } from "./records/translation";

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
  /** The feed takes the post out of its list, or brings it up to date. */
  onApprovalFn?: (item: HeldItem) => void;
  onDeleteFn?: (item: HeldItem) => void;
  onSkillsUpdateFn?: (item: HeldItem) => void;
  onPinItemFn?: (item: HeldItem) => Promise<unknown>;
  onUnpinItemFn?: (item: HeldItem) => Promise<unknown>;
}

/**
 * The dialogs that open from a post. They change the record that they are given, so that the post behind them shows it
 * at once.
 */
interface ItemModals {
  openItemModal(itemId: string, options?: ItemModalOptions): OpenDialog<unknown>;
  openSeenByModal(people: readonly ItemPerson[]): OpenDialog<unknown>;
  openPrivateNotesModal(item: HeldItem): OpenDialog<unknown>;
  openManageTaggedSkillsItem(item: HeldItem, onSkillsUpdate?: (item: HeldItem) => void): OpenDialog<unknown>;
  /** `onRemoved` hears of the folders that the post has left. */
  openTaggedFoldersEditor(item: HeldItem, onRemoved?: (folderIds: string[]) => void): OpenDialog<unknown>;
  openTaggedStudentsEditor(item: HeldItem): OpenDialog<unknown>;
  openDateSelector(item: HeldItem): OpenDialog<unknown>;
  /** Families that wait to be let into the class on show. */
  openPendingFamiliesModal(): OpenDialog<unknown>;
  /** Makes a PDF of the posts that fit. */
  openExportModal(taskParameters: Record<string, string | undefined>): OpenDialog<unknown>;
}

declare module "../console/dialogs/modal_service" {
  // eslint-disable-next-line typescript/no-empty-object-type
  interface ModalService extends ItemModals {}
}
