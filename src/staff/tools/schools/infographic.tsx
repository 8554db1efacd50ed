/*
 * Finds schools by name and has an infographic generated for the one that is picked. The component
 * shows one of three views: a spinner while a request runs, the two links once a picture exists,
 * and otherwise the search form with its results. A search fills the results, a click on one leads
 * through a question to the picture, and the way back clears the name, results and picture
 * together.
 */
import { useState } from "react";
import { get } from "../../../core/api/request";
import type { Infographic as Picture } from "../../../core/records/domains";
import type { SchoolRecord } from "../../../core/records/school";
import { Button } from "../../../design/core/button";
import { CircularProgress } from "../../../design/core/circular_progress";
import { Link } from "../../../design/core/link";
import { MenuItem } from "../../../design/core/menu_item";
import { ask, tell } from "../../../design/dialogs/ask";
import styles from "../../frame/tool.module.css";
import { TextBox, ToolForm, useWait } from "../../frame/tool_form";

/**
 * Both the first number of results shown and the step by which more are added. With 12 found, 5
 * are shown, then 10, then all 12, at which point the button for more goes away.
 */
const PAGE_LENGTH = 5;

type Address = Partial<Pick<SchoolRecord, "street" | "city" | "state" | "country">>;
type FoundSchool = SchoolRecord & { location?: Address };

/**
 * Picks each part by itself, the nested location first and the school's own field if that part is
 * null or undefined. A location with only the city "Oslo" and a school with street "1 Main St",
 * city "Bergen" and country "Norway" give "1 Main St, Oslo, Norway".
 */
function addressOf({ location, ...school }: FoundSchool): string {
  const parts = (["street", "city", "state", "country"] as const).map(
    (part) => location?.[part] ?? school[part],
  );
  // Missing and empty parts are dropped before joining, so no stray commas appear.
  return parts.filter(Boolean).join(", ");
}

export function Infographic() {
  const [name, setName] = useState("");
  // Undefined means that no search has succeeded yet, while an empty array means that one found
  // nothing. Only the latter shows the "no results" line.
  const [found, setFound] = useState<readonly FoundSchool[]>();
  const [shown, setShown] = useState(PAGE_LENGTH);
  const [picture, setPicture] = useState<Picture>();
  const { isBusy, wait } = useWait();

  const search = async () => {
    if (!name.trim()) return tell({ message: "Please enter a school name to search." });
    const params = { school_name: name, show_facebook_results: false };
    const reply = await wait(get<{ school_results: FoundSchool[] }>("/api/school/school_search", params));
    if (!reply) return;
    setFound(reply.school_results);
    // Without this, a new search would open at the length to which the last one had been extended.
    setShown(PAGE_LENGTH);
  };

  const make = async (school: FoundSchool) => {
    if (!(await ask({ message: `Generate School Infographic for ${school.name}` }))) return;
    const { school_record_id } = school;
    // The results stay in state while this runs, so a falsy reply leads back to the same list.
    const reply = await wait(
      get<Picture>("/api/infographic/generate_school_infographic", { school_record_id }),
    );
    if (reply) setPicture(reply);
  };

  // The number shown is left alone here, as the next successful search resets it.
  const startAnew = () => {
    setName("");
    setFound(undefined);
    setPicture(undefined);
  };

  if (isBusy) return <CircularProgress />;
  if (picture) {
    return (
      <>
        <h2>
          <span aria-hidden>☺</span> Infographic <span aria-hidden>☺</span>
        </h2>
        <p className={styles.record}>
          Share Url:{" "}
          <Link href={picture.share_url} target="_blank">
            {picture.share_url}
          </Link>
        </p>
        <p className={styles.record}>
          Download Url:{" "}
          <Link href={picture.download_url} target="_blank">
            {picture.download_url}
          </Link>
        </p>
        <div>
          <Button variant="outlined" onClick={startAnew}>
            Return to Search
          </Button>
        </div>
      </>
    );
  }
  return (
    <>
      <ToolForm button="Search" run={search}>
        <p>Please enter the full name of the school into the search field below.</p>
        <TextBox autoFocus label="Full School Name" value={name} onChange={setName} />
      </ToolForm>
      {found?.length === 0 && <p>Your search returned no results. Please try again.</p>}
      <div>
        {found?.slice(0, shown).map((school) => (
          <MenuItem key={school.school_record_id} onClick={() => void make(school)}>
            <span className={styles.school}>
              <strong dir="auto">{school.name}</strong>
              <span dir="auto">{addressOf(school)}</span>
            </span>
          </MenuItem>
        ))}
        {found && found.length > shown && (
          <MenuItem onClick={() => setShown(shown + PAGE_LENGTH)}>Show More Results</MenuItem>
        )}
      </div>
    </>
  );
}
