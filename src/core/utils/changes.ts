export interface ChangedIds {
  added: string[];
  removed: string[];
}

/** What is no longer as it was: what isn't there any more comes as undefined. Blanks around a text say nothing. */
export function changedFields<Fields extends object>(before: Partial<Fields>, now: Fields): Partial<Fields> {
  const names = Object.keys({ ...before, ...now }) as (keyof Fields)[];
  const changed = names.filter((name) => said(before[name]) !== said(now[name]));
  return Object.fromEntries(changed.map((name) => [name, now[name]])) as Partial<Fields>;
}

const said = (value: unknown): unknown => (typeof value === "string" ? value.trim() : value);

export function changedIds(before: Iterable<string>, now: Iterable<string>): ChangedIds {
  const [former, wanted] = [new Set(before), new Set(now)];
  return {
    added: [...wanted].filter((id) => !former.has(id)),
    removed: [...former].filter((id) => !wanted.has(id)),
  };
}
