/*
 * Draws the Ambassador application, one page at a time. `controller.page` picks a component from
 * `PAGES`, and that component gets the same controller. The pages here keep no state of their own:
 * they read the controller's fields and hand clicks and submits back to its methods. A different
 * page therefore appears only when `controller.page` changes, which redraws the observing screen.
 */
import { observer } from "mobx-react-lite";
import { SubmitButton } from "../../console/elements/submit_button";
import { defineScreen } from "../../console/screen";
import { Button } from "../../design/core/button";
import { Form } from "../../design/core/form";
import { Link } from "../../design/core/link";
import { Select } from "../../design/core/select";
import { dayjs } from "../../strings";
import { FormPage, formPageStyles as styles, FormPageWaiting } from "../shared/form_page";
import { linkedPageFrame } from "../shared/linked_page";
import { ROLES } from "./application_answers";
import { AmbassadorApplicationController } from "./application_controller";
import { SecondPart } from "./second_part";

interface Props {
  controller: AmbassadorApplicationController;
}

/**
 * Takes Unix seconds, not milliseconds: 86400 is January 2, 1970 in UTC, while the same day in
 * milliseconds would land more than two thousand years later. dayjs expands `LL` only with its
 * localizedFormat plugin.
 */
const formatDate = (seconds: number) => dayjs.unix(seconds).format("LL");
const asOptions = (names: readonly string[]) => names.map((name) => ({ value: name, label: name }));

/**
 * The keys have to match the values of `controller.page`, because a value without a key gives an
 * undefined component and React throws. `SecondPart` is already an observer where it is defined,
 * so it isn't wrapped again.
 */
const PAGES = {
  landingPage: observer(Landing),
  formOne: observer(FirstPart),
  verifyEmail: observer(VerifyEmail),
  formTwo: SecondPart,
  denied: Denied,
  confirmation: Confirmation,
};

export default defineScreen(
  AmbassadorApplicationController,
  observer(function ApplicationScreen({ controller }) {
    // Each page is a component type of its own, so a change of page unmounts the old one and drops
    // whatever its inputs kept locally. Answers that must outlast a page belong in the controller.
    const Page = PAGES[controller.page];
    return <Page controller={controller} />;
  }),
  { frame: linkedPageFrame("Kivora Ambassador Application") },
);

function Landing({ controller }: Props) {
  // Loading can end without dates. The page then appears without the sentence about the deadline,
  // and Apply stays disabled, so nobody begins without known dates.
  const { dates, isLoading } = controller;
  if (isLoading) return <FormPageWaiting />;
  return (
    <FormPage title="Become a Kivora Ambassador">
      <p>Help other teachers get the most out of Kivora, and be the first to hear what is new.</p>
      {dates && (
        <p>
          Apply until {formatDate(dates.deadline)}. You will hear from us by {formatDate(dates.response_date)}
          .
        </p>
      )}
      <Button variant="contained" size="large" disabled={!dates} onClick={controller.begin}>
        Apply
      </Button>
    </FormPage>
  );
}

function FirstPart({ controller }: Props) {
  // While the controller is loading, only the submit button shows it. The form stays mounted, and
  // the role and school come from the controller, so both are still there after a failed submit or
  // a visit to the choice of school.
  const { isLoading, role, schoolRecord } = controller;
  return (
    <FormPage title="About you">
      <Form className={styles.form} onSubmit={controller.submitFirstPart}>
        <Select
          fullWidth
          label="Your role"
          placeholder="Choose one"
          value={role}
          options={asOptions(ROLES)}
          onChange={controller.chooseRole}
        />
        <p>
          {schoolRecord ? (
            <>
              Your school: <strong>{schoolRecord.name}</strong>
            </>
          ) : (
            "You haven't chosen a school yet."
          )}
        </p>
        <Button variant="outlined" onClick={controller.chooseSchool}>
          {schoolRecord ? "Choose another school" : "Choose your school"}
        </Button>
        <SubmitButton isBusy={isLoading}>Continue</SubmitButton>
      </Form>
    </FormPage>
  );
}

function VerifyEmail({ controller }: Props) {
  // Continue and the re-send link share `checkEmail` and differ only in the options they pass. The
  // button has the type "button" because there is no form here to submit. Both calls drop the
  // promise, so `checkEmail` has to deal with its own failures.
  const { ambassador, isLoading } = controller;
  return (
    <FormPage title="Please check your email">
      <p>
        We have sent a link to <strong>{ambassador?.email}</strong>. Open it to go on with your application.
      </p>
      <SubmitButton
        type="button"
        isBusy={isLoading}
        onClick={() => void controller.checkEmail({ noMail: true, prompt: true })}
      >
        Continue
      </SubmitButton>
      <Link className={styles.link} disabled={isLoading} onClick={() => void controller.checkEmail()}>
        Re-Send Confirmation
      </Link>
      <Link className={styles.link} onClick={controller.changeEmail}>
        Use another address
      </Link>
      <Link className={styles.link} href="#/logout">
        Sign in with another account
      </Link>
    </FormPage>
  );
}

function Denied() {
  return (
    <FormPage title="Thank you for your interest!">
      <p>
        The Ambassador program is for people who work with students every day, so we can't offer you a place.
      </p>
      <Button variant="contained" size="large" href="#/login">
        Back to Kivora
      </Button>
    </FormPage>
  );
}

function Confirmation({ controller }: Props) {
  // `responseDate` is in Unix seconds, like the dates on the landing page. The course id travels
  // in the query of the hash, so the training opens at that course.
  const { courseId, responseDate } = controller;
  return (
    <FormPage title="We have received your application!">
      {responseDate && <p>You will hear from us by {formatDate(responseDate)}.</p>}
      <Button variant="contained" size="large" href={`#/ambassadors/training?courseId=${courseId}`}>
        Start your training
      </Button>
    </FormPage>
  );
}
