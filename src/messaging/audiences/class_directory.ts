/*
 * Loads the classes that can be messaged and keeps them for the signed-in person. One exported
 * instance holds the full list, a short list of suggestions and, for each class asked about, the
 * roles open to a conversation. Each is wrapped in a Loaded, and clearUserData replaces or drops
 * them all, so nothing is carried over to another account.
 */
import { observableRef, runInAction } from "mobx";
import { Loaded } from "../../core/store/loaded";
import { clearWithUser } from "../../core/store/user_data";
import { ask, ERROR, gqlDocument } from "../graphql/ask";
import type { ClassRecipientRole } from "../graphql/enums";
import type { PageInfo } from "../graphql/records";
import type { DirectoryClass } from "./class_role_key";

/**
 * Serves both the full list and the suggestions, which differ only in page size and cursor.
 */
const ClassesToMessage = gqlDocument<{
  classesConnection: { pageInfo: PageInfo; classes?: DirectoryClass[] };
}>(`
  query ClassesToMessage($classesCursor: String, $pageSize: Int) {
    canMessageClassSearch(input: { page: { first: $pageSize, after: $classesCursor } }) {
      __typename
      ... on ClassesSearchPayload {
        classesConnection {
          pageInfo { endCursor hasNextPage }
          classes {
            id className gradeLevel iconUrl themeColor canInitiateConversation
            familyIdsCount studentIdsCount teacherIdsCount teachers { id displayName }
          }
        }
      }
      ${ERROR}
    }
  }`);

const canInitiateConversation = gqlDocument<{
  class: { canInitiateConversation?: readonly ClassRecipientRole[] | null };
}>(`
  query canInitiateConversation($classId: ClassID!) {
    class(input: { classId: $classId }) {
      __typename ... on ClassPayload { class { id canInitiateConversation } } ${ERROR}
    }
  }`);

const PAGE_SIZE = 100;
const SUGGESTIONS = 10;

/** The classes that the signed-in person may write to. */
class ClassDirectory {
  @observableRef accessor all = new Loaded(loadAll, { whenNeeded: true });
  /** The first few of them. */
  @observableRef accessor suggested = new Loaded(loadSuggestions, { whenNeeded: true });
  /**
   * Not observable itself: callers watch the Loaded that they get from it.
   */
  readonly #roles = new Map<string, Loaded<readonly ClassRecipientRole[]>>();

  constructor() {
    clearWithUser(this);
  }

  /** With whom in a class one may start a conversation. */
  canMessageRoles(classId: string): Loaded<readonly ClassRecipientRole[]> {
    // Asking again for the same class returns the same Loaded, so callers share one result until
    // the user data is cleared.
    const roles = this.#roles.get(classId) ?? new Loaded(() => loadRoles(classId), { whenNeeded: true });
    this.#roles.set(classId, roles);
    return roles;
  }

  clearUserData(): void {
    // One action, so that observers see both new lists together and never a mixture of old and
    // new.
    runInAction(() => {
      this.all = new Loaded(loadAll, { whenNeeded: true });
      this.suggested = new Loaded(loadSuggestions, { whenNeeded: true });
      this.#roles.clear();
    });
  }
}

/**
 * Collects page after page: 250 classes take three requests, for 100, 100 and 50. If one request
 * fails, the whole load fails and the pages before it are dropped.
 */
async function loadAll(): Promise<readonly DirectoryClass[]> {
  const classes: DirectoryClass[] = [];
  // Claims a next page without a cursor, so that the loop runs at least once and begins at the
  // first page.
  let page: PageInfo = { hasNextPage: true };
  while (page.hasNextPage) {
    const variables = { classesCursor: page.endCursor ?? undefined, pageSize: PAGE_SIZE };
    const { classesConnection } = await ask(ClassesToMessage, variables);
    classes.push(...(classesConnection.classes ?? []));
    page = classesConnection.pageInfo;
  }
  return classes;
}

async function loadSuggestions(): Promise<readonly DirectoryClass[]> {
  return (await ask(ClassesToMessage, { pageSize: SUGGESTIONS })).classesConnection.classes ?? [];
}

async function loadRoles(classId: string): Promise<readonly ClassRecipientRole[]> {
  return (await ask(canInitiateConversation, { classId })).class.canInitiateConversation ?? [];
}

export const classDirectory = new ClassDirectory();
