import { action, actionBound, computed, observable, observableRef } from "mobx";
import { flagStore } from "../../core/flags/flag_store";
import { clearWithUser } from "../../core/store/user_data";
import type { ConversationRecord, MessagingPerson, PageInfo } from "../graphql/records";
import { WatchedRequest } from "../graphql/watched_request";
import { Conversation } from "./conversation";
import {
  ALL_MESSAGES,
  ConversationFilter,
  isSameFilter,
  matches,
  stillFits,
  type ConversationFilterState,
} from "./conversation_filter";

/**
 * What the page knows of the person's conversations. There is one record for each, into which whatever the service
 * says is taken; the list shows some of them. What people do with them stands in the files beside this one.
 */
class Conversations {
  /** The signed-in person, and what they may do here; comes with the list. */
  @observableRef accessor person: MessagingPerson | undefined;
  @observableRef accessor filter: ConversationFilterState = ALL_MESSAGES;
  /** What the service has found for the filter, and what has come since; nothing until then. */
  @observableRef accessor rows: readonly Conversation[] | undefined;
  @observableRef accessor pageInfo: PageInfo | undefined;
  /** Grows with each connection over which messages arrive; nothing while there is none. */
  @observable accessor connection: number | undefined;

  /** It greets those who are new here, and is made by the page. */
  @observableRef accessor welcome: Conversation | undefined;
  /** The last one that the person has hidden or archived, as long as that can be taken back. */
  @observableRef accessor lastHiddenConversation: Conversation | undefined;
  /** The last one out of which the person was taken. */
  @observableRef accessor lastRemovedConversation: Conversation | undefined;
  /** The service has counted what is unread anew, which it does once for each visit. */
  hasCheckedUnreadCounts = false;

  /** Of the list. */
  readonly listRequest = new WatchedRequest();
  readonly refreshRequest = new WatchedRequest();

  readonly #known = new Map<string, Conversation>();

  constructor() {
    clearWithUser(this);
  }

  /** Always the same record for the same id. The service may not have told of it yet: see `isKnown`. */
  of(id: string): Conversation {
    let conversation = this.#known.get(id);
    if (!conversation) this.#known.set(id, (conversation = new Conversation(id)));
    return conversation;
  }

  all(): Iterable<Conversation> {
    return this.#known.values();
  }

  /** Of a list. */
  take(record: ConversationRecord): Conversation {
    const conversation = this.of(record.id);
    conversation.takePreview(record);
    return conversation;
  }

  get canHide(): boolean {
    return flagStore.isOn("enable-hide-conversations");
  }

  /** The newest first. */
  @computed get list(): readonly Conversation[] {
    const { filter, pageInfo, welcome, rows = [] } = this;
    const shown = rows.filter((one) => !one.isRemoved && stillFits(filter, one, this.canHide));
    const isInReach = !pageInfo?.hasNextPage || (welcome && shown.some((one) => isOlder(one, welcome)));
    if (welcome && this.rows && isInReach && filter.filter === ConversationFilter.AllMessages) {
      shown.push(welcome);
    }
    return shown.sort((one, other) => (isOlder(one, other) ? 1 : -1));
  }

  /** Loads nothing yet. */
  @actionBound setConversationFilter(filter: ConversationFilterState): void {
    if (isSameFilter(filter, this.filter)) return;
    // Under the new filter the old rows would look like its own, above all when the next load fails.
    this.#empty(filter);
  }

  /** It has news, and may not be in the list yet. */
  @action show(conversation: Conversation): void {
    if (!this.rows || this.rows.includes(conversation) || !matches(this.filter, conversation)) return;
    this.rows = [...this.rows, conversation];
  }

  @actionBound clearLastHiddenConversation(): void {
    this.lastHiddenConversation = undefined;
  }

  @actionBound clearLastRemovedConversation(): void {
    this.lastRemovedConversation = undefined;
  }

  @action clearUserData(): void {
    for (const conversation of this.#known.values()) conversation.requests.forget();
    this.#known.clear();
    this.person = undefined;
    this.welcome = undefined;
    this.lastHiddenConversation = undefined;
    this.lastRemovedConversation = undefined;
    this.hasCheckedUnreadCounts = false;
    this.#empty(ALL_MESSAGES);
  }

  #empty(filter: ConversationFilterState): void {
    this.filter = filter;
    this.rows = undefined;
    this.pageInfo = undefined;
    this.listRequest.forget();
    this.refreshRequest.forget();
  }
}

function isOlder(one: Conversation, other: Conversation): boolean {
  return (one.lastUpdated ?? "") < (other.lastUpdated ?? "");
}

export const conversations = new Conversations();
