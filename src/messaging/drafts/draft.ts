import { actionBound, observable, observableRef, observableStruct } from "mobx";
import { accountStore } from "../../core/account/account_store";
import { clearWithUser } from "../../core/store/user_data";
import type { ClassRoleKey } from "../audiences/class_role_key";
import { isDraftId } from "../graphql/placeholder_ids";
import type { KnownPerson } from "../people/person";
import type { PersonRelationshipContext } from "../people/relationships";
import {
  cleanUpEmptyDrafts,
  clearConversationDrafts,
  DraftStorageKey,
  draftStorageKey,
  getDraftValue,
  hasMessage,
  removeDraftValue,
  setDraftValue,
} from "./draft_storage";
import {
  findNewMessage,
  isSameMessage,
  leaveOwnMessage,
  moveApart,
  noteOwnMessage,
  reachOf,
  type Scope,
} from "./new_message";

/** The message of an announcement to which somebody answers in private. */
export interface ReplyLink {
  /** Of its conversation. */
  id: string;
  snippet?: string;
  timestamp?: string;
  messageId?: string;
  messageHasItem?: boolean;
}

/** To whom a new message goes. */
export interface Recipients {
  /** What their chips say, by their ids. */
  personRelationshipContextMap: Readonly<Record<string, PersonRelationshipContext>>;
  /** Sorted by class, then by role. */
  classRoleKeyRecipients: readonly ClassRoleKey[];
  /** In the order in which they were chosen. */
  personRecipients: readonly KnownPerson[];
}

/** Stored in this order: another tab must never find words without those for whom they are. */
export interface DraftContent extends Recipients {
  text: string;
  /** The post that goes with it. */
  itemId?: string;
  /** Of the post as it was last seen; -1 before that. */
  itemEditCount: number;
  /** The post has changed since it was added. */
  itemUpdated: boolean;
  replyTo?: ReplyLink;
  /** The message whose text stands in the composer instead. */
  editingMessageId?: string;
  /** Of an edit: what the message said when that began. Once it is removed, nobody else knows. */
  original?: { text: string; itemId?: string };
}

const EMPTY: Readonly<DraftContent> = {
  personRelationshipContextMap: {},
  classRoleKeyRecipients: [],
  personRecipients: [],
  text: "",
  itemId: undefined,
  itemEditCount: -1,
  itemUpdated: false,
  replyTo: undefined,
  editingMessageId: undefined,
  original: undefined,
};

const KEYS: Record<keyof DraftContent, DraftStorageKey> = {
  personRelationshipContextMap: DraftStorageKey.DRAFT_PERSON_RELATIONSHIP_CONTEXT_MAP,
  classRoleKeyRecipients: DraftStorageKey.DRAFT_CLASS_ROLE_KEY_RECIPIENTS,
  personRecipients: DraftStorageKey.DRAFT_PERSON_RECIPIENTS,
  text: DraftStorageKey.DRAFT_TEXT,
  itemId: DraftStorageKey.DRAFT_ITEM_ID,
  itemEditCount: DraftStorageKey.DRAFT_ITEM_EDIT_COUNT,
  itemUpdated: DraftStorageKey.DRAFT_ITEM_UPDATED,
  replyTo: DraftStorageKey.REPLY_ID,
  editingMessageId: DraftStorageKey.EDITING_MESSAGE_ID,
  original: DraftStorageKey.ORIGINAL_MESSAGE,
};
const FIELDS = Object.keys(KEYS) as (keyof DraftContent)[];

/** A new message is begun as long as this one is stored, be it empty. The other tabs know by it when it is sent or thrown away. */
const BEGUN = "personRelationshipContextMap";

/** After the last letter. */
const QUIET_MS = 500;

