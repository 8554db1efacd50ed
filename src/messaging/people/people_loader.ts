import { observable, runInAction } from "mobx";
import type { ApiError } from "../../core/api/api_error";
import type { GqlErrorType } from "../../core/api/gql_error";
import { gqlPost, toGqlAlias } from "../../core/api/gql_post";
import { asyncLock } from "../../core/store/async_lock";
import type { RequestState } from "../../core/store/request_state";
import { ERROR, gqlDocument } from "../graphql/ask";
import type { KnownPerson } from "./person";

/** Whom the service doesn't show has neither a record nor an error. */
export interface CachedPerson {
  requestState: RequestState;
  person?: KnownPerson;
}

/** How many people one request asks for. */
const PORTION = 200;
const GQL_NAME = /^[a-z_]\w*$/i;

interface Portion {
  ids: string[];
  done?: Promise<void>;
}

/**
 * People by their ids, as far as one selection tells of them. Everybody is asked for once: those who are wanted at the
 * same moment, or while a request runs, go out together.
 */
export class PeopleLoader {
  readonly #people = observable.map<string, CachedPerson>({}, { deep: false });
  readonly #underway = new Map<string, Portion>();
  #next?: Portion;

  /** The selection is what is wanted of each. */
  constructor(
    private readonly fragmentName: string,
    private readonly selection: string,
  ) {}

  find(id: string): CachedPerson | undefined {
    return this.#people.get(id);
  }

  put(person: KnownPerson): void {
    this.#people.set(person.id, { requestState: { isLoading: false }, person });
  }

  /** Resolves when all of them are known, or have failed. Those who failed before are asked for again. */
  async load(ids: readonly string[]): Promise<void> {
    runInAction(() => {
      for (const id of ids) {
        const entry = this.#people.get(id);
        if (!id || (entry && !entry.requestState.error)) continue;
        const isAsked = GQL_NAME.test(toGqlAlias(id));
        this.#people.set(id, { requestState: { isLoading: isAsked } });
        if (isAsked) this.#ask(id);
      }
    });
    await Promise.all(ids.flatMap((id) => this.#underway.get(id)?.done ?? []));
  }

  /** For a `Loaded`: rejects where one of them couldn't be loaded. Who isn't shown to this person is left out. */
  async bring(ids: readonly string[]): Promise<KnownPerson[]> {
    await this.load(ids);
    const entries = ids.flatMap((id) => this.#people.get(id) ?? []);
    const error = entries.find(({ requestState }) => requestState.error)?.requestState.error;
    if (error) throw error;
    return entries.flatMap(({ person }) => person ?? []);
  }

  clear(): void {
    this.#people.clear();
    this.#underway.clear();
    this.#next = undefined;
  }

  #ask(id: string): void {
    if (!this.#next || this.#next.ids.length === PORTION) {
      this.#next = { ids: [] };
      this.#next.done = this.#send(this.#next);
    }
    this.#next.ids.push(id);
    this.#underway.set(id, this.#next);
  }

  /** One after another, so that a list of thousands leaves room for other requests. */
  readonly #send = asyncLock(async (portion: Portion) => {
    if (this.#next === portion) this.#next = undefined;
    // Those whom the last account asked for are nobody's business now.
    const wanted = () => portion.ids.filter((id) => this.#underway.get(id) === portion);
    const fields = wanted().map(
      (id) =>
        `${toGqlAlias(id)}: person(input: { personId: ${JSON.stringify(id)} }) { ...${this.fragmentName} }`,
    );
    if (!fields.length) return;
    let answers: Record<string, PersonAnswer | undefined> = {};
    let error: ApiError | undefined;
    try {
      const query = gqlDocument(`{ ${fields.join("\n")} }
        fragment ${this.fragmentName} on PersonResult {
          __typename ${ERROR} ... on PersonPayload { person { ${this.selection} } }
        }`);
      answers = (await gqlPost<typeof answers>({ query }, { outlivesAccount: true })).data;
    } catch (failure) {
      error = failure as ApiError;
    }
    runInAction(() => {
      for (const id of wanted()) {
        this.#underway.delete(id);
        const person = personOf(id, answers[toGqlAlias(id)]);
        this.#people.set(id, { requestState: { isLoading: false, error }, person });
      }
    });
  });
}

type PersonAnswer = { __typename: "PersonPayload"; person: KnownPerson } | { __typename: GqlErrorType };

function personOf(id: string, answer: PersonAnswer | undefined): KnownPerson | undefined {
  if (answer?.__typename === "PersonPayload") return answer.person;
  if (answer?.__typename !== "NotFound") return undefined;
  // What they wrote is still there.
  return { id, displayName: "Deleted User", canMessageUserForType: [], canBlockUser: false };
}
