/*
 * Draws the dialog in which a teacher views, finds or adds their school. One SchoolChoice is made
 * per opening and handed to PagedDialog together with PAGES, which gives each page its title, body
 * and way back. The bodies read the model and call its methods, while loading, saving and the
 * change of pages stay in the model. After a choice or a creation the model returns to the view
 * page, whose words and buttons depend on whether the school is proposed, fixed or missing.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { accountSession } from "../../console/account/account_session";
import { schoolDirectory, type LocatedSchool } from "../../console/data/school_directory";
import { CountryPicker } from "../../console/elements/country_picker";
import { RegionPicker } from "../../console/elements/region_picker";
import { Show } from "../../console/elements/show";
import { CheckButton } from "../../console/elements/square_buttons";
import { PagedDialog, Waiting, type DialogPage } from "../../console/paged_dialog/paged_dialog";
import type { SchoolRecord } from "../../core/records/school";
import { Button } from "../../design/core/button";
import { Form } from "../../design/core/form";
import { Link } from "../../design/core/link";
import { TextField } from "../../design/core/text_field";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { School } from "../../design/icons/school";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { t } from "../../strings";
import { describeAmbassadors, describeTeachers, type PeopleLine } from "./colleagues";
import { SchoolChoice, type SchoolChoiceOptions, type SchoolPage } from "./school_choice";
import styles from "./school_choice.module.css";

type Props = { model: SchoolChoice };

const { MAX_DISPLAYED_TEACHER_COUNT: MOST } = schoolDirectory;

/**
 * A record without a sample list gives an empty array, so the lines below name nobody.
 */
const namesOf = (people: SchoolRecord["sample_teachers"]) =>
  people?.objects.map(({ display_name }) => display_name) ?? [];

/**
 * A proposed school can be confirmed or swapped for another through the search, and the teacher's
 * own can be changed. A fixed one gets neither the confirming nor the changing button, though a
 * proposal keeps its search link even then. Without a school, the search is all there is to press.
 */
const OwnSchool = observer(function OwnSchool({ model }: Props) {
  const { school, details, isProposed, isFixed, otherSchools, isBusy } = model;
  const openSearch = () => model.open("school_search");
  const place = isProposed ? "this" : "your";
  // Details without a school occur when the dialog was opened by an id alone. A known record is
  // shown at once, while its details are still loading.
  if (!school && details) {
    // As long as there is no error, the load counts as still running.
    if (!details.error) return <Waiting />;
    return (
      <p className={styles.page}>The school could not be loaded. Please close the window and try again.</p>
    );
  }
  return (
    <div className={styles.page}>
      <img src={IMAGE_PATHS.EMPTY_STATES.school_directory} alt="" className={styles.picture} />
      {school ? (
        <>
          <h3>{school.name}</h3>
          <p>{schoolDirectory.locationStringForSchool(school, school.normalized_country)}</p>
          <Colleagues line={describeAmbassadors(namesOf(school.sample_ambassadors), place)} />
          <Colleagues line={describeTeachers(school.teacher_count, namesOf(school.sample_teachers), place)} />
          {otherSchools.length > 0 && (
            <p>You also teach at: {t("common:truncatedList", { list: otherSchools, max: 3 })}</p>
          )}
        </>
      ) : (
        <p>Select your school to connect with local teachers and get schoolwide features.</p>
      )}
      {school && isProposed && !isFixed && (
        <Button variant="contained" disabled={isBusy} onClick={() => void model.choose(school)}>
          That&apos;s My School!
        </Button>
      )}
      {school && isProposed && (
        <p>
          Not it? <Link onClick={openSearch}>Find your school.</Link>
        </p>
      )}
      {!school && (
        <Button variant="contained" onClick={openSearch}>
          Find Your School
        </Button>
      )}
      {school && !isProposed && !isFixed && (
        <Button variant="outlined" onClick={openSearch}>
          Change School
        </Button>
      )}
    </div>
  );
});

function Colleagues({ line }: { line: PeopleLine | undefined }) {
  // The builders give undefined when there is nobody to tell of, and then no empty paragraph is
  // left behind.
  if (!line) return null;
  return (
    <p>
      {line.before}
      <strong>{line.names}</strong>
      {line.after}
    </p>
  );
}

/**
 * Shows the suggestions or, after a submit, the results; typing alone changes neither. The link
 * for adding a school appears once a search has been answered, whether or not it found something.
 */
