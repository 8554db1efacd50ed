import { actionBound, observable, observableRef } from "mobx";
import type { Timing } from "../../core/api/service_timing";
import type { ConversationRecord, Message, ReadEdge } from "../graphql/records";
import { WatchedRequests } from "../graphql/watched_request";
import {
  addPage,
  beginAnew,
  joinPages,
  mergeMessages,
  overlay,
  renewFirstPage,
  type MessageEdge,
} from "./edges";
import { takeFromOutbox } from "./outbox";
import type { PendingMessage, UpdatingMessage } from "./unconfirmed";

type Field<Name extends keyof ConversationRecord> = ConversationRecord[Name];
/** A new field has to stand in the class, too, or nobody who shows it would follow. */
type AllFields = { [Name in keyof Required<ConversationRecord>]: Field<Name> };

export type ConversationRequest =
  | "load"
  | "fields"
  | "loadMore"
  | "people"
  | "classes"
  | "read"
  | "scheduledMessages"
  | "updateConversationLabel"
  | "updateReplies"
  | "addAudiences"
  | "updateIsClosedToGroup"
  | "visibility"
  /** Of a person or a class. */
  | `own ${string}`
  | `remove ${string}`;

const NONE: never[] = [];

/**
 * One for each known conversation, whatever list or screen shows it. Lists know only a part of it; the rest comes when
 * somebody opens it.
 */
export class Conversation implements AllFields {
  @observable accessor isClosedToGroup: Field<"isClosedToGroup">;
  @observable accessor lastUpdated: Field<"lastUpdated">;
  @observable accessor messageCount: Field<"messageCount">;
  @observable accessor authorId: Field<"authorId">;
  @observableRef accessor author: Field<"author">;
  @observableRef accessor ownerIds: Field<"ownerIds">;
  @observable accessor membersCount: Field<"membersCount">;
  @observableRef accessor readStatus: Field<"readStatus">;
  @observable accessor label: Field<"label">;
  @observable accessor esRoutingEntityName: Field<"esRoutingEntityName">;
  @observableRef accessor permissions: Field<"permissions">;
  @observable accessor reachesStaff: Field<"reachesStaff">;
  @observableRef accessor settings: Field<"settings">;
  @observable accessor isArchived: Field<"isArchived">;
  @observable accessor isHidden: Field<"isHidden">;
  @observableRef accessor commonClassIds: Field<"commonClassIds">;
  @observableRef accessor peopleConnection: Field<"peopleConnection">;
  @observableRef accessor readConnection: Field<"readConnection">;
  @observableRef accessor classesConnection: Field<"classesConnection">;
  @observableRef accessor scheduledMessagesConnection: Field<"scheduledMessagesConnection">;
  @observableRef accessor messagesConnection: Field<"messagesConnection">;

  /** The person has been taken out of it, or it has gone. */
  @observable accessor isRemoved = false;
  /** On their way, the first one first. */
  @observableRef accessor pendingMessages: readonly PendingMessage[] = NONE;
  /** By the id of the message. */
  @observableRef accessor updatingMessages: ReadonlyMap<string, UpdatingMessage> = new Map();
  /** The last message that was seen before the person opened the conversation: what follows is new. */
  @observable accessor lastSeenBeforeId: string | null | undefined;
  /** The connection over which it has heard of everything since it was loaded. */
  @observable accessor loadedDuring: number | undefined;
  /** Where the time went when it was loaded last. */
  loadTiming: Timing | undefined;

  /** A list knows of a newer message. */
  @observable accessor isBehind = false;

  readonly requests = new WatchedRequests<ConversationRequest>();
  /** Up to this message none is missing between those that are held. */
  #completeTo = "";

  constructor(readonly id: string) {}

  /** The service has told of it. */
  get isKnown(): boolean {
    return this.isClosedToGroup !== undefined;
  }

  /** It can be shown as a whole: lists bring only a part of it, and not this right. */
  get isLoaded(): boolean {
    return this.permissions?.canAccessInfoDrawer !== undefined;
  }

  get messages(): readonly MessageEdge[] {
    return this.messagesConnection?.edges ?? NONE;
  }

  get previousLastSeenMessageId(): string | null | undefined {
    return this.lastSeenBeforeId ?? this.readStatus?.lastSeenMessageId;
  }

  /** From a list, or a page of something else: the pages that were loaded since then stay. */
  @actionBound takePreview(record: ConversationRecord): void {
    this.#take(record);
    // Whoever was taken out has come back.
    this.isRemoved = false;
    const edges = record.messagesConnection?.edges ?? NONE;
    if (this.isLoaded && edges.some(({ message }) => !this.findMessage(message.id))) this.isBehind = true;
    this.#addMessages(edges);
  }

  /** After a change. Whoever came or went may stand on any page, so these begin anew. */
  @actionBound takeChange(record: Partial<ConversationRecord>): void {
    this.#take(this.isLoaded ? record : withoutMark(record), beginAnew);
  }

  /** All of it, with its newest messages. `during` is the connection over which the later ones come. */
  @actionBound takeWhole(record: ConversationRecord, during?: number): void {
    this.#take(record);
    const page = record.messagesConnection ?? { edges: NONE };
    const [newest, oldest] = [page.edges[0]?.message.id ?? "", page.edges.at(-1)?.message.id ?? ""];
    // Between what is held and the page, some may be missing that are yet to be loaded.
    const isGapless = oldest <= this.#completeTo;
    const held = isGapless ? this.messages : this.messages.filter(({ message }) => message.id > newest);
    const reachesFurther = isGapless && this.messages.length > 0 && this.messages.at(-1)!.message.id < oldest;
    this.messagesConnection = {
      edges: this.#merge(held, page.edges),
      pageInfo: reachesFurther ? this.messagesConnection?.pageInfo : page.pageInfo,
    };
    this.#completeTo = (during === undefined ? newest : this.messages[0]?.message.id) ?? "";
    this.loadedDuring = during;
    this.isBehind = false;
    this.isRemoved = false;
  }

