import type { Context } from "hono";
import { DONE_LONG_AGO } from "../../src/core/records/errors";
import type { Fate } from "../../src/core/records/fate";
import type { Service } from "../service";
import { isRefusal, overtaken, refused, ServiceError } from "./errors";

const DAY = 24 * 3600;
/** Seconds. A page that slept over the weekend, or the holidays, goes on with its work, and must not do it twice. */
const KEPT_FOR = { deed: 180 * DAY, answer: DAY };
/** For each of those who ask; the bytes are those of all their answers. Older ones are forgotten, but not that it was done. */
const MOST = { answers: 200, bytes: 20_000_000 };

export const keptAnswers = {
  schema: new URL("schema.sql", import.meta.url),
};

interface Deed<Answer> {
  /** Whose answers count together: of visitors, an address. */
  asker: string;
  run: () => Answer | Promise<Answer>;
  /** Refusals are thrown, or this knows them. */
  isDone?: (answer: Answer) => boolean;
}

/**
 * What a page sends has an `Idempotency-Key` of its own, under which it is done once. A page that got no answer asks what has
 * become of the key. Nobody can guess one, and it opens the answer: it stands in no address and in no log.
 */
export class KeptAnswers {
  readonly #running = new Map<string, Promise<void>>();

  constructor(private readonly service: Service) {}

  async once<Answer>(context: Context, deed: Deed<Answer>): Promise<Answer> {
    const name = this.#nameOf(context);
    if (!name) return deed.run();
    while (this.#running.has(name)) await this.#running.get(name);
    const fate = this.#find(name);
    if (fate?.fate === "done") return fate.answer as Answer;
    if (fate) throw overtaken("This came too late.", "Please try again.");
    let end = () => {};
    this.#running.set(name, new Promise((resolve) => (end = resolve)));
    try {
      return await this.#doAndKeep(name, deed);
    } finally {
      this.#running.delete(name);
      end();
    }
  }

  tell(context: Context, { asker, mayStillCome }: { asker: string; mayStillCome: boolean }): Fate {
    const name = this.#nameOf(context);
    if (!name) throw refused("The request could not be read.", "A key is needed.");
    if (this.#running.has(name)) return { fate: "at work" };
    const fate = this.#find(name);
    if (fate) return fate;
    if (mayStillCome) return { fate: "not yet" };
    this.#keep(name, asker);
    return { fate: "never" };
  }

  /** Where nothing is waited for, change and answer are stored together: a crash leaves both or neither. */
  #doAndKeep<Answer>(
    name: string,
    { asker, run, isDone = () => true }: Deed<Answer>,
  ): Answer | Promise<Answer> {
    const keep = (answer: Answer) => {
      if (isDone(answer)) this.#keep(name, asker, JSON.stringify(answer ?? null));
      return answer;
    };
    const outcome = this.service.db.transaction(() => {
      try {
        const answer = run();
        return { answer: answer instanceof Promise ? answer.then(keep) : keep(answer) };
      } catch (error) {
        // What a refusal has noted, such as a wrong password, counts.
        if (isRefusal(error)) return { error };
        throw error;
      }
    });
    if ("error" in outcome) throw outcome.error;
    return outcome.answer;
  }

  #nameOf({ req }: Context): string | undefined {
    const key = req.header("idempotency-key");
    return key && this.service.secrets.sign(key);
  }

  #find(deed: string): Fate | undefined {
    const { db, secrets, now } = this.service;
    const row = db.get<{ answer: string | null }>(
      "SELECT answer FROM kept_answer WHERE deed = @deed AND create_date > @since",
      { deed, since: now() - KEPT_FOR.deed },
    );
    if (!row) return undefined;
    if (row.answer === null) return { fate: "never" };
    const answer = secrets.unseal(row.answer);
    if (answer === undefined)
      throw new ServiceError(DONE_LONG_AGO, "This has been done.", "Here is how it is now.");
    return { fate: "done", answer: JSON.parse(answer) as unknown };
  }

  /** Sealed, since sign-ins answer tokens. Without an answer it will never be done. */
  #keep(deed: string, asker: string, answer?: string): void {
    const { db, secrets, now } = this.service;
    db.run("DELETE FROM kept_answer WHERE create_date <= @since", { since: now() - KEPT_FOR.deed });
    db.run("UPDATE kept_answer SET answer = '' WHERE answer <> '' AND create_date <= @since", {
      since: now() - KEPT_FOR.answer,
    });
    const sealed = answer === undefined ? null : secrets.seal(answer);
    db.put("kept_answer", { deed, asker, answer: sealed, create_date: now() });
    db.run(
      `UPDATE kept_answer SET answer = '' WHERE deed IN (
         SELECT deed FROM (
           SELECT deed, row_number() OVER latest AS place, sum(octet_length(answer)) OVER latest AS bytes
           FROM kept_answer WHERE asker = @asker AND answer <> ''
           WINDOW latest AS (ORDER BY create_date DESC, deed)
         ) WHERE place > 1 AND (place > @answers OR bytes > @bytes))`,
      { asker, ...MOST },
    );
  }
}
