/*
 * Draws the page that the controller's `page` names: the outcome of the mail's link when there is
 * none, else one of the steps in a table. The steps keep no state of their own. Their fields show
 * the controller's observable values and write each change back, their forms submit to its
 * methods, and their links change the page in the address through `goTo`. While the controller is
 * loading, the waiting page takes the place of the step.
 */
import { observer } from "mobx-react-lite";
import { HELP_CENTER_URLS } from "../../console/constants/links";
import type { LocatedSchool } from "../../console/data/school_directory";
import { schoolDirectory } from "../../console/data/school_directory";
import { CountryPicker } from "../../console/elements/country_picker";
import { RegionPicker } from "../../console/elements/region_picker";
import { SubmitButton } from "../../console/elements/submit_button";
import { defineScreen } from "../../console/screen";
import { Button } from "../../design/core/button";
import { Form } from "../../design/core/form";
import { Link } from "../../design/core/link";
import { List, ListItem, ListItemText, ListSubheader } from "../../design/core/list";
import { TextField } from "../../design/core/text_field";
import { FormPage, formPageStyles, FormPageWaiting } from "../shared/form_page";
import { Linked } from "../shared/linked";
import { linkedPageFrame } from "../shared/linked_page";
import { EmailVerificationController } from "./email_verification_controller";
import styles from "./email_verification_screen.module.css";

/** Who finds more is asked for the region. */
const SIZE_LIMIT = 10;

type Props = { controller: EmailVerificationController };

/**
 * Runs as the module loads, before the steps are reached below. That works because function
 * declarations are hoisted; as constants they would throw here. Each page name of the controller
 * needs an entry. `Verified` does without an observer, since it reads only a readonly field that
 * doesn't change.
 */
const STEPS = {
  schoolSearch: observer(SchoolSearch),
  newSchool: observer(NewSchool),
  notAtSchool: observer(NotAtSchool),
  verified: Verified,
};

export default defineScreen(
  EmailVerificationController,
  observer(function EmailVerificationScreen({ controller }) {
    const { confirmation, isLoading, page } = controller;
    // The controller creates `confirmation` exactly when it has no page, so the assertion below
    // holds in this branch. If no sign-in is needed, the content is `false` and renders nothing,
    // while the controller is already moving on to the next page.
    if (!page) {
      return (
        <FormPage>
          <Linked
            loaded={confirmation!}
            ended={`A new password confirms your address, too: please choose "Forgot Password?" on the sign-in page.`}
          >
            {({ needs_sign_in }) => needs_sign_in && <SignInFirst controller={controller} />}
          </Linked>
        </FormPage>
      );
    }
    // Takes the step off the screen during a request, so its form can't be sent twice. What was
    // typed survives, because it lives in the controller and not in the fields.
    if (isLoading) return <FormPageWaiting />;
    const Step = STEPS[page];
    return <Step controller={controller} />;
  }),
  {
    // Receives the controller, so title and messages follow its fields. The common frame is spread
    // first, and the page's own setting is added to it.
    frame: ({ ambassadorEmailVerification, page }) => ({
      ...linkedPageFrame(
        ambassadorEmailVerification
          ? "Kivora Ambassador Application - Account Verification"
          : "Account Verification",
      ),
      // Only the page's own button leads on.
      hidesMessages: page === "verified",
    }),
  },
);

function SchoolSearch({ controller }: Props) {
  const { schoolSuggestions, schoolsByRank, searchName } = controller;
  // Suggestions stand in only while there has been no search, as null. An empty result is not
  // null, so `??` keeps it, and "No Results Found" isn't mixed with suggestions.
  const found = schoolsByRank ?? schoolSuggestions;
  // At most ten rows are drawn: 25 results show the first 10 and the hint to narrow the search,
  // while exactly 10 show no hint. Adding a school is offered only after a search, as the last row
  // or, without results, as a link. That link then takes the place of the one for people outside
  // of schools.
  return (
    <FormPage>
      <p>
        To finish verifying your account, please add your school.{" "}
        <Link href={HELP_CENTER_URLS.troubleSigningIn} target="_blank" aria-label="Help">
          [?]
        </Link>
      </p>
      <Form className={styles.search} onSubmit={controller.search}>
        <TextField
          fullWidth
          autoFocus
          placeholder="Full School Name"
          aria-label="Full School Name"
          value={searchName}
          onChange={({ target }) => (controller.searchName = target.value)}
        />
        <Button type="submit" variant="contained">
          Search
        </Button>
      </Form>
      {schoolsByRank && schoolsByRank.length > SIZE_LIMIT && (
        <p className={formPageStyles.small}>
          Your search returned a high number of results. Please include your state abbreviation or region in
          the search to narrow search results.
        </p>
      )}
      {found.length > 0 && (
        <List className={styles.schools}>
          {!schoolsByRank && <ListSubheader>SUGGESTIONS</ListSubheader>}
          {found.slice(0, SIZE_LIMIT).map((school) => (
            <SchoolRow key={school.school_record_id} school={school} onChoose={controller.chooseSchool} />
          ))}
          {schoolsByRank && (
            <ListItem onClick={() => controller.goTo("newSchool")}>
              My school isn't listed. Add school.
            </ListItem>
          )}
        </List>
      )}
      {schoolsByRank?.length === 0 ? (
        <>
          <p>-- No Results Found --</p>
          <Link className={formPageStyles.link} onClick={() => controller.goTo("newSchool")}>
            Add a New School
          </Link>
        </>
      ) : (
        <Link className={formPageStyles.link} onClick={() => controller.goTo("notAtSchool")}>
          I don't work at a school.
        </Link>
      )}
    </FormPage>
  );
}

