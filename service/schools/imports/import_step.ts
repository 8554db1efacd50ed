/** In memory the password as it was typed. Only its hash is ever written. */
interface WithPassword {
  password?: string;
  password_hash?: string;
}

export interface NewPerson extends WithPassword {
  person_id: string;
  first_name: string;
  last_name: string;
  email?: string;
  org_person_id?: string;
}

/**
 * What an import does, one record at a time. New people come first: only there can somebody else have been faster, and
 * they are easily taken back.
 */
export type Step =
  | ({ type: "teacher" | "student" } & NewPerson)
  | {
      type: "class";
      class_id: string;
      class_name: string;
      settings: object;
      teachers: string[];
      students: string[];
    }
  /** A teacher who has an account already. */
  | { type: "joins"; person_id: string; bringsClasses: boolean }
  | ({ type: "changes"; person_id: string; org_person_id?: string; email?: string } & WithPassword)
  /** Students who are in no class now. The file names students by their IDs, or else by their addresses. */
  | { type: "archive"; byAddress?: boolean }
  | { type: "mail"; person_id: string; classNames: string[] };
