import { runInAction } from "mobx";

/**
 * Takes over what the service says of a record now. Replies leave out what is empty, so whatever else such a reply would
 * say is gone: merged alone, a removed picture would stay on show. All other notes on the record stay.
 */
export function renew<Held extends object>(
  held: Held,
  reply: Partial<Held>,
  said: Iterable<string> = Object.keys(held),
): void {
  runInAction(() => {
    for (const name of said) if (!(name in reply)) delete held[name as keyof Held];
    Object.assign(held, reply);
  });
}
