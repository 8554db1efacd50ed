/*
 * Draws the panel in which a school is searched for, entered anew or looked at once selected, with
 * a `RecordChoice` as the state behind it. Its `view` picks one of three bodies, and the tabs or
 * the menu change it through `open`. In the search body, typed text and submits go to the choice,
 * `found` comes back from it, and pressing a result calls `choose`. The components here keep no
 * state of their own: the observers read the choice again when it changes.
 */
import { observer } from "mobx-react-lite";
import type { LocatedSchool } from "../../../console/data/school_directory";
import { Show } from "../../../console/elements/show";
import { Button } from "../../../design/core/button";
import { ButtonBase } from "../../../design/core/button_base";
import { Form } from "../../../design/core/form";
import { Link } from "../../../design/core/link";
import { Tab, Tabs } from "../../../design/core/tabs";
import { TextField } from "../../../design/core/text_field";
import { Account } from "../../../design/icons/account";
import { MoreOptionsMenu } from "../../../design/inputs/more_options_menu";
import { ChosenSchool } from "./chosen_school";
import { NewSchool } from "./new_school";
import type { RecordChoice, RecordView, SchoolAddress } from "./record_choice";
import styles from "./record_panel.module.css";

type Props = { choice: RecordChoice };

/**
 * Keyed by the values of `view`, so a further view needs an entry here as well as a tab or menu
 * item that leads to it.
 */
const VIEWS = { schoolSearch: Search, schoolEntry: NewSchool, selectedSchool: ChosenSchool };

/** Finds the school's place in the directory, or describes it for the first time. */
export const RecordPanel = observer(function RecordPanel({ choice }: Props) {
  // Once there is a `current` school on an update, the menu takes the place of the tabs, because
  // only the menu has an entry that leads back to "selectedSchool". `open` is called without its
  // object, so it has to work unbound, as do `search`, `type` and `showMore` below.
  const { view, current, isUpdating, address, open } = choice;
  // The capital matters: JSX would take a lower-case `view` for an HTML tag instead of this
  // component.
  const View = VIEWS[view];
  return (
    <section className={styles.panel} aria-labelledby="school-record">
      <div className={styles.title}>
        <h2 id="school-record">School Record</h2>
        {isUpdating && current && <ViewMenu choice={choice} />}
      </div>
      {address && <CustomerAddress address={address} />}
      {!(isUpdating && current) && (
        <Tabs value={view} aria-label="School Record" onChange={(next: RecordView) => void open(next)}>
          <Tab value="schoolSearch" label="Search Schools" />
          <Tab value="schoolEntry" label="Create New School" />
        </Tabs>
      )}
      <View choice={choice} />
    </section>
  );
});

/**
 * `as const` keeps each name a literal, so `open` accepts it as a view and not as just some
 * string.
 */
const MENU = [
  ["schoolSearch", "Select A Different School"],
  ["selectedSchool", "See Current Selected School"],
  ["schoolEntry", "Create New School"],
] as const;

const ViewMenu = observer(function ViewMenu({ choice: { view, open } }: Props) {
  // The view on screen is left out: from "schoolSearch" the menu offers the selected school and
  // the creation of a new one.
  const others = MENU.filter(([name]) => name !== view);
  return (
    <MoreOptionsMenu
      iconName="Settings"
      ariaLabel="School Record"
      actions={others.map(([name, title]) => ({ title, onClick: () => void open(name) }))}
    />
  );
});

/**
 * Empty parts vanish together with their separators. City "Austin", state "TX" and zip "78701"
 * give "Austin, TX 78701"; without the city the line is "TX 78701", and with none of the three it
 * is empty and is dropped by the last filter. The lines are parted by newlines, so the style of
 * `address` has to preserve white space for them to show as lines.
 */
function CustomerAddress({ address }: { address: SchoolAddress }) {
  const { name, street, city, state, zip, country } = address;
  const place = [state, zip].filter(Boolean).join(" ");
  const lines = [name, street, [city, place].filter(Boolean).join(", "), country];
  return (
    <div>
      <h3>SalesForce Address</h3>
      <address dir="auto" className={styles.address}>
        {lines.filter(Boolean).join("\n")}
      </address>
    </div>
  );
}

/**
 * Needs no observer, as it only hands the choice on. The box and the results observe separately,
 * so a change of `typed` alone doesn't draw the list again.
 */
function Search({ choice }: Props) {
  return (
    <>
      <SearchBox choice={choice} />
      <Results choice={choice} />
    </>
  );
}

const SearchBox = observer(function SearchBox({ choice }: Props) {
  // `found` is undefined until something has been searched for, hence the `?.`; the button is
  // disabled only while a search is loading.
  const { typed, found, type, search } = choice;
  return (
    <Form className={styles.search} onSubmit={search}>
      <TextField
        fullWidth
        aria-label="Full School Name"
        placeholder="Full School Name"
        autoComplete="off"
        value={typed}
        onChange={({ target }) => type(target.value)}
      />
      <Button type="submit" variant="outlined" disabled={found?.isLoading}>
        Search
      </Button>
    </Form>
  );
});

const Results = observer(function Results({ choice }: Props) {
  // With 25 schools and a `shownCount` of 10, the first 10 are drawn along with the link; once the
  // count reaches 25 the link goes away. A count beyond the length does no harm to `slice`.
  const { found, shownCount, showMore } = choice;
  // Before the first search nothing is drawn, which keeps that state apart from a search that
  // found no schools.
  if (!found) return null;
  return (
    <Show loaded={found} empty={<p>- No Schools Found -</p>}>
      {(schools) => (
        <>
          <ul className={styles.results}>
            {schools.slice(0, shownCount).map((school) => (
              <Result key={school.school_record_id} choice={choice} school={school} />
            ))}
          </ul>
          {schools.length > shownCount && <Link onClick={showMore}>Show More Results</Link>}
        </>
      )}
    </Show>
  );
});

const Result = observer(function Result({ choice, school }: Props & { school: LocatedSchool }) {
  // A school without `email_domains` gets an empty list, so the line of domains is left out.
  const { school_record_id, name, street, city, state, country, email_domains = [], teacher_count } = school;
  return (
    <li>
      <ButtonBase
        className={styles.result}
        aria-pressed={choice.chosenId === school_record_id}
        onClick={() => choice.choose(school)}
      >
        <span className={styles.words} dir="auto">
          <strong>{name}</strong>
          <span>{[street, city, state, country].filter(Boolean).join(", ")}</span>
          {email_domains.length > 0 && <small>{email_domains.join(", ")}</small>}
        </span>
        <span className={styles.count}>
          <Account size={20} title="Teachers" />
          {teacher_count}
        </span>
      </ButtonBase>
    </li>
  );
});
