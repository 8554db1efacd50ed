/**
 * Holds the fixed accounts of the played sign-in providers, listed by provider. The lists are
 * written as short rows, which one function turns into records while the module loads.
 */
export type Provider = "google" | "clever" | "classlink";

export interface OutsideAccount {
  /** What the provider calls the person. */
  id: string;
  email: string;
  firstName: string;
  lastName: string;
  what: string;
}

/** Who can sign in at the played providers. Google also takes any other address that is typed there. */
export const OUTSIDE_ACCOUNTS: Record<Provider, OutsideAccount[]> = {
  google: [
    ["google-priya", "teacher@kivora.test", "Priya", "Raghunathan", "has an account at Kivora"],
    ["google-mateo", "student@kivora.test", "Mateo", "Herrera", "has an account at Kivora"],
    ["google-nadia", "nadia@school.test", "Nadia", "Petrova", "new to Kivora"],
  ].map(outsideAccount),
  clever: [
    ["clever-lena", "lena@school.test", "Lena", "Hoffmann", "teacher"],
    ["clever-theo", "theo@school.test", "Theo", "Martin", "student"],
    ["clever-stranger", "stranger@elsewhere.test", "Sam", "Stranger", "of a school that Kivora doesn't know"],
  ].map(outsideAccount),
  classlink: [
    ["classlink-omar", "omar@school.test", "Omar", "Haddad", "teacher"],
    ["classlink-mia", "mia@school.test", "Mia", "Kowalski", "student"],
  ].map(outsideAccount),
};

/**
 * The order of a row's entries matters, and the exclamation marks only quiet the type checker: a
 * row that is too short would leave fields undefined. It has to stay a function declaration, as
 * the table above calls it before this line is reached.
 */
function outsideAccount([id, email, firstName, lastName, what]: string[]): OutsideAccount {
  return { id: id!, email: email!, firstName: firstName!, lastName: lastName!, what: what! };
}