  @actionBound takeOlderMessages(record: ConversationRecord): void {
    this.#take(record);
    const page = record.messagesConnection ?? { edges: NONE };
    this.messagesConnection = { edges: this.#merge(this.messages, page.edges), pageInfo: page.pageInfo };
  }

  /** The next page of its people, classes or the like. */
  @actionBound takePage(record: ConversationRecord): void {
    Object.assign(this, joinPages(this, record, addPage));
  }

  /** Somebody has read it up to there. They stand among its people or its readers. */
  @actionBound noteSeen(edge: ReadEdge): void {
    // Nobody when the service refuses to tell.
    if (!edge.person) return;
    const isTheirs = ({ person }: ReadEdge) => person.id === edge.person.id;
    const field = this.peopleConnection?.edges.some(isTheirs) ? "peopleConnection" : "readConnection";
    const connection = this[field];
    if (!connection) return;
    const edges = connection.edges.some(isTheirs)
      ? connection.edges.map((held) => (isTheirs(held) ? overlay(held, edge) : held))
      : [...connection.edges, edge];
    Object.assign(this, { [field]: { ...connection, edges } });
  }

  /** Answers whether it was new here. */
  @actionBound addMessage(message: Message, isOwn: boolean, during?: number): boolean {
    if (this.messages.some((edge) => edge.message.id === message.id)) return false;
    const isNewest = !(message.id < (this.messages[0]?.message.id ?? ""));
    this.#addMessages([{ message }]);
    if (during !== undefined && during === this.loadedDuring) this.#completeTo = this.messages[0]!.message.id;
    // One that comes late was counted with those after it.
    if (!isNewest) return true;
    this.lastUpdated = message.createDate;
    this.messageCount = (this.messageCount ?? 0) + 1;
    this.readStatus = isOwn
      ? { ...this.readStatus, unreadCount: 0, lastSeenMessageId: message.id }
      : { ...this.readStatus, unreadCount: (this.readStatus?.unreadCount ?? 0) + 1 };
    if (isOwn) this.lastSeenBeforeId = undefined;
    return true;
  }

  /** What the service says of a message now. One that isn't here stays away. */
  @actionBound updateMessage(message: Message): void {
    if (this.findMessage(message.id)) this.#addMessages([{ message }]);
  }

  /** Does nothing when it holds no such message. */
  @actionBound changeMessage(id: string, change: (message: Message) => Partial<Message>): void {
    const { messagesConnection } = this;
    if (!messagesConnection) return;
    const edges = messagesConnection.edges.map((edge) =>
      edge.message.id === id ? { message: { ...edge.message, ...change(edge.message) } } : edge,
    );
    this.messagesConnection = { ...messagesConnection, edges };
  }

  /** It has arrived, or somebody has given it up. */
  @actionBound removePending(pending: PendingMessage): void {
    pending.end();
    takeFromOutbox(pending.message);
    this.pendingMessages = this.pendingMessages.filter((other) => other !== pending);
  }

  findPending(tempId?: string | null): PendingMessage | undefined {
    return this.pendingMessages.find((pending) => pending.tempId === tempId);
  }

  @actionBound setUpdate(messageId: string, update: UpdatingMessage | undefined): void {
    const others = new Map(this.updatingMessages);
    others.delete(messageId);
    this.updatingMessages = update ? others.set(messageId, update) : others;
  }

  findMessage(id: string): Message | undefined {
    return this.messages.find(({ message }) => message.id === id)?.message;
  }

  #addMessages(edges: readonly MessageEdge[]): void {
    this.messagesConnection = { ...this.messagesConnection, edges: this.#merge(this.messages, edges) };
  }

  /** Words that somebody is just changing here stay until the service has decided about them. */
  #merge(held: readonly MessageEdge[], news: readonly MessageEdge[]): MessageEdge[] {
    return mergeMessages(
      held,
      news.map((edge) => {
        const { content, item, ...others } = edge.message;
        const update = this.updatingMessages.get(others.id);
        if (!update || content === undefined || others.isRemoved) return edge;
        update.confirmed = { content, item };
        return { message: others as Message };
      }),
    );
  }

  #take(record: Partial<ConversationRecord>, join = renewFirstPage): void {
    const { id: _id, messagesConnection: _messages, permissions, ...fields } = record;
    // Messages that came while the reply was on its way aren't counted in it, nor what was read since then.
    const isOlder = (fields.lastUpdated ?? "~") < (this.lastUpdated ?? "");
    const lastSeenId = fields.readStatus?.lastSeenMessageId ?? "";
    if (isOlder || lastSeenId < (this.readStatus?.lastSeenMessageId ?? "")) delete fields.readStatus;
    if (isOlder) {
      delete fields.lastUpdated;
      delete fields.messageCount;
    }
    Object.assign(this, fields, joinPages(this, fields, join));
    this.permissions = { ...this.permissions, ...permissions };
  }
}

/** By this field a conversation is known to be here as a whole, which only its messages make it. */
function withoutMark(record: Partial<ConversationRecord>): Partial<ConversationRecord> {
  const { canAccessInfoDrawer: _mark, ...permissions } = record.permissions ?? {};
  return { ...record, permissions };
}