/**
 * What somebody writes in one place: a conversation, a new one, or the edit of a message. It outlives the composers,
 * which come and go, and keeps itself on the device.
 *
 * All tabs show the same new message, as long as it is the same. Where another one makes a different message of it, those in which
 * somebody has written keep theirs, in a place of its own: nobody may find other words there, or other recipients.
 */
export class Draft implements DraftContent {
  @observableStruct accessor classRoleKeyRecipients = EMPTY.classRoleKeyRecipients;
  @observableStruct accessor personRecipients = EMPTY.personRecipients;
  @observableStruct accessor personRelationshipContextMap = EMPTY.personRelationshipContextMap;
  @observable accessor text = EMPTY.text;
  @observable accessor itemId = EMPTY.itemId;
  @observable accessor itemEditCount = EMPTY.itemEditCount;
  @observable accessor itemUpdated = EMPTY.itemUpdated;
  @observableRef accessor replyTo = EMPTY.replyTo;
  @observable accessor editingMessageId = EMPTY.editingMessageId;
  @observableRef accessor original = EMPTY.original;

  /** Its words are on their way, and rest until it is known what has become of them, wherever the draft shows meanwhile. */
  @observable accessor isOnItsWay = false;

  /** There is something to save as long as it runs. */
  #timer: ReturnType<typeof setTimeout> | undefined;

  #scope: Scope;
  readonly #isNew: boolean;
  /** A new message as somebody has left it in this tab. Without it, it shows what others hold. */
  #left: DraftContent | undefined;

