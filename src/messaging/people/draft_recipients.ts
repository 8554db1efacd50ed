/*
 * Manages whom a new conversation or announcement is for, and looks for a conversation that
 * already has the same recipients. Each `DraftRecipients` reads and writes through a `Draft`, and
 * holds only the look-up and its result itself. Callers get one from `draftRecipients`, which
 * keeps an object for each person and draft. Changing recipients doesn't start a look-up or drop
 * the match found: `loadExactMatchingConversation` must be called again after a change.
 */
import { computed, observable } from "mobx";
import { accountStore } from "../../core/account/account_store";
import { clearWithUser } from "../../core/store/user_data";
import { classRoleKeysToClassRecipients, type ClassRoleKey } from "../audiences/class_role_key";
import { draftOf, type Draft, type Recipients } from "../drafts/draft";
import { askForAll, ERROR, gqlDocument, type GqlDocument } from "../graphql/ask";
import type { ClassRecipientRole } from "../graphql/enums";
import { DRAFT_ANNOUNCEMENT_ID, DRAFT_IDS } from "../graphql/placeholder_ids";
import type { ClassRecipient, ConversationRecord } from "../graphql/records";
import { WatchedRequest } from "../graphql/watched_request";
import type { KnownPerson } from "./person";
import type { PersonRelationshipContext } from "./relationships";

/** To whom a new conversation or announcement goes. Its `Draft` keeps them together with the words. */
export class DraftRecipients implements Recipients {
  /** There already is a conversation of these very people. */
  @observable accessor exactMatchingConversationId: string | undefined;
  readonly exactMatchingConversationRequestState = new WatchedRequest();

  /**
   * The single place where the recipients are held: the getters read it, and each change writes a
   * new list or map to it.
   */
  readonly #draft: Draft;

  constructor(
    readonly draftId: string,
    readonly personId: string,
  ) {
    this.#draft = draftOf(draftId);
  }

  get classRoleKeyRecipients(): readonly ClassRoleKey[] {
    return this.#draft.classRoleKeyRecipients;
  }

  get personRecipients(): readonly KnownPerson[] {
    return this.#draft.personRecipients;
  }

  get personRelationshipContextMap(): Recipients["personRelationshipContextMap"] {
    return this.#draft.personRelationshipContextMap;
  }

  get isClosedToGroup(): boolean {
    return this.draftId === DRAFT_ANNOUNCEMENT_ID;
  }

  @computed get hasRecipients(): boolean {
    return this.personRecipients.length > 0 || this.classRoleKeyRecipients.length > 0;
  }

  /** Text, or a post. */
  @computed get hasContent(): boolean {
    return !this.#draft.isEmpty;
  }

  /**
   * A count of 0 is given as undefined, so that kind of recipient counts as absent.
   */
  @computed get trackingProperties() {
    return {
      messageType: this.isClosedToGroup ? "announcement" : "conversation",
      personRecipientCount: this.personRecipients.length || undefined,
      classRecipientCount: this.classRoleKeyRecipients.length || undefined,
    };
  }

  /**
   * Adds class and role pairs without doubling them. The map is keyed by both, so one class can be
   * held with several roles. Held keys come last in the map's input, so they replace a new key of
   * the same pair.
   */
  addClassRoleKeys(keys: readonly ClassRoleKey[]): void {
    const all = new Map(
      [...keys, ...this.classRoleKeyRecipients].map((key) => [`${key.classFilter.id} ${key.role}`, key]),
    );
    // Sorts by class id and then role, whatever the order of adding. Two entries are never equal
    // here, as the map has made them distinct.
    const sorted = [...all].sort(([a], [b]) => (a < b ? -1 : 1));
    this.#draft.write({ classRoleKeyRecipients: sorted.map(([, key]) => key) });
  }

  removeClassRoleKey(classId: string, role: ClassRecipientRole): void {
    const isOther = (key: ClassRoleKey) => key.classFilter.id !== classId || key.role !== role;
    this.#draft.write({ classRoleKeyRecipients: this.classRoleKeyRecipients.filter(isOther) });
  }

  /**
   * Without a context, one that was stored earlier for this person stays.
   */
  addPerson(person: KnownPerson, context?: PersonRelationshipContext): void {
    this.addPeople([person]);
    if (!context) return;
    const contexts = { ...this.personRelationshipContextMap, [person.id]: context };
    this.#draft.write({ personRelationshipContextMap: contexts });
  }

  /**
   * Adds people at the end and leaves those already held in their place, with their held record.
   * With Kwame and Rosa held, adding Rosa and Mateo gives Kwame, Rosa, Mateo.
   */
  addPeople(people: readonly KnownPerson[]): void {
    // Later entries win in a map, so the held people stand last here; the set below has them
    // first, because there the first mention fixes the place.
    const all = new Map([...people, ...this.personRecipients].map((person) => [person.id, person]));
    const order = new Set([...this.personRecipients, ...people].map(({ id }) => id));
    // Both collections come from the same people, so every id in `order` has its record.
    this.#draft.write({ personRecipients: Array.from(order, (id) => all.get(id)!) });
  }

