import { observable, observableRef, runInAction } from "mobx";
import { TypingPause } from "../../../core/utils/typing_pause";
import { WatchedRequest } from "../../graphql/watched_request";
import { peopleCache } from "../../people/people_cache";
import { RELATED_PEOPLE } from "../../people/people_fields";
import { PeopleLoader } from "../../people/people_loader";
import { findPeople, type FoundPerson } from "../../people/people_search";
import { timed } from "../timings";

/** What somebody types to find people, and whom that finds. */
export class RecipientSearch {
  @observable accessor text = "";
  /** Whoever fits the text hasn't been looked for yet. */
  @observable accessor isPending = false;
  /** Of the last search; they stay while the next one runs. */
  @observableRef accessor results: readonly FoundPerson[] = [];
  readonly request = new WatchedRequest();
  readonly #related = new PeopleLoader("RelatedPersonQuery", RELATED_PEOPLE);
  readonly #typing = new TypingPause(200);

  constructor(private readonly isClosedToGroup: boolean) {}

  setText(text: string): void {
    this.#typing.cancel();
    this.request.forget();
    runInAction(() => {
      this.text = text;
      this.isPending = text !== "";
      if (!text) this.results = [];
    });
    if (text) this.#typing.after(() => this.#find(text));
  }

  /** Somebody comes back to a text of which nothing is known any more. */
  refresh(): void {
    if (this.text && !this.results.length) this.setText(this.text);
  }

  async #find(text: string): Promise<void> {
    const search = this.request.run(
      () => findPeople(text, this.isClosedToGroup, this.#related),
      (found) => (this.results = found),
    );
    // Their rows say how they relate to the signed-in person.
    if (await timed("searchPeopleRecipients", search)) {
      void peopleCache.updateBasicPeopleCache(this.results.map(({ id }) => id));
    }
    if (text !== this.text) return;
    runInAction(() => {
      this.isPending = false;
      if (this.request.error) this.results = [];
    });
  }
}