  constructor(scope: Scope) {
    this.#scope = scope;
    this.#isNew = isDraftId(scope[1]);
    if (this.#isNew) this.catchUp();
    else this.#read();
  }

  get isEmpty(): boolean {
    return !this.text && !this.itemId;
  }

  /** Whether an edit holds anything that its message hasn't said already. Without an `original` all of it is new. */
  get hasNews(): boolean {
    const { text, itemId, original } = this;
    const words = text.trim();
    const hasNewWords = words !== "" && words !== original?.text.trim();
    return hasNewWords || (itemId !== undefined && itemId !== original?.itemId);
  }

  /** Letters are saved once nobody types, everything else at once: what was taken out must not come back. */
  @actionBound write(changes: Partial<DraftContent>): void {
    // After its own one was sent, the tab is empty, while there may still be that of another tab.
    const isTaken = this.#isNew && !this.#left && this.isEmpty && hasMessage(...this.#scope);
    if (isTaken) this.#scope = moveApart(this.#scope);
    this.#change(changes);
    if (!this.#isNew) return;
    if (!this.#left) noteOwnMessage(this.#scope);
    this.#left = pickContent(this);
  }

  /** Its post is here as it is now, which no hand has changed in this tab. */
  @actionBound seePost(itemEditCount: number): void {
    this.#change({ itemEditCount, itemUpdated: this.itemUpdated || this.itemEditCount !== -1 });
  }

  #change(changes: Partial<DraftContent>): void {
    Object.assign(this, changes);
    clearTimeout(this.#timer);
    this.#timer = setTimeout(this.save, QUIET_MS);
    if (!changes.text) this.save();
  }

  /** Words from elsewhere, behind those that stand here already. */
  add({ text, itemId }: { text: string; itemId?: string }): void {
    this.write({
      text: [this.text, text].filter(Boolean).join("\n"),
      itemId: this.itemId ?? itemId,
    });
  }

  save = (): void => {
    if (this.#timer === undefined) return;
    this.#stopTimer();
    this.#store();
  };

  #store(): void {
    for (const field of FIELDS) {
      const value = this[field];
      const isKept = this.#isNew && field === BEGUN;
      if (value === EMPTY[field] && !isKept) removeDraftValue(KEYS[field], ...this.#scope);
      else setDraftValue(KEYS[field], value, ...this.#scope);
    }
  }

  /** `deliver` resolves to nothing when the words haven't arrived: only then do they stay. */
  async send<Answer>(deliver: () => Promise<Answer | undefined>): Promise<Answer | undefined> {
    this.isOnItsWay = true;
    try {
      const answer = await deliver();
      if (answer !== undefined) this.clear();
      return answer;
    } finally {
      this.isOnItsWay = false;
    }
  }

  /** With the recipients and whatever else is stored with it. */
  @actionBound clear(): void {
    this.#stopTimer();
    // It is gone already, and what the device holds now belongs to another tab.
    if (this.#isNew && !this.#left && this.isEmpty && !reachOf(this)) return;
    Object.assign(this, EMPTY);
    removeDraftValue(KEYS[BEGUN], ...this.#scope);
    clearConversationDrafts(...this.#scope);
    this.#forget();
  }

  /** Another tab has changed it. What is being written here counts more. */
  @actionBound follow(changedKey: string | null): void {
    const isOwn = FIELDS.some((field) => draftStorageKey(KEYS[field], ...this.#scope) === changedKey);
    if (!isOwn || this.#timer !== undefined) return;
    const stored = this.#findStored();
    // Sent or thrown away. Whoever had only chosen recipients here still goes on with those.
    const hasOnlyRecipients = this.#left && !this.#left.text && !this.#left.itemId;
    if (!stored[BEGUN] && !hasOnlyRecipients) this.#forget();
    if (!this.#left || isSameMessage(this.#left, stored)) return this.#read();
    this.#scope = moveApart(this.#scope);
    Object.assign(this, this.#left);
    if (!this.isEmpty) this.#store();
  }

  /** Somebody comes to the tab. Where they have begun no new message, they find one of another tab. */
  @actionBound catchUp(): void {
    if (!this.#isNew || this.#left) return;
    const { scope, isOwn } = findNewMessage(this.#scope);
    this.#scope = scope;
    this.#read();
    if (isOwn) this.#left = pickContent(this);
  }

  #forget(): void {
    if (!this.#isNew) return;
    this.#left = undefined;
    this.#scope = leaveOwnMessage(this.#scope);
  }

  #findStored(): Partial<DraftContent> {
    return Object.fromEntries(FIELDS.map((field) => [field, getDraftValue(KEYS[field], ...this.#scope)]));
  }

  #read(): void {
    const stored = this.#findStored();
    for (const field of FIELDS) Object.assign(this, { [field]: stored[field] || EMPTY[field] });
  }

  #stopTimer(): void {
    clearTimeout(this.#timer);
    this.#timer = undefined;
  }
}

const pickContent = (draft: DraftContent) =>
  Object.fromEntries(FIELDS.map((field) => [field, draft[field]])) as unknown as DraftContent;

const drafts = new Map<string, Draft>();

/** Of the signed-in person: always the same one for the same place. */
export function draftOf(conversationId: string, messageId?: string): Draft {
  const personId = accountStore.authUser?.person_id ?? "";
  const place = [personId, conversationId, messageId].join(" ");
  if (!drafts.size) {
    watchPage();
    cleanUpEmptyDrafts();
  }
  let draft = drafts.get(place);
  if (!draft) drafts.set(place, (draft = new Draft([personId, conversationId, messageId])));
  return draft;
}

const saveAll = () => drafts.forEach((draft) => draft.save());
const catchUp = () => drafts.forEach((draft) => draft.catchUp());

/** Phones end a page that nobody looks at without a word. Listening twice is listening once. */
function watchPage(): void {
  window.addEventListener("pagehide", saveAll);
  document.addEventListener("visibilitychange", saveAll);
  document.addEventListener("visibilitychange", catchUp);
  window.addEventListener("storage", followOtherTabs);
}

function followOtherTabs({ key }: StorageEvent): void {
  drafts.forEach((draft) => draft.follow(key));
}

clearWithUser({
  /** Their writer finds them again: the device keeps them until they are sent, or until their writer signs out. */
  clearUserData() {
    saveAll();
    drafts.clear();
  },
});
