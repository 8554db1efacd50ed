import { observable, runInAction } from "mobx";
import { PeopleSearch } from "../../people/people_search";
import { timed } from "../timings";
import { TypingPause } from "../../../core/utils/typing_pause";

/** What somebody types to find people, and whom that finds. */
export class RecipientSearch {
  @observable accessor text = "";
  /** Whoever fits the text hasn't been looked for yet. */
  @observable accessor isPending = false;
  readonly people = new PeopleSearch();
  readonly #typing = new TypingPause(200);

  constructor(private readonly isClosedToGroup: boolean) {}

  setText(text: string): void {
    this.#typing.cancel();
    this.people.cancel();
    runInAction(() => {
      this.text = text;
      this.isPending = text !== "";
    });
    if (text) this.#typing.after(() => this.#find(text));
    else this.people.reset();
  }

  /** Somebody comes back to a text of which nothing is known any more. */
  refresh(): void {
    if (this.text && !this.people.results.length) this.setText(this.text);
  }

  async #find(text: string): Promise<void> {
    await timed("searchPeopleRecipients", this.people.search(text, this.isClosedToGroup));
    if (text === this.text) runInAction(() => (this.isPending = false));
  }
}
