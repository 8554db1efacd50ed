import { observableRef } from "mobx";
import { InTurn } from "../../core/api/in_turn";
import { orTell } from "../alerts/or_tell";

/**
 * Switches and choices of a record that show at once, and go back when they are refused. One may press on meanwhile: the last
 * press is saved last.
 */
export class InstantSettings<Settings extends object> {
  @observableRef accessor #pressed: Partial<Settings> = {};
  readonly #requests = new InTurn();

  /** The record as it is stored, with what is still on its way. */
  over<Stored extends Partial<Settings>>(stored: Stored): Stored {
    return { ...stored, ...this.#pressed };
  }

  /** `send` also brings the record up to date. Nothing when it was refused, of which the person has been told. */
  async set<Reply>(settings: Partial<Settings>, send: () => Promise<Reply>): Promise<Reply | undefined> {
    this.#pressed = { ...this.#pressed, ...settings };
    const reply = await orTell(this.#requests.send(send));
    if (!this.#requests.count) this.#pressed = {};
    return reply;
  }
}
