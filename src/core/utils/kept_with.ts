/**
 * For what belongs to a record and is shown in several places at once: each name has one, made when it is first asked for. It
 * goes with the record.
 *
 *     const draftOf = keptWith<Draft>();
 *     const draft = draftOf(post, personId, () => new Draft(…));
 */
export function keptWith<Value>(): (subject: object, name: string, make: () => Value) => Value {
  const all = new WeakMap<object, Map<string, Value>>();
  return (subject, name, make) => {
    const own = all.get(subject) ?? new Map<string, Value>();
    all.set(subject, own);
    const value = own.get(name) ?? make();
    own.set(name, value);
    return value;
  };
}
