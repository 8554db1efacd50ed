import { readFileSync } from "node:fs";
import type { Context } from "hono";
import type { Service } from "../service";

/** Seconds. Work that a page has begun is sent again when somebody goes on with it the next morning. */
const KEPT_FOR = 24 * 3600;
/** For each of those who ask; the bytes are those of all their answers. */
const MOST = { answers: 200, bytes: 20_000_000 };

export const keptAnswers = {
  schema: readFileSync(new URL("schema.sql", import.meta.url), "utf8"),
};

export interface Deed<Answer> {
  /** Who is signed in, however often they have had to sign in again since the first try. */
  owner: string;
  /** Whose answers count together: of visitors, an address. */
  asker: string;
  /** What the request says. */
  content: string;
  /** Is told what an earlier try has made, when that said something else. */
  run: (made?: Answer) => Answer | Promise<Answer>;
  /** Refusals are thrown, or this knows them. */
  isDone?: (answer: Answer) => boolean;
}

interface Kept {
  answer: string;
  content: string;
}

/**
 * One thing, however often it is sent. A page that got no answer sends what it says by then with the same `Idempotency-Key`.
 * When that is what it said before, it gets the answer of the first try, which may still be at work. When somebody has changed
 * their mind, the handler makes what they want now of what was made. What was refused or has failed is tried anew.
 */
export class KeptAnswers {
  readonly #running = new Map<string, Promise<void>>();

  constructor(private readonly service: Service) {}

  async once<Answer>(context: Context, deed: Deed<Answer>): Promise<Answer> {
    const name = this.#nameOf(context, deed.owner);
    if (!name) return deed.run();
    while (this.#running.has(name)) await this.#running.get(name);
    const kept = this.#find(name);
    const content = this.service.secrets.sign(deed.content);
    if (kept?.content === content) return JSON.parse(kept.answer) as Answer;
    let end = () => {};
    this.#running.set(name, new Promise((resolve) => (end = resolve)));
    try {
      const answer = await deed.run(kept && (JSON.parse(kept.answer) as Answer));
      const { asker, isDone } = deed;
      if (!isDone || isDone(answer))
        this.#keep(name, asker, { content, answer: JSON.stringify(answer ?? null) });
      return answer;
    } finally {
      this.#running.delete(name);
      end();
    }
  }

  /** Nobody else gets anything for the key. */
  #nameOf({ req }: Context, owner: string): string | undefined {
    const key = req.header("idempotency-key");
    const parts = [owner, new URL(req.url).pathname, key];
    return key && this.service.secrets.sign(parts.join("\n"));
  }

  #find(deed: string): Kept | undefined {
    const { db, secrets, now } = this.service;
    const row = db.get<Kept>(
      "SELECT answer, content FROM kept_answer WHERE deed = @deed AND create_date > @since",
      { deed, since: now() - KEPT_FOR },
    );
    const answer = row && secrets.unseal(row.answer);
    return answer === undefined ? undefined : { ...row!, answer };
  }

  /** Sealed, since sign-ins answer tokens. */
  #keep(deed: string, asker: string, { answer, content }: Kept): void {
    const { db, secrets, now } = this.service;
    try {
      db.run("DELETE FROM kept_answer WHERE create_date <= @since", { since: now() - KEPT_FOR });
      db.put("kept_answer", { deed, asker, content, answer: secrets.seal(answer), create_date: now() });
      db.run(
        `DELETE FROM kept_answer WHERE deed IN (
           SELECT deed FROM (
             SELECT deed, row_number() OVER latest AS place, sum(octet_length(answer)) OVER latest AS bytes
             FROM kept_answer WHERE asker = @asker WINDOW latest AS (ORDER BY create_date DESC, deed)
           ) WHERE place > 1 AND (place > @answers OR bytes > @bytes))`,
        { asker, ...MOST },
      );
    } catch (error) {
      // The deed is done all the same.
      console.error("An answer could not be kept:", error);
    }
  }
}
