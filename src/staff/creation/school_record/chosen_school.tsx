/*
 * Shows the chosen school record line by line and lets a line be turned into boxes for editing.
 * The record lives in the RecordChoice; edits go into it through change as they are typed, and
 * being an observer, the component then draws the new values. Which lines are open is known to the
 * lines alone. Nothing is sent from here: the record waits for the page to save it.
 */
import { observer } from "mobx-react-lite";
import { useState, type ReactNode } from "react";
import { CountryPicker } from "../../../console/elements/country_picker";
import { RegionPicker } from "../../../console/elements/region_picker";
import { ButtonBase } from "../../../design/core/button_base";
import { Form } from "../../../design/core/form";
import { IconButton } from "../../../design/core/icon_button";
import { Check } from "../../../design/icons/check";
import { Drawing } from "../../../design/icons/drawing";
import { SchoolText } from "./new_school";
import { inCountry, inRegion, type RecordChoice } from "./record_choice";
import styles from "./record_panel.module.css";

/** As the directory will have it. Every line can be put right where it stands. */
export const ChosenSchool = observer(function ChosenSchool({ choice }: { choice: RecordChoice }) {
  const { record, change } = choice;
  // There is no record until a school was found or entered.
  if (!record) return null;
  const { school_name, street, city, state, zip, country, countryCode } = record;
  // Empty parts take their separators with them: "Austin", "TX" and no zip give "Austin, TX", a
  // zip alone gives just the zip. With nothing at all the text is empty, and Line shows its name
  // instead.
  const place = [city, [state, zip].filter(Boolean).join(" ")].filter(Boolean).join(", ");
  return (
    <div className={styles.form}>
      <Line name="School Name" isMissing={!school_name} text={school_name && <strong>{school_name}</strong>}>
        <SchoolText autoFocus name="school_name" value={school_name} onChange={change} />
      </Line>
      <Line name="Street" isMissing={!street} text={street}>
        <SchoolText autoFocus name="street" value={street} onChange={change} />
      </Line>
      <Line name="City, State and Zip Code" isMissing={!city || !state || !zip} text={place}>
        <SchoolText autoFocus name="city" value={city} onChange={change} />
        <RegionPicker
          countryCode={countryCode}
          selectedRegion={state}
          onSelect={(region) => change(inRegion(region))}
        />
        <SchoolText name="zip" value={zip} onChange={change} />
      </Line>
      <Line name="Country" isMissing={!country} text={`Country code: ${countryCode ?? ""}`}>
        <CountryPicker selectedCountry={country} onSelect={(chosen) => change(inCountry(chosen))} />
      </Line>
      <p>
        Please ensure school information is accurate. To modify this school record, click the field you want
        to edit.
      </p>
    </div>
  );
});

interface LineProps {
  name: string;
  text: ReactNode;
  /**
   * Kept apart from text because a line can have something to show and still lack a part: "Austin,
   * TX" without a zip is shown, but marked as missing.
   */
  isMissing: boolean;
  /** What one edits it with. */
  children: ReactNode;
}

/**
 * A line starts closed, and its boxes are put on the page when it is opened, which is why
 * autoFocus on the first one lands there. Several lines can be open at once.
 */
function Line({ name, text, isMissing, children }: LineProps) {
  const [isOpen, setOpen] = useState(false);
  if (!isOpen) {
    return (
      <ButtonBase className={styles.line} onClick={() => setOpen(true)}>
        {text ? <span dir="auto">{text}</span> : <span className={styles.absent}>{name}</span>}
        <span className={isMissing ? styles.missing : styles.mark}>
          <Drawing size={20} title={`Edit ${name}${isMissing ? " (missing)" : ""}`} />
        </span>
      </ButtonBase>
    );
  }
  // Submitting just closes the line. The changes are in the record already, so there is nothing to
  // apply here, and closing doesn't take them back.
  return (
    <Form className={styles.editor} aria-label={name} onSubmit={() => setOpen(false)}>
      <div className={styles.fields}>{children}</div>
      <IconButton type="submit" color="primary" aria-label={`Done with ${name}`}>
        <Check />
      </IconButton>
    </Form>
  );
}