  removePerson(personId: string): void {
    // Leaves the person's context out of a copy; the stored map itself isn't changed.
    const { [personId]: _, ...contexts } = this.personRelationshipContextMap;
    this.#draft.write({
      personRecipients: this.personRecipients.filter(({ id }) => id !== personId),
      personRelationshipContextMap: contexts,
    });
  }

  generateClassRoleKeyApiPayload(): ClassRecipient[] {
    return classRoleKeysToClassRecipients(this.classRoleKeyRecipients);
  }

  /** Text and post stay. */
  resetRecipients(): void {
    this.#draft.write({ classRoleKeyRecipients: [], personRecipients: [], personRelationshipContextMap: {} });
  }

  /** It was sent, or thrown away. */
  reset(): void {
    // Ends a running look-up first, so that a late answer can't set a match for a draft that is
    // gone.
    this.#match();
    this.#draft.clear();
  }

  /** Looks for a conversation that has exactly these recipients, in which the message can go on. */
  async loadExactMatchingConversation(): Promise<void> {
    // Comes before the check for recipients, so that a draft which has become empty doesn't keep
    // an earlier match.
    this.#match();
    if (!this.hasRecipients) return;
    // Ids and variables are taken now: a retry after a failure asks for the same recipients, even
    // if the draft has changed since.
    const ids = this.personRecipients.map(({ id }) => id);
    const variables = {
      classRecipients: this.generateClassRoleKeyApiPayload(),
      isClosedToGroup: this.isClosedToGroup,
    };
    // If look-ups overlap, the answer of an earlier one is dropped and just the latest can set the
    // match.
    await this.exactMatchingConversationRequestState.restart(
      () => askForAll(exactMatchingConversations(ids, this.personId), variables),
      ({ withCurrentUser, withoutCurrentUser }) => {
        // Takes the first conversation that has no label and allows replies; those found with the
        // signed-in person among the recipients go first. Edges without a conversation fall out,
        // as they have no permission to reply.
        const match = [withCurrentUser, withoutCurrentUser]
          .flatMap(({ conversationsConnection }) => conversationsConnection.edges)
          .find(({ conversation }) => !conversation?.label && conversation?.permissions?.canReply);
        // Undefined when none fits, which callers read as no match.
        this.exactMatchingConversationId = match?.conversation?.id;
      },
    );
  }

  /** Nothing, until the next look-up ends. */
  #match(): void {
    // Cancels the search before clearing the id; an error of the last search goes as well.
    this.exactMatchingConversationRequestState.forget();
    this.exactMatchingConversationId = undefined;
  }
}

interface SearchAnswer {
  conversationsConnection: { edges: { conversation?: ConversationRecord }[] };
}

/** Some conversations name the signed-in person among their recipients, others don't. */
function exactMatchingConversations(
  ids: readonly string[],
  ownId: string,
): GqlDocument<{ withCurrentUser: SearchAnswer; withoutCurrentUser: SearchAnswer }> {
  // Each search has its own name in the answer, so both fit into one request. The ids differ
  // between them and are written into the text as a JSON list, which GraphQL reads as a list of
  // strings; the class recipients are the same for both and go as variables.
  const search = (name: string, recipientIds: readonly string[]) => `
    ${name}: conversationsSearch(input: {
      personRecipients: ${JSON.stringify(recipientIds)}, classRecipients: $classRecipients,
      isClosedToGroup: $isClosedToGroup, exactMatchRecipients: true, page: { first: 20 }
    }) {
      __typename ... on ConversationsSearchPayload { ...ExactMatchingConversationsFragment } ${ERROR}
    }`;
  return gqlDocument(`
    query exactMatchingConversations($classRecipients: [ClassRecipient!], $isClosedToGroup: Boolean) {
      ${search("withCurrentUser", [...ids, ownId])}
      ${search("withoutCurrentUser", ids)}
    }
    fragment ExactMatchingConversationsFragment on ConversationsSearchPayload {
      conversationsConnection {
        edges {
          ... on ConversationClassesEdge { conversation { __typename id label permissions { canReply } } }
          ... on ConversationPeopleEdge { conversation { __typename id label permissions { canReply } } }
        }
      }
    }`);
}

/** The two drafts of the signed-in person. */
class Drafts {
  /**
   * Keyed by person and draft, so that two accounts on one device don't share an object.
   */
  readonly #drafts = new Map<string, DraftRecipients>();

  constructor() {
    clearWithUser(this);
  }

  /**
   * Makes the object on first use and gives the same one afterwards, until `clearUserData` empties
   * the map. Sharing it matters, since the match and the state of the look-up live in the object.
   */
  of(draftId: string): DraftRecipients {
    const personId = accountStore.authUser?.person_id ?? "";
    const key = `${personId} ${draftId}`;
    const draft = this.#drafts.get(key) ?? new DraftRecipients(draftId, personId);
    this.#drafts.set(key, draft);
    return draft;
  }

  /** Each has a row in the list of conversations. */
  activeIds(selectedConversationId?: string): string[] {
    // The selected draft counts even while it is empty; another needs recipients or content. The
    // ids keep the order of `DRAFT_IDS`.
    return DRAFT_IDS.filter((id) => {
      const draft = this.of(id);
      return id === selectedConversationId || draft.hasRecipients || draft.hasContent;
    });
  }

  /**
   * Lets go of the objects but writes nothing to their drafts, so it doesn't throw the recipients
   * away as `reset` does.
   */
  clearUserData(): void {
    this.#drafts.clear();
  }
}

export const draftRecipients = new Drafts();
