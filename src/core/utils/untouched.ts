/** What to renew in a form whose record has changed meanwhile: all that nobody has touched. */
export function untouched<Fields extends object>(
  typed: Fields,
  before: Fields,
  newest: Fields,
): Partial<Fields> {
  const names = (Object.keys(newest) as (keyof Fields)[]).filter((name) => typed[name] === before[name]);
  return Object.fromEntries(names.map((name) => [name, newest[name]])) as Partial<Fields>;
}
