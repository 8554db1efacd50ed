import { actionBound, observable, observableRef, observableStruct } from "mobx";
import { accountStore } from "../../core/account/account_store";
import { clearWithUser } from "../../core/store/user_data";
import type { ClassRoleKey } from "../audiences/class_role_key";
import type { KnownPerson } from "../people/person";
import type { PersonRelationshipContext } from "../people/relationships";
import {
  cleanUpEmptyDrafts,
  clearConversationDrafts,
  DraftStorageKey,
  draftStorageKey,
  getDraftValue,
  removeDraftValue,
  setDraftValue,
} from "./draft_storage";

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
  /** Sorted by class, then by role. */
  classRoleKeyRecipients: readonly ClassRoleKey[];
  /** In the order in which they were chosen. */
  personRecipients: readonly KnownPerson[];
  /** What their chips say, by their ids. */
  personRelationshipContextMap: Readonly<Record<string, PersonRelationshipContext>>;
}

/** Stored in this order: another tab must never find words without those for whom they are. */
interface DraftContent extends Recipients {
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
  classRoleKeyRecipients: [],
  personRecipients: [],
  personRelationshipContextMap: {},
  text: "",
  itemId: undefined,
  itemEditCount: -1,
  itemUpdated: false,
  replyTo: undefined,
  editingMessageId: undefined,
  original: undefined,
};

const KEYS: Record<keyof DraftContent, DraftStorageKey> = {
  classRoleKeyRecipients: DraftStorageKey.DRAFT_CLASS_ROLE_KEY_RECIPIENTS,
  personRecipients: DraftStorageKey.DRAFT_PERSON_RECIPIENTS,
  personRelationshipContextMap: DraftStorageKey.DRAFT_PERSON_RELATIONSHIP_CONTEXT_MAP,
  text: DraftStorageKey.DRAFT_TEXT,
  itemId: DraftStorageKey.DRAFT_ITEM_ID,
  itemEditCount: DraftStorageKey.DRAFT_ITEM_EDIT_COUNT,
  itemUpdated: DraftStorageKey.DRAFT_ITEM_UPDATED,
  replyTo: DraftStorageKey.REPLY_ID,
  editingMessageId: DraftStorageKey.EDITING_MESSAGE_ID,
  original: DraftStorageKey.ORIGINAL_MESSAGE,
};
const FIELDS = Object.keys(KEYS) as (keyof DraftContent)[];

/** After the last letter. */
const QUIET_MS = 500;

/**
 * What somebody writes in one place: a conversation, a new one, or the edit of a message. It outlives the composers,
 * which come and go, and keeps itself on the device.
 *
 * A tab shows the new message that the device holds, until somebody writes in it. From then on only they change its recipients there,
 * and its words follow other tabs until one of these writes to others.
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

  /** As somebody has left it in this tab; nothing until then. */
  #left: DraftContent | undefined;
  /** The device holds it, and not another tab's message to others. */
  #isHeld = true;

  constructor(
    private readonly scope: readonly [personId: string, conversationId: string, messageId?: string],
  ) {
    this.#show(this.#findStored());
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
    Object.assign(this, changes);
    this.#left = this.#content;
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
    // Recipients alone don't take the place of another tab's words.
    if (!this.#isHeld && this.isEmpty) return;
    this.#isHeld = true;
    for (const field of FIELDS) {
      const value = this[field];
      if (value === EMPTY[field]) removeDraftValue(KEYS[field], ...this.scope);
      else setDraftValue(KEYS[field], value, ...this.scope);
    }
  };

  /**
   * Somebody means what stands here, though they haven't changed it: another tab must not make a message to others of it.
   * Nothing is stored, as that of the other tab may be by now.
   */
  hold(): void {
    this.#left = this.#content;
  }

  /** `deliver` resolves to nothing when the words haven't arrived: only then do they stay. */
  async send<Answer>(deliver: () => Promise<Answer | undefined>): Promise<Answer | undefined> {
    this.isOnItsWay = true;
    this.hold();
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
    Object.assign(this, EMPTY);
    this.#left = undefined;
    if (this.#isHeld) clearConversationDrafts(...this.scope);
  }

  /** Somebody comes back to a tab whose own message has gone: that of another one may be there. */
  @actionBound catchUp(): void {
    if (!this.#left && !this.#isHeld) this.#show(this.#findStored());
  }

  /** Another tab has changed it. What is being written here counts more. */
  @actionBound follow(changedKey: string | null): void {
    const isOwn = FIELDS.some((field) => draftStorageKey(KEYS[field], ...this.scope) === changedKey);
    if (!isOwn || this.#timer !== undefined) return;
    const stored = this.#findStored();
    if (!this.#left) return this.#show(stored);
    const { classRoleKeyRecipients, personRecipients, personRelationshipContextMap } = this;
    const isGone = FIELDS.every((field) => stored[field] === EMPTY[field]);
    if (this.#isHeld && (isGone || reachOf(stored) === reachOf(this))) {
      Object.assign(this, stored, { classRoleKeyRecipients, personRecipients, personRelationshipContextMap });
      // It was sent or thrown away there, and mustn't come back.
      if (isGone) this.#left = this.#content;
    } else if (stored.text || stored.itemId) {
      // Before they were chosen there, the new words may have shown here, too.
      Object.assign(this, this.#left);
      this.#isHeld = false;
    }
  }

  get #content(): DraftContent {
    return pickContent((field) => this[field]);
  }

  #findStored(): DraftContent {
    return pickContent((field) => getDraftValue(KEYS[field], ...this.scope) || EMPTY[field]);
  }

  #show(stored: DraftContent): void {
    Object.assign(this, stored);
    this.#isHeld = true;
  }

  #stopTimer(): void {
    clearTimeout(this.#timer);
    this.#timer = undefined;
  }
}

const pickContent = (valueOf: (field: keyof DraftContent) => unknown) =>
  Object.fromEntries(FIELDS.map((field) => [field, valueOf(field)])) as unknown as DraftContent;

/** Whom it reaches, in whatever order they were chosen. Nobody is an empty text. */
function reachOf({ personRecipients, classRoleKeyRecipients }: Recipients): string {
  const classes = classRoleKeyRecipients.map(({ classFilter, role }) => `${classFilter.id} ${role}`);
  return [...personRecipients.map(({ id }) => id), ...classes].sort().join();
}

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
  window.addEventListener("storage", followOtherTabs);
  window.addEventListener("focus", catchUp);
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
