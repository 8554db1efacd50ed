/*
 * Presents message rows to GraphQL. Plain fields are set in the constructor, while whatever needs
 * another query or a permission waits in a getter or method until it is asked for. Edits lead back
 * into the same class: changedActionsConnection builds one more PresentedMessage for each older
 * version on the page, with the same viewer and conversation. Quotes go through presentLink, which
 * checks the viewer's right to the conversation quoted from.
 */
import type { ConversationRow } from "../access/conversations";
import type { Tables } from "../database/tables";
import { dateTime } from "../graphql/dates";
import { NO_PAGES, pageOf, type Page } from "../graphql/pages";
import { languageOf } from "../journal/languages";
import { findPerson } from "./people";
import { permissionsIn, permissionsOn } from "./permissions";
import { presentPost } from "./posts";
import { presentPerson } from "./present_people";
import { findMessage, type MessageRow } from "./rows";
import type { Viewer } from "./viewer";

type VersionRow = Tables["message_version"];

/** A class, as lists hold thousands of messages and ask little of each. */
export class PresentedMessage {
  readonly __typename = "Message";
  readonly id: string;
  readonly content: string;
  readonly authorId: string;

  constructor(
    private readonly viewer: Viewer,
    private readonly row: MessageRow,
    private readonly conversation: ConversationRow,
    /** Leads from the message to its conversation. */
    readonly conversationEdge: object,
  ) {
    this.id = row.message_id;
    this.content = row.content;
    this.authorId = row.author_id;
  }

  get createDate() {
    return dateTime(this.row.create_date);
  }

  get lastUpdated() {
    return dateTime(this.row.last_updated);
  }

  get isRemoved() {
    return Boolean(this.row.is_removed);
  }

  removedBy() {
    const { removed_by } = this.row;
    const person = removed_by ? findPerson(this.viewer, removed_by) : undefined;
    return person && presentPerson(this.viewer, person);
  }

  /**
   * Looks for a version row without loading the texts. For a removed message the answer is false
   * unless the viewer is an auditor, so that nobody else learns of a history they can't open.
   */
  hasEdits() {
    const { message_id, is_removed } = this.row;
    return (
      (!is_removed || this.viewer.isAuditor) &&
      this.viewer.db.has("SELECT 1 FROM message_version WHERE message_id = @message_id", { message_id })
    );
  }

  detectedLang() {
    return languageOf(this.content);
  }

  /** A language that has a name is sure. */
  detectedLangConfidence() {
    return this.content ? 1 : undefined;
  }

  permissions() {
    return permissionsOn(this.viewer, this.row, this.conversation);
  }

  item() {
    return presentPost(this.viewer, this.row.item_id);
  }

  linkedConversationEdge() {
    return presentLink(this.viewer, this.row);
  }

  get #mayReadHistory(): boolean {
    const { viewer, row, conversation } = this;
    return permissionsIn(viewer, conversation).canViewMessageHistory && (!row.is_removed || viewer.isAuditor);
  }

  changedActionsConnection({ page }: { page?: Page }) {
    if (!this.#mayReadHistory) return { pageInfo: NO_PAGES, edges: [] };
    const { viewer, row, conversation, conversationEdge } = this;
    const { message_id } = row;
    // Pages run from the newest version down, and the cursor is a version number: after 7 the
    // query asks for versions below 7. Without a cursor the bound is the largest safe integer, so
    // that nothing is cut off.
    const { rows, pageInfo } = pageOf(
      page,
      (cursor, limit) =>
        viewer.db.all<VersionRow>(
          `SELECT * FROM message_version WHERE message_id = @message_id AND version < @before
           ORDER BY version DESC LIMIT @limit`,
          { message_id, limit, before: Number(cursor ?? Number.MAX_SAFE_INTEGER) },
        ),
      ({ version }) => version,
    );
    return {
      pageInfo,
      edges: rows.map(({ version, content, item_id, version_date }) => {
        // The version's text, item and date are laid over the current row, so author and creation
        // date stay. The removal is cleared, as an auditor would otherwise find the versions of a
        // removed message marked as removed too.
        const former = {
          ...row,
          content,
          item_id,
          last_updated: version_date,
          is_removed: 0,
          removed_by: null,
        };
        const message = new PresentedMessage(viewer, former, conversation, conversationEdge);
        // Each version gets an id of its own, such as m1-3 for version 3 of m1; a client that
        // caches by id would otherwise take it for the current message.
        return { changedAction: { message: Object.assign(message, { id: `${message_id}-${version}` }) } };
      }),
    };
  }
}

/** The quote of a private answer. Its text is the message's own, whatever the sender's page says. */
function presentLink(viewer: Viewer, { linked_message_id }: MessageRow) {
  const linked = linked_message_id ? findMessage(viewer.db, linked_message_id) : undefined;
  if (!linked) return undefined;
  const { conversation_id } = linked;
  // What counts is the conversation quoted from, not the one that the quote stands in.
  if (!viewer.isAuditor && !viewer.reads(conversation_id)) return undefined;
  return {
    conversationId: conversation_id,
    linkedConversationSnippet: linked.content,
    linkedConversationTimestamp: dateTime(linked.create_date),
    linkedConversationMessageId: linked.message_id,
    linkedConversationMessageHasItem: linked.item_id !== null,
  };
}
