import type { PushPerson, PushPreview } from "../../../src/core/records/staff_push";
import type { Values } from "../../database/database";
import { refused, ServiceError } from "../../http/errors";
import type { StaffRequest } from "../rights";

/**
 * What one can search by, each with the SQL that asks for `@value`. The help centre explains them under "Who gets a
 * push".
 */
const FIELDS: Record<string, { sql: string; read?: (given: string) => string }> = {
  // 1 for accounts that one can sign in to.
  base__stat_filter_status: {
    sql: `(email IS NOT NULL AND (password_hash IS NOT NULL OR account_type IS NOT NULL
      OR EXISTS (SELECT 1 FROM outside_id WHERE owner_id = person_id))) = CAST(@value AS INTEGER)`,
  },
  // Written back to front, so that the end of a name stands for all that is below it.
  domain: {
    sql: `lower(substr('.' || substr(email, instr(email, '@') + 1), -length(@value))) = @value`,
    read: (given) => `.${Array.from(given).toReversed().join("").toLowerCase()}`,
  },
  role: {
    sql: "EXISTS (SELECT 1 FROM account_role WHERE account_role.person_id = person.person_id AND role = @value)",
  },
  org_id: {
    sql: `(EXISTS (SELECT 1 FROM person_role WHERE person_role.person_id = person.person_id AND scope_id = @value)
      OR EXISTS (SELECT 1 FROM present_member JOIN class USING (class_id)
        WHERE present_member.person_id = person.person_id AND org_id = @value))`,
  },
  language: { sql: "language = @value" },
};

const MOST_FILTERS = 20;
const SAMPLE = 10;

interface Search {
  /** Follows WHERE. */
  sql: string;
  values: Values;
}

/** Only the names above become part of the SQL; what was typed travels as values. */
export function readConstraints(text: string): Search {
  let filters: unknown;
  try {
    filters = JSON.parse(text);
  } catch {
    throw invalid("This isn't JSON.");
  }
  if (!Array.isArray(filters)) throw invalid("This isn't a list.");
  // Nobody means to write to everybody.
  if (!filters.length) throw invalid("Please say who is to get the push.");
  if (filters.length > MOST_FILTERS) throw invalid(`There is room for ${MOST_FILTERS} filters.`);
  const values: Values = {};
  const conditions = filters.map((filter: unknown, index) => {
    const { type, field, value } = (filter ?? {}) as Record<string, unknown>;
    const known = typeof field === "string" && Object.hasOwn(FIELDS, field) ? FIELDS[field] : undefined;
    if (type !== "filter") throw invalid('The "type" of each entry is "filter".');
    if (!known) throw invalid(`The "field" is one of these: ${Object.keys(FIELDS).join(", ")}.`);
    const given = ["string", "number"].includes(typeof value) ? String(value).trim() : "";
    if (!given) throw invalid(`"${String(field)}" needs a value.`);
    values[`value${index}`] = known.read?.(given) ?? given;
    return known.sql.replaceAll("@value", `@value${index}`);
  });
  return { sql: `NOT is_sample AND ${conditions.join(" AND ")}`, values };
}

function invalid(message: string): ServiceError {
  return refused("Invalid Constraints", message);
}

export function previewUsers({ db, parameters }: StaffRequest): PushPreview {
  let search: Search;
  try {
    search = readConstraints(parameters.text("filters_in_json"));
  } catch (error) {
    if (!(error instanceof ServiceError)) throw error;
    return { status: "error", message: error.errorDict.error_message };
  }
  const { sql, values } = search;
  return {
    response: {
      count: db.count(`SELECT count(*) FROM person WHERE ${sql}`, values),
      results: db.all<PushPerson>(
        `SELECT person_id, email, first_name, last_name FROM person WHERE ${sql}
         ORDER BY person_id LIMIT ${SAMPLE}`,
        values,
      ),
    },
  };
}