const Search = observer(function Search({ model }: Props) {
  // type and search are arrow functions on the model, so they keep their this when taken out of
  // it.
  const { typed, type, search, found, suggestions } = model;
  return (
    <div className={styles.page}>
      <Form onSubmit={search}>
        <TextField
          fullWidth
          autoFocus
          type="search"
          aria-label="Enter your school name"
          placeholder="Enter your school name"
          helperText="e.g. “Washington Elementary San Francisco”"
          value={typed}
          onChange={({ target }) => type(target.value)}
        />
      </Form>
      <Show loaded={found ?? suggestions} waiting={<Waiting />}>
        {(schools) => (
          <>
            {!found && schools.length > 0 && <h4>SUGGESTIONS</h4>}
            <ul className={styles.schools}>
              {schools.map((school) => (
                <SchoolRow key={school.school_record_id} model={model} school={school} />
              ))}
            </ul>
            {found && (
              <p>
                {schools.length ? "My school isn't listed." : "No schools found."}{" "}
                <Link onClick={() => model.open("create_school")}>Add my school</Link>
              </p>
            )}
          </>
        )}
      </Show>
    </div>
  );
});

/**
 * isBusy belongs to the model, not to the row: while it is set, the buttons of all rows are
 * disabled, so a second school can't be chosen on top of the first.
 */
const SchoolRow = observer(function SchoolRow({ model, school }: Props & { school: LocatedSchool }) {
  const { name, location, teacher_count } = school;
  // Below the directory's maximum the number is exact; from there on it reads as the maximum with
  // a plus.
  const count = teacher_count < MOST ? teacher_count : `${MOST}+`;
  return (
    <li>
      <School />
      <div>
        <strong>{name}</strong>
        <span>{location}</span>
        {teacher_count > 0 && (
          <small>{teacher_count === 1 ? "1 teacher" : `${count} teachers`} using Kivora</small>
        )}
      </div>
      <Button
        variant="outlined"
        className={styles.choose}
        aria-label={`Choose ${name}`}
        disabled={model.isBusy}
        onClick={() => void model.choose(school)}
      >
        Choose
      </Button>
    </li>
  );
});

/**
 * The fields write straight into the model, so what was entered is still there after a step back
 * to the search. The country goes through chooseCountry instead of an assignment because the
 * region has to be dropped with it. Submitting the form calls the same create as the end button.
 */
const NewSchool = observer(function NewSchool({ model }: Props) {
  const { name, city, region, country, chooseCountry } = model;
  return (
    <Form className={styles.page} onSubmit={() => model.create()}>
      <p>Enter Your School&apos;s Information</p>
      <TextField
        fullWidth
        autoFocus
        aria-label="School Name"
        placeholder="School Name"
        maxLength={200}
        value={name}
        onChange={({ target }) => (model.name = target.value)}
      />
      <TextField
        fullWidth
        aria-label="City"
        placeholder="City"
        maxLength={40}
        value={city}
        onChange={({ target }) => (model.city = target.value)}
      />
      <RegionPicker
        countryCode={country?.code}
        selectedRegion={region?.name}
        onSelect={(chosen) => (model.region = chosen)}
      />
      <CountryPicker selectedCountry={country?.name} onSelect={chooseCountry} />
    </Form>
  );
});

function titleOf({ school, isProposed }: SchoolChoice): string {
  if (!school) return isProposed ? "Is This Your School?" : "Connect To Your School";
  // Goes by the orgs in which the teacher teaches, not by the school on show: two of them make it
  // "Your Schools".
  return accountSession.teachesOrgs.length > 1 ? "Your Schools" : "Your School";
}

/**
 * The way back runs from adding a school to the search, and from there to the view page. isFirst
 * is true on the page with which the dialog was opened, which sets it apart from one reached
 * through another page.
 */
const PAGES: Record<SchoolPage, DialogPage<SchoolChoice>> = {
  view_school: { title: titleOf, Body: OwnSchool },
  school_search: {
    title: "Find Your School",
    Body: Search,
    back: (model) => model.returnTo("view_school"),
    isFirst: ({ firstPage }) => firstPage === "school_search",
  },
  create_school: {
    title: "Add Your School",
    Body: NewSchool,
    back: (model) => model.returnTo("school_search"),
    isFirst: ({ firstPage }) => firstPage === "create_school",
    EndButton: observer(({ model }: Props) => (
      // A press while something is missing tells what.
      <CheckButton
        aria-disabled={!model.isComplete}
        disabled={model.isBusy}
        onClick={() => void model.create()}
      />
    )),
  },
};

interface SchoolChoiceDialogProps {
  dialog: OpenDialog<SchoolRecord | null>;
  options: SchoolChoiceOptions;
}

export default function SchoolChoiceDialog({ dialog, options }: SchoolChoiceDialogProps) {
  // The initializer runs once per mount. A model built in the render body would lose the typed
  // words and the loaded schools with each render.
  const [model] = useState(() => new SchoolChoice(dialog, options));
  return <PagedDialog model={model} pages={PAGES} />;
}
