import { computed, observableRef, runInAction } from "mobx";
import { changedFields } from "../utils/changes";

/** A record in a form. Others may be changing it, too, so somebody sends only the `changes` that are theirs. */
export class EditedRecord<Fields extends object> {
  /** As the service has it. */
  @observableRef accessor stored: Fields;
  @observableRef accessor edited: Fields;

  constructor(stored: Fields) {
    this.stored = stored;
    this.edited = stored;
  }

  readonly change = (fields: Partial<Fields>): void => {
    this.edited = { ...this.edited, ...fields };
  };

  readonly undo = (): void => {
    this.edited = this.stored;
  };

  /** What the service has by now. Whatever somebody has changed here since it was `known` stays. */
  take(stored: Fields, known = this.stored): void {
    const own = changedFields(known, this.edited);
    runInAction(() => Object.assign(this, { stored, edited: { ...stored, ...own } }));
  }

  @computed get changes(): Partial<Fields> {
    return changedFields(this.stored, this.edited);
  }

  get holdsWork(): boolean {
    return Object.keys(this.changes).length > 0;
  }
}
