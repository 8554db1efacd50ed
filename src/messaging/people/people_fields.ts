/** What tells how somebody relates to the signed-in person. */
const RELATIONS = `
  attendsIds attends { ...BasicClassFieldsFragment org }
  teachesIds teaches { ...BasicClassFieldsFragment org studentIds }
  children { ...BasicPersonFieldsFragment attends { ...BasicClassFieldsFragment org } } childrenAttendsIds
  orgAdminOrgs { ...BasicOrgFieldsFragment } orgAdminOrgIds
  orgFamilyOrgs { ...BasicOrgFieldsFragment } orgFamilyOrgIds
  orgTeachesOrgs { ...BasicOrgFieldsFragment } orgTeachesOrgIds
  studentActiveOrgs { ...BasicOrgFieldsFragment } studentActiveOrgIds`;

/**
 * Has no parents, so for somebody known only from the suggestions the rights are still asked for
 * separately.
 */
export const SUGGESTED_PERSON = `...BasicPersonFieldsFragment canBlockUser canMessageUserForType ${RELATIONS}`;

export const PERSON_RIGHTS = "id canMessageUserForType parents { id canMessageUserForType }";

/**
 * The parents let rightsWith answer from this record without another query.
 */
export const WHOLE_PERSON = `${SUGGESTED_PERSON} parents { id canMessageUserForType }`;

/**
 * Hits and those who belong to them are asked for with the same fields, because both end up as
 * rows of one list.
 */
export const FOUND_PERSON = "...BasicPersonFieldsFragment canMessageUserForType";

/** Who belongs to somebody whom a search found. */
export const RELATED_PEOPLE = `
  parents { ${FOUND_PERSON} }
  children { ${FOUND_PERSON} parents { ${FOUND_PERSON} } }
  teaches { org teachers { ${FOUND_PERSON} } }`;
