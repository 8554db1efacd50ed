/*
 * Looks up one person in a district and shows the account together with its schools. The form
 * keeps the typed text apart from the look-up, so the last result stays on the page while a new
 * text is typed. The find function is handed down through the result to the lists of each school,
 * where a click on a person starts the next look-up.
 */
import { observer } from "mobx-react-lite";
import { useState, type ReactNode } from "react";
import { errorWords } from "../../console/alerts/or_tell";
import { get } from "../../core/api/request";
import type { LookedUpSchool, LookedUpUser } from "../../core/records/district";
import { Loaded } from "../../core/store/loaded";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { Form } from "../../design/core/form";
import { IconButton } from "../../design/core/icon_button";
import { Link } from "../../design/core/link";
import { TextField } from "../../design/core/text_field";
import { Close } from "../../design/icons/close";
import { t } from "../../strings";
import styles from "./district.module.css";

interface UserLookupProps {
  districtId: string;
  /** "Clever" or "ClassLink". */
  provider?: string;
}

/** Finds somebody in the district, by all of an address or id. */
export const UserLookupForm = observer(function UserLookupForm({ districtId, provider }: UserLookupProps) {
  // Typing or clearing changes only this text. The result below stays until the next look-up.
  const [query, setQuery] = useState("");
  const [found, setFound] = useState<Loaded<{ user: LookedUpUser }>>();
  // Runs on submit with the typed text, and from a result with a person's id. In the second case
  // the id is put in the field too, so the field shows what was asked.
  const find = (wanted: string) => {
    setQuery(wanted);
    const params = { district_id: districtId, query: wanted };
    // Each look-up gets a Loaded of its own, so a late answer to an earlier one lands in an object
    // that is no longer drawn. An empty query asks nothing and takes the last result away.
    setFound(wanted ? new Loaded(() => get("/api/district/look_up_user", params)) : undefined);
  };
  // The message is preferred and the title stands in for it. Without an error both are undefined,
  // and no alert is drawn.
  const { error_message, error_title } = found?.error ? errorWords(found.error) : {};
  const error = error_message ?? error_title;
  // With "Clever" as provider, ", Clever ID," comes between the two translated parts. Without a
  // provider there is just a space.
  const label = `${t("districtUserLookup:searchByEmail")}${provider ? `, ${provider} ID,` : ""} ${t("districtUserLookup:orId")}`;
  return (
    <Form className={styles.found} onSubmit={() => find(query)}>
      <TextField
        fullWidth
        aria-label={label}
        placeholder={label}
        value={query}
        onChange={({ target }) => setQuery(target.value)}
        endAdornment={
          query && (
            <IconButton size="small" aria-label="Clear" onClick={() => setQuery("")}>
              <Close size={16} />
            </IconButton>
          )
        }
      />
      <Button
        type="submit"
        fullWidth
        variant="contained"
        testId=":look-up-user-button"
        aria-label={`Look Up User: ${t("districtUserLookup:searchPeople")}`}
        instrument="clickedDistrictSearchPeople"
        disabled={found?.isLoading}
      >
        {t("districtUserLookup:searchPeople")}
      </Button>
      {error && (
        <p role="alert" className={styles.error}>
          {error}
        </p>
      )}
      {found?.isLoading && <CircularProgress aria-label="Loading" />}
      {found?.value && <FoundUser user={found.value.user} find={find} />}
    </Form>
  );
});

/**
 * The key is pieced together at run time, so the listed names are what lets the compiler catch a
 * wrong one.
 */
const row = (name: "name" | "email" | "kivoraId" | "cleverId" | "classlinkId" | "role") =>
  t(`districtUserLookup:responseRowItems.${name}`);

function Line({ label, children }: { label: string; children: ReactNode }) {
  return (
    <p>
      <strong>{label}:</strong> {children}
    </p>
  );
}

function FoundUser({ user, find }: { user: LookedUpUser; find: (personId: string) => void }) {
  const { is_district_admin, clever_ids, classlink_ids, schools } = user;
  // A district admin gets a line for the role and none about activity; for others it is the other
  // way round. Clever and ClassLink ids are lists, joined with commas, and an empty list gets no
  // line. An empty last_seen_time is replaced by words for no recent login.
  return (
    <>
      {is_district_admin && <Line label={row("role")}>{t("districtUserLookup:districtAdmin")}</Line>}
      <Line label={row("name")}>{user.display_name}</Line>
      <Line label={row("email")}>{user.email}</Line>
      <Line label={row("kivoraId")}>{user.person_id}</Line>
      {clever_ids.length > 0 && <Line label={row("cleverId")}>{clever_ids.join(", ")}</Line>}
      {classlink_ids.length > 0 && <Line label={row("classlinkId")}>{classlink_ids.join(", ")}</Line>}
      {!is_district_admin && (
        <>
          <Line label={t("districtUserLookup:responseRowItems.lastActiveDate")}>
            {user.last_seen_time || t("districtUserLookup:noLoginInLast28days")}
          </Line>
          <Line label={t("districtUserLookup:responseRowItems.daysLastActive")}>
            {user.num_times_seen_28d}
          </Line>
        </>
      )}
      {schools.map((school) => (
        <FoundSchool key={school.id} school={school} find={find} />
      ))}
    </>
  );
}

/**
 * Leads from a field of the school to the string key of its heading. The order here is the order
 * on the page, and "as const" keeps the exact names for the typed key.
 */
const LISTS = {
  teaches: "teachesClasses",
  attends: "attendsClasses",
  children: "familyOfStudents",
  families: "connectedFamily",
} as const;

function FoundSchool({ school, find }: { school: LookedUpSchool; find: (personId: string) => void }) {
  const { id, name, roles, student_id } = school;
  return (
    <section>
      <Line label={t("districtUserLookup:school")}>
        <Link href={`#/org/${encodeURIComponent(id)}`}>{name}</Link>
      </Line>
      <p>School Roles: {roles.join(", ")}</p>
      {student_id && <Line label={t("districtUserLookup:studentId")}>{student_id}</Line>}
      {(Object.keys(LISTS) as (keyof typeof LISTS)[]).map((list) => {
        const entries = school[list];
        // A list that isn't there is left out with its heading. An empty one still gets the
        // heading.
        if (!entries) return null;
        // Classes have a page to link to. The entries of the other two lists are people, whose id
        // becomes the next query.
        const isOfClasses = list === "teaches" || list === "attends";
        return (
          <div key={list}>
            {t(`districtUserLookup:schoolInfoListItems.${LISTS[list]}`)}:
            <ul>
              {entries.map((entry) => (
                <li key={entry.id}>
                  {isOfClasses ? (
                    <Link href={`#/class/${encodeURIComponent(entry.id)}`}>{entry.name}</Link>
                  ) : (
                    <Link onClick={() => find(entry.id)}>{entry.name}</Link>
                  )}
                </li>
              ))}
            </ul>
          </div>
        );
      })}
    </section>
  );
}
