/*
 * Holds the administrators typed into a form, checks them and writes them as JSON. AdminRows
 * replaces its array with each change of the list, while the fields of a row are changed in place.
 * The order of FIELDS decides which lack of a row is told first.
 */
import { observable, observableRef } from "mobx";
import { alertThat } from "../../console/alerts/browser_dialogs";
import type { NewAdmin } from "../../core/records/staff_creation";

const FIELDS = [
  ["admin_email", "email"],
  ["admin_first_name", "first name"],
  ["admin_last_name", "last name"],
] as const;

let count = 0;

class AdminRow implements NewAdmin {
  /**
   * Stays with its row when rows above are dropped, which an index would not.
   */
  readonly key = ++count;
  @observable accessor admin_email = "";
  @observable accessor admin_first_name = "";
  @observable accessor admin_last_name = "";

  constructor(admin: Partial<NewAdmin> = {}) {
    Object.assign(this, admin);
  }

  get missing(): string | undefined {
    // An email with a blank first name gives "first name"; a complete row gives undefined.
    return FIELDS.find(([name]) => !this[name].trim())?.[1];
  }

  get isBlank(): boolean {
    return FIELDS.every(([name]) => !this[name].trim());
  }
}

/** Who is to administer a district or a school. Rows without a word in them don't count. */
export class AdminRows {
  @observableRef accessor rows: readonly AdminRow[] = [new AdminRow()];

  /** With nobody, one row waits to be filled. */
  reset(admins: Partial<NewAdmin>[] = []): void {
    this.rows = (admins.length ? admins : [{}]).map((admin) => new AdminRow(admin));
  }

  append = (): void => {
    this.rows = [...this.rows, new AdminRow()];
  };

  dropBlank(): void {
    this.rows = this.rows.filter(({ isBlank }) => !isBlank);
  }

  /** Tells what each row lacks first. */
  areComplete(): boolean {
    for (const [index, { missing }] of this.rows.entries()) {
      if (missing) alertThat(`Admin ${index + 1} ${missing} required`);
    }
    return this.rows.every(({ missing }) => !missing);
  }

  /** A new row only below complete ones. */
  appendToComplete = (): void => {
    // Must be read before blank rows go: an empty list gets a row, but a list of blank rows only
    // becomes empty.
    const wasEmpty = !this.rows.length;
    this.dropBlank();
    if (wasEmpty || (this.rows.length && this.areComplete())) this.append();
  };

  haveAddressWith(parts: readonly string[]): boolean {
    return this.rows.some(({ admin_email }) =>
      parts.some((part) => admin_email.toLowerCase().includes(part.toLowerCase())),
    );
  }

  toText(): string {
    // Picks the fields by name, so the key of a row stays out of the text.
    const admins = this.rows.map((row) =>
      Object.fromEntries(FIELDS.map(([name]) => [name, row[name].trim()])),
    );
    return JSON.stringify({ admins });
  }
}
