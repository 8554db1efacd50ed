import { observableRef, runInAction } from "mobx";
import { Loaded } from "../../core/store/loaded";
import { clearWithUser } from "../../core/store/user_data";
import { ask, ERROR, gqlDocument } from "../graphql/ask";
import { ConversationType } from "../graphql/enums";
import { PERSON_RIGHTS, SUGGESTED_PERSON, WHOLE_PERSON } from "./people_fields";
import { PeopleLoader, type CachedPerson } from "./people_loader";
import type { KnownPerson } from "./person";
import { SYSTEM_PERSON } from "./system_person";

/** With whom the signed-in person may start a conversation. */
interface MessageRights {
  canMessageStudent: boolean;
  familyIds: readonly string[];
}

interface SuggestedRecipients {
  teachersOfConnectedStudents: readonly KnownPerson[];
  familiesOfConnectedStudents: readonly KnownPerson[];
}

const suggestedRecipients = gqlDocument<Partial<SuggestedRecipients>>(`
  query suggestedRecipients {
    suggestedRecipients(input: {}) {
      __typename
      ... on SuggestedRecipientsPayload {
        teachersOfConnectedStudents { ${SUGGESTED_PERSON} } familiesOfConnectedStudents { ${SUGGESTED_PERSON} }
      }
      ${ERROR}
    }
  }`);

/** Everybody whom messages name, but for the signed-in person. */
class PeopleCache {
  /** Whom a parent is likely to write to. */
  @observableRef accessor suggestedRecipients = this.#newSuggestions();

  readonly #people = new PeopleLoader("PeopleInfoQuery", WHOLE_PERSON);
  /** Classes ask this of all their students, of whom they need nothing else. */
  readonly #rights = new PeopleLoader("CanMessageQuery", PERSON_RIGHTS);

  constructor() {
    this.#people.put(SYSTEM_PERSON);
    clearWithUser(this);
  }

  getCachedPerson(id: string | undefined): CachedPerson | undefined {
    return id ? this.#people.find(id) : undefined;
  }

  /** Nothing until the last of them has come. Who isn't shown to this person, or couldn't be loaded, is left out. */
  getAll(ids: readonly string[]): KnownPerson[] | undefined {
    const entries = ids.map((id) => this.#people.find(id));
    if (entries.some((entry) => !entry || entry.requestState.isLoading)) return undefined;
    return entries.flatMap((entry) => entry?.person ?? []);
  }

  /** Loads those who are missing, and resolves when all are there. */
  updateBasicPeopleCache(ids: readonly string[]): Promise<void> {
    return this.#people.load(ids);
  }

  /** The same for a `Loaded`. */
  bring(ids: readonly string[]): Promise<KnownPerson[]> {
    return this.#people.bring(ids);
  }

  async loadRights(studentId: string): Promise<MessageRights> {
    if (!this.#people.find(studentId)?.person?.parents) await this.#rights.bring([studentId]);
    return this.rightsWith(studentId);
  }

  /** None for a student whom the service doesn't show, or of whom nobody has asked yet. */
  rightsWith(studentId: string): MessageRights {
    const whole = this.#people.find(studentId)?.person;
    const { parents = [], canMessageUserForType } =
      (whole?.parents ? whole : this.#rights.find(studentId)?.person) ?? {};
    return {
      canMessageStudent: mayWriteTo({ canMessageUserForType }),
      familyIds: parents.filter(mayWriteTo).map(({ id }) => id),
    };
  }

  clearUserData(): void {
    runInAction(() => {
      this.#people.clear();
      this.#rights.clear();
      this.#people.put(SYSTEM_PERSON);
      this.suggestedRecipients = this.#newSuggestions();
    });
  }

  #newSuggestions(): Loaded<SuggestedRecipients> {
    return new Loaded(
      async () => {
        const { teachersOfConnectedStudents: teachers = [], familiesOfConnectedStudents: families = [] } =
          await ask(suggestedRecipients, {});
        for (const person of [...teachers, ...families]) this.#people.put(person);
        return {
          teachersOfConnectedStudents: byName(teachers),
          familiesOfConnectedStudents: byName(families),
        };
      },
      { whenNeeded: true },
    );
  }
}

/** Whether one may begin a conversation with them. */
export const mayWriteTo = ({ canMessageUserForType }: Pick<KnownPerson, "canMessageUserForType">): boolean =>
  canMessageUserForType?.includes(ConversationType.Conversation) ?? false;

function byName(people: readonly KnownPerson[]): KnownPerson[] {
  const nameOf = ({ displayName }: KnownPerson) => displayName.toLowerCase();
  return people.toSorted((a, b) => (nameOf(a) < nameOf(b) ? -1 : Number(nameOf(a) > nameOf(b))));
}

export const peopleCache = new PeopleCache();
