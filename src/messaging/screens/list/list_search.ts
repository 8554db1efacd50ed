import { actionBound, observable } from "mobx";
import { flagStore } from "../../../core/flags/flag_store";
import { recordEvent } from "../../../core/tracking/analytics";
import { TypingPause } from "../../../core/utils/typing_pause";
import {
  ALL_MESSAGES,
  ConversationFilter,
  type ConversationFilterState,
} from "../../conversations/conversation_filter";
import { conversations } from "../../conversations/conversations";
import { loadConversations } from "../../conversations/on_show";

/** What the list of conversations shows: a kind of them, or what somebody looks for. */
export class ListSearch {
  @observable accessor text = conversations.filter.searchText ?? "";
  /** The search begins once the letters stop coming. */
  @observable accessor isPending = false;
  readonly #typing = new TypingPause(flagStore.number("debounce-delay-for-messages-search", 300));

  @actionBound type(text: string): void {
    this.text = text;
    this.isPending = true;
    this.#typing.after(this.submit);
  }

  submit = (): void => {
    if (!this.isPending) return;
    const { text } = this;
    if (text) recordEvent({ eventType: "messagesSearch", searchText: text });
    else recordEvent({ eventType: "clearMessagesSearch", source: "delete search text" });
    this.#load(text ? { filter: ConversationFilter.TextSearch, searchText: text } : ALL_MESSAGES);
  };

  @actionBound clear(): void {
    this.text = "";
    const isShown = conversations.filter.filter === ConversationFilter.TextSearch;
    if (isShown || this.isPending) this.#load(ALL_MESSAGES);
  }

  /** Takes the place of whatever somebody was looking for. */
  choose = (filter: ConversationFilterState): void => {
    this.text = "";
    this.#load(filter);
  };

  /** Nobody sees the field any more: it says again what the list shows. */
  @actionBound stop(): void {
    this.#typing.cancel();
    if (this.isPending) this.text = conversations.filter.searchText ?? "";
    this.isPending = false;
  }

  #load(filter: ConversationFilterState): void {
    this.#typing.cancel();
    this.isPending = false;
    conversations.setConversationFilter(filter);
    void loadConversations();
  }
}
