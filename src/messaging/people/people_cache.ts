import { observableRef, runInAction } from "mobx";
import { clearWithUser } from "../../core/store/user_data";
import { ask, ERROR, gqlDocument } from "../graphql/ask";
import { ConversationType } from "../graphql/enums";
import { LoadOnce } from "../load_once";
import { PERSON_RIGHTS, SUGGESTED_PERSON, WHOLE_PERSON } from "./people_fields";
import { PeopleLoader, type CachedPerson } from "./people_loader";
import type { KnownPerson } from "./person";
import { SYSTEM_PERSON } from "./system_person";

/** What the signed-in person may start with somebody, and with that one's parents. */
interface CanMessage {
  forConversation: boolean;
  forAnnouncement: boolean;
  familyForConversation: boolean;
  familyForAnnouncement: boolean;
  familyIdsForConversation: readonly string[];
  familyIdsForAnnouncement: readonly string[];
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

  /** Loads those who are missing, and resolves when all are there. */
  updateBasicPeopleCache(ids: readonly string[]): Promise<void> {
    return this.#people.load(ids);
  }

  /** Holds nobody whom the service doesn't show, or who couldn't be asked about. */
  async fetchCanMessage(ids: readonly string[]): Promise<Map<string, CanMessage>> {
    const isWhole = (id: string) => this.#people.find(id)?.person?.parents !== undefined;
    await this.#rights.load(ids.filter((id) => !isWhole(id)));
    return new Map(
      ids.flatMap((id) => {
        const person = (isWhole(id) ? this.#people : this.#rights).find(id)?.person;
        return person ? [[id, canMessage(person)]] : [];
      }),
    );
  }

  clearUserData(): void {
    runInAction(() => {
      this.#people.clear();
      this.#rights.clear();
      this.#people.put(SYSTEM_PERSON);
      this.suggestedRecipients = this.#newSuggestions();
    });
  }

  #newSuggestions(): LoadOnce<SuggestedRecipients> {
    return new LoadOnce(async () => {
      const { teachersOfConnectedStudents: teachers = [], familiesOfConnectedStudents: families = [] } =
        await ask(suggestedRecipients, {});
      for (const person of [...teachers, ...families]) this.#people.put(person);
      return {
        teachersOfConnectedStudents: byName(teachers),
        familiesOfConnectedStudents: byName(families),
      };
    });
  }
}

function canMessage({ canMessageUserForType = [], parents = [] }: KnownPerson): CanMessage {
  const familyFor = (type: ConversationType) =>
    parents.filter((parent) => parent.canMessageUserForType?.includes(type)).map(({ id }) => id);
  const familyIdsForConversation = familyFor(ConversationType.Conversation);
  const familyIdsForAnnouncement = familyFor(ConversationType.Announcement);
  return {
    forConversation: canMessageUserForType.includes(ConversationType.Conversation),
    forAnnouncement: canMessageUserForType.includes(ConversationType.Announcement),
    familyForConversation: familyIdsForConversation.length > 0,
    familyForAnnouncement: familyIdsForAnnouncement.length > 0,
    familyIdsForConversation,
    familyIdsForAnnouncement,
  };
}

function byName(people: readonly KnownPerson[]): KnownPerson[] {
  const nameOf = ({ displayName }: KnownPerson) => displayName.toLowerCase();
  return people.toSorted((a, b) => (nameOf(a) < nameOf(b) ? -1 : Number(nameOf(a) > nameOf(b))));
}

export const peopleCache = new PeopleCache();
