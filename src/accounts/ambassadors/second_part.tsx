/*
 * Draws the second form of the application, about somebody's classroom. The values live in
 * `controller.answers`; each input sends its change through `answer`, and the observer redraws
 * from the result. Lists of checkboxes go through `Choices`, which only names the box that was
 * clicked, while the new list is worked out here. Submitting hands over to `submitSecondPart`,
 * which takes no values from the form because the controller already has them.
 */
import { observer } from "mobx-react-lite";
import { SubmitButton } from "../../console/elements/submit_button";
import { Checkbox } from "../../design/core/checkbox";
import { Form } from "../../design/core/form";
import { Select } from "../../design/core/select";
import { TextField } from "../../design/core/text_field";
import { FormPage, formPageStyles as styles } from "../shared/form_page";
import {
  DEVICE_SETUPS,
  DEVICE_TYPES,
  GRADE_LEVELS,
  PASSIONS,
  SUBJECT_AREAS,
  toggle,
  togglePassion,
} from "./application_answers";
import type { AmbassadorApplicationController } from "./application_controller";

/**
 * The words on the screen are also the stored value, so rewording a name changes the answer
 * itself, and an answer kept under the old words no longer matches an option.
 */
const asOptions = (names: readonly string[]) => names.map((name) => ({ value: name, label: name }));

/** What somebody teaches, with what, and why. */
export const SecondPart = observer(function SecondPart({
  controller,
}: {
  /**
   * Only the type is imported, so this module doesn't load the controller at run time.
   */
  controller: AmbassadorApplicationController;
}) {
  // `answer` is called without its controller in front, so it must not depend on how it is called
  // for its `this`. Each call names just the field that changed; the other answers have to survive
  // it. Passions have a toggle of their own because, unlike devices, they are limited to two.
  const { answer, answers } = controller;
  return (
    <FormPage title="Your classroom">
      <Form className={styles.form} onSubmit={controller.submitSecondPart}>
        <Select
          fullWidth
          label="Grade level"
          placeholder="Select one"
          value={answers.gradeLevel}
          options={asOptions(GRADE_LEVELS)}
          onChange={(gradeLevel) => answer({ gradeLevel })}
        />
        <Select
          fullWidth
          label="Subject area"
          placeholder="Select one"
          value={answers.subjectArea}
          options={asOptions(SUBJECT_AREAS)}
          onChange={(subjectArea) => answer({ subjectArea })}
        />
        <Choices
          title="Devices"
          names={DEVICE_TYPES}
          chosen={answers.deviceTypes}
          onToggle={(name) => answer({ deviceTypes: toggle(answers.deviceTypes, name) })}
        />
        <Choices
          title="How students use them"
          names={DEVICE_SETUPS}
          chosen={answers.deviceSetups}
          onToggle={(name) => answer({ deviceSetups: toggle(answers.deviceSetups, name) })}
        />
        <Choices
          title="Your passions in education (up to 2)"
          names={PASSIONS}
          chosen={answers.passions}
          onToggle={(name) => answer({ passions: togglePassion(answers.passions, name) })}
        />
        <TextField
          multiline
          fullWidth
          rows={4}
          maxRows={12}
          label="Why do you want to become an Ambassador?"
          value={answers.reason}
          onChange={({ target }) => answer({ reason: target.value })}
        />
        <TextField
          fullWidth
          label="Twitter username (optional)"
          placeholder="@MyTwitter"
          autoCapitalize="none"
          value={answers.twitterUsername}
          onChange={({ target }) => answer({ twitterUsername: target.value })}
        />
        <TextField
          fullWidth
          type="email"
          label="Another email address (optional)"
          value={answers.alternateEmail}
          onChange={({ target }) => answer({ alternateEmail: target.value })}
        />
        <TextField
          fullWidth
          type="date"
          label="Date of birth (optional)"
          value={answers.birthday}
          onChange={({ target }) => answer({ birthday: target.value })}
        />
        <SubmitButton isBusy={controller.isLoading}>Submit Application</SubmitButton>
      </Form>
    </FormPage>
  );
});

/**
 * `names` decides which boxes exist and in what order. A chosen name that isn't among them has no
 * box, so it could be neither seen nor unticked.
 */
interface ChoicesProps {
  title: string;
  names: readonly string[];
  chosen: readonly string[];
  /**
   * Gets the name alone, not whether it is now ticked. The caller compares it with the present
   * list to find out which way to go.
   */
  onToggle: (name: string) => void;
}

/**
 * The boxes show `chosen` and remember nothing, so a click is visible only once the caller passes
 * a new list. This component is no observer: adding to the same array in place wouldn't redraw it.
 * Names serve as React keys and must be unique within a group. The fieldset and legend tie the
 * title to its boxes for screen readers.
 */
function Choices({ title, names, chosen, onToggle }: ChoicesProps) {
  return (
    <fieldset className={styles.choices}>
      <legend>{title}</legend>
      {names.map((name) => (
        <Checkbox key={name} label={name} checked={chosen.includes(name)} onChange={() => onToggle(name)} />
      ))}
    </fieldset>
  );
}
