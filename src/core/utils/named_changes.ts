export interface ChangedIds {
  added: string[];
  removed: string[];
}

type Fields = Record<string, unknown>;

/**
 * What a form changes of a record that others may be changing, too: it sends that alone. After a try without an answer nobody
 * knows what has arrived, so the next one names it again, also where it is as it was.
 */
export class NamedChanges {
  readonly #named = new Set<string>();

  /** Those to send. What isn't there any more comes as undefined. */
  fields<Form extends object>(before: Partial<Form>, now: Form): Partial<Form> {
    const [former, wanted] = [before as Fields, now as Fields];
    for (const name of Object.keys({ ...before, ...now })) {
      if (wanted[name] !== former[name]) this.#named.add(name);
    }
    return Object.fromEntries([...this.#named].map((name) => [name, wanted[name]])) as Partial<Form>;
  }

  ids(before: Iterable<string>, now: Iterable<string>): ChangedIds {
    const wanted = new Set(now);
    const named = Object.keys(this.fields(present(before), present(wanted)));
    return { added: named.filter((id) => wanted.has(id)), removed: named.filter((id) => !wanted.has(id)) };
  }

  /** For a service that wants the whole list, and the one from which it was made: what others did to the rest stays. */
  lists(before: Iterable<string>, now: Iterable<string>): { former: string[]; wanted: string[] } {
    const wanted = [...now];
    const { added, removed } = this.ids(before, wanted);
    return { former: [...wanted.filter((id) => !added.includes(id)), ...removed], wanted };
  }
}

const present = (ids: Iterable<string>): Record<string, true> =>
  Object.fromEntries([...ids].map((id) => [id, true as const]));
