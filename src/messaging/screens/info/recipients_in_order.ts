/*
 * Sorts people and class rows apart and joins them, people first. Neither list passed in is
 * changed.
 */
import type { GroupRecipient, PersonRecipient } from "../recipients/recipients";

/** The reader, then the owners and the others by name, then each role of each class. */
export function recipientsInOrder(
  people: readonly PersonRecipient[],
  groups: readonly GroupRecipient[],
  ownId: string,
): (PersonRecipient | GroupRecipient)[] {
  const isOwn = ({ id }: PersonRecipient) => id === ownId;
  // Each comparison counts only if the one before gives 0: own row, then owner, then name. An
  // owner against another person gives 0 - 1 = -1 and so comes first.
  const byName = people.toSorted(
    (one, other) =>
      Number(isOwn(other)) - Number(isOwn(one)) ||
      Number(other.isOwner) - Number(one.isOwner) ||
      one.displayName.localeCompare(other.displayName),
  );
  const labelOf = ({ roles, className = "" }: GroupRecipient) => `${roles[0]} ${className}`;
  // A class with two roles becomes two copies with one role each, and a class without roles yields
  // no row.
  const byRole = groups
    .flatMap((group) => group.roles.map((role) => ({ ...group, roles: [role] })))
    .sort((one, other) => labelOf(one).localeCompare(labelOf(other)));
  return [...byName, ...byRole];
}
