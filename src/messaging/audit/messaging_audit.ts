import { action, observable, observableRef } from "mobx";
import { GqlErrorType, isGqlErrorPayload } from "../../core/api/gql_error";
import { clearWithUser } from "../../core/store/user_data";
import { Conversation } from "../conversations/conversation";
import { ask } from "../graphql/ask";
import { updateConversationReplies } from "../graphql/documents";
import type { PageInfo } from "../graphql/records";
import { WatchedRequest } from "../graphql/watched_request";
import { AUDIT_DOCUMENTS } from "./audit_documents";
import { timesOf, type DateRange } from "./date_range";

/** Whose messages an administrator reads, and of which days. */
export interface AuditScope extends DateRange {
  auditType: "class" | "person";
  auditId: string;
  /** The school by which a person is the administrator's business. */
  orgId?: string;
}

/** Before the name of whom the service audits. */
const DESCRIPTIONS = { class: "Class Audit View for ", person: "Audit View for " };

/** The conversations of others. They stay apart from one's own, and go with their days: others have other messages. */
class MessagingAudit {
  @observableRef accessor scope: AuditScope | undefined;
  /** As the service lists them. */
  @observableRef accessor list: readonly Conversation[] = [];
  @observableRef accessor pageInfo: PageInfo | undefined;
  /** Of the class or person. */
  @observable accessor targetName: string | undefined;
  /** The service refused: the person is no administrator of that school, or not any more. */
  @observable accessor isUnauthorized = false;
  readonly listRequest = new WatchedRequest();

  #held = new Map<string, Conversation>();

  constructor() {
    clearWithUser(this);
  }

  /** Always the same record for the same id, as long as the days stay. */
  of(id: string): Conversation {
    const conversation = this.#held.get(id) ?? new Conversation(id);
    this.#held.set(id, conversation);
    return conversation;
  }

  /** Begins another audit, or the same one anew. */
  async loadConversations(scope: AuditScope): Promise<void> {
    this.#empty();
    this.scope = scope;
    await this.#loadPage(scope);
  }

  async loadMoreConversations(): Promise<void> {
    const { scope, pageInfo } = this;
    if (scope && pageInfo?.hasNextPage && pageInfo.endCursor) await this.#loadPage(scope, pageInfo.endCursor);
  }

  /** With its newest messages. */
  async loadConversation(id: string): Promise<void> {
    const conversation = this.of(id);
    await conversation.requests.of("load").run(
      () => this.#ask("conversation", { conversationId: id }),
      ({ conversationsConnection: { conversations } }) => {
        if (conversations[0]) conversation.takeWhole(conversations[0]);
      },
    );
  }

  async loadMoreMessages(id: string): Promise<void> {
    const conversation = this.of(id);
    const { hasNextPage, endCursor } = conversation.messagesConnection?.pageInfo ?? {};
    if (!hasNextPage || !endCursor || conversation.requests.of("load").isLoading) return;
    await conversation.requests.of("loadMore").run(
      () => this.#ask("messages", { conversationId: id, messagesCursor: endCursor }),
      ({ conversationsConnection: { conversations } }) => {
        if (conversations[0]) conversation.takeOlderMessages(conversations[0]);
      },
    );
  }

  /** Nobody writes in it as long as it is archived. */
  async setArchived(id: string, isArchived: boolean): Promise<void> {
    const conversation = this.of(id);
    const show = (isNow?: boolean) => (conversation.isArchived = isNow);
    await conversation.requests.of("updateReplies").runOrTell(
      async () => {
        const before = conversation.isArchived;
        show(isArchived);
        try {
          return await ask(updateConversationReplies, { conversationId: id, repliesEnabled: !isArchived });
        } catch (error) {
          show(before);
          throw error;
        }
      },
      (reply) => show(reply.conversation.isArchived),
    );
  }

  clearUserData(): void {
    this.#empty();
    this.isUnauthorized = false;
  }

  async #loadPage(scope: AuditScope, cursor?: string): Promise<void> {
    await this.listRequest.run(
      () => this.#ask("list", { cursor }),
      ({ description, conversationsConnection: { pageInfo, conversations } }) => {
        for (const record of conversations) this.of(record.id).takePreview(record);
        this.list = [...new Set([...this.list, ...conversations.map(({ id }) => this.of(id))])];
        this.pageInfo = pageInfo;
        this.targetName = description.slice(DESCRIPTIONS[scope.auditType].length);
      },
    );
  }

  /** What was asked for other days reaches nobody. */
  async #ask(name: "list" | "conversation" | "messages", variables: Record<string, unknown>) {
    const { scope } = this;
    if (!scope) throw new Error("There is no audit.");
    const { auditType, auditId, orgId } = scope;
    const subject = auditType === "class" ? { classId: auditId } : { personId: auditId, orgId };
    try {
      return await ask(AUDIT_DOCUMENTS[auditType][name], { ...subject, ...timesOf(scope), ...variables });
    } catch (error) {
      if (scope === this.scope && isRefusal(error)) {
        this.#empty();
        this.isUnauthorized = true;
      }
      throw error;
    }
  }

  @action #empty(): void {
    for (const conversation of this.#held.values()) conversation.requests.forget();
    this.#held = new Map();
    this.listRequest.forget();
    this.scope = undefined;
    this.list = [];
    this.pageInfo = undefined;
    this.targetName = undefined;
  }
}

function isRefusal(error: unknown): boolean {
  const { underlyingError } = error as { underlyingError?: unknown };
  return isGqlErrorPayload(underlyingError) && underlyingError.__typename === GqlErrorType.NotAllowed;
}

export const messagingAudit = new MessagingAudit();