/**
 * Only the button chooses; a click elsewhere on the row does nothing. The school goes back whole,
 * since the controller needs its record id as well as its name.
 */
function SchoolRow({
  school,
  onChoose,
}: {
  school: LocatedSchool;
  onChoose: (school: LocatedSchool) => void;
}) {
  const { name, location, teacher_count } = school;
  return (
    <ListItem
      secondaryAction={
        <Button variant="outlined" color="primary" size="small" onClick={() => onChoose(school)}>
          Choose
        </Button>
      }
    >
      <ListItemText
        primary={name}
        secondary={
          <>
            {location && <span className={styles.location}>{location}</span>}
            {countTeachers(teacher_count)}
          </>
        }
      />
    </ListItem>
  );
}

/**
 * Counts from the limit upwards are shown as the limit with a plus. If it were 50, then 49 would
 * give "49 teachers using Kivora", and both 50 and 200 "50+ teachers using Kivora". Below 1 the
 * text is empty, so a school without teachers doesn't advertise a zero.
 */
function countTeachers(count: number): string {
  const most = schoolDirectory.MAX_DISPLAYED_TEACHER_COUNT;
  if (count < 1) return "";
  if (count === 1) return "1 teacher using Kivora";
  return count < most ? `${count} teachers using Kivora` : `${most}+ teachers using Kivora`;
}

function NewSchool({ controller }: Props) {
  // `country` may already be the guess, so the picker can start out filled. The region picker gets
  // the country's code but shows names, and choosing another country empties the region. Missing
  // fields aren't checked here: `addSchool` refuses them with a message.
  const { country, enteredData, region } = controller;
  return (
    <FormPage>
      <p>To add a new school, please enter the following information:</p>
      <Form className={formPageStyles.form} onSubmit={controller.addSchool}>
        <TextField
          fullWidth
          autoFocus
          label="Full School Name"
          maxLength={200}
          value={enteredData.name}
          onChange={({ target }) => controller.enter({ name: target.value })}
        />
        <TextField
          fullWidth
          label="City"
          maxLength={40}
          value={enteredData.city}
          onChange={({ target }) => controller.enter({ city: target.value })}
        />
        <RegionPicker
          countryCode={country?.code}
          selectedRegion={region?.name}
          onSelect={controller.chooseRegion}
        />
        <CountryPicker selectedCountry={country?.name} onSelect={controller.chooseCountry} />
        <SubmitButton>Add School</SubmitButton>
      </Form>
      <Link className={formPageStyles.link} onClick={() => controller.goTo("schoolSearch")}>
        Try Searching Again
      </Link>
    </FormPage>
  );
}

function NotAtSchool({ controller }: Props) {
  // The country comes from the same getter as for a new school, the guess included. A blank job or
  // organization is turned down by `finish` when the form is sent, not by the fields.
  const { country, enteredData } = controller;
  return (
    <FormPage>
      <p>Almost done! Please tell us a little bit more about yourself:</p>
      <Form className={formPageStyles.form} onSubmit={controller.finish}>
        <TextField
          fullWidth
          autoFocus
          label="Job Role"
          value={enteredData.jobRole}
          onChange={({ target }) => controller.enter({ jobRole: target.value })}
        />
        <TextField
          fullWidth
          label="Organization Name"
          value={enteredData.orgName}
          onChange={({ target }) => controller.enter({ orgName: target.value })}
        />
        <CountryPicker selectedCountry={country?.name} onSelect={controller.chooseCountry} />
        <SubmitButton>Finish</SubmitButton>
      </Form>
      <Link className={formPageStyles.link} onClick={() => controller.goTo("schoolSearch")}>
        Go back to school search
      </Link>
    </FormPage>
  );
}

/**
 * Shown in place of a step when the reply to the mail's token asks for the owner. The button leads
 * to adding an account, and from there back to this address.
 */
function SignInFirst({ controller }: Props) {
  return (
    <>
      <h1>Please sign in to verify your account</h1>
      <Button variant="contained" size="large" onClick={controller.signIn}>
        Sign In
      </Button>
    </>
  );
}

/**
 * The button has to call `leave`, which opens the guard first. A plain link to another path would
 * be held back by it.
 */
function Verified({ controller }: Props) {
  const { ambassadorEmailVerification } = controller;
  return (
    <FormPage title="Thank you! Your account is now verified.">
      <Button variant="contained" size="large" onClick={controller.leave}>
        {ambassadorEmailVerification ? "Resume Ambassador Application" : "Go to Kivora"}
      </Button>
      {ambassadorEmailVerification && <p>You can close other open application tabs.</p>}
    </FormPage>
  );
}
