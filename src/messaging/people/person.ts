/*
 * Describes a person of whom only the id and the name are certain; the relations are optional
 * because each selection asks for different ones.
 */
import type { Person } from "../graphql/records";
import type { RelatedClass, RelatedPerson } from "./relationships";

/** Somebody with as much as was asked about them. */
export interface KnownPerson extends Person, RelatedPerson {
  id: string;
  displayName: string;
  orgTeachesOrgs?: RelatedPerson["orgAdminOrgs"];
  orgFamilyOrgs?: RelatedPerson["orgAdminOrgs"];
  studentActiveOrgs?: RelatedPerson["orgAdminOrgs"];
  teaches?: readonly (RelatedClass & { studentIds?: readonly string[]; teachers?: readonly KnownPerson[] })[];
  parents?: readonly KnownPerson[];
  children?: readonly KnownPerson[];
}
