/*
 * Draws the form for describing a school by hand, and the text box that the view of a chosen
 * school uses too. What is typed gathers in the choice's entered, and submitting makes it the
 * selected record, still unsaved.
 */
import { observer } from "mobx-react-lite";
import { CountryPicker } from "../../../console/elements/country_picker";
import { RegionPicker } from "../../../console/elements/region_picker";
import { Button } from "../../../design/core/button";
import { Form } from "../../../design/core/form";
import { TextField } from "../../../design/core/text_field";
import { inCountry, inRegion, type RecordChoice } from "./record_choice";
import styles from "./record_panel.module.css";

/**
 * The label, which is also the placeholder, and the greatest length. The keys are fields of the
 * school's description, as SchoolText uses them to name what changed.
 */
const TEXTS = {
  school_name: ["Full School Name", 200],
  street: ["Street", 100],
  city: ["City", 40],
  zip: ["Zip Code", 10],
} as const;

interface TextProps {
  name: keyof typeof TEXTS;
  /**
   * A missing value is drawn as an empty text, so that React controls the box from the start.
   */
  value: string | undefined;
  autoFocus?: boolean;
  /**
   * Gets just the field that was typed in, {city: "Austin"} for example; the receiver must merge
   * it into the rest.
   */
  onChange: (change: Partial<Record<keyof typeof TEXTS, string>>) => void;
}

/** One of the words that describe a school. */
export function SchoolText({ name, value = "", autoFocus, onChange }: TextProps) {
  const [label, maxLength] = TEXTS[name];
  return (
    <TextField
      fullWidth
      autoFocus={autoFocus}
      aria-label={label}
      placeholder={label}
      autoComplete="off"
      maxLength={maxLength}
      value={value}
      onChange={({ target }) => onChange({ [name]: target.value })}
    />
  );
}

/**
 * Blank fields aren't refused here; the school form checks the name, city, state and country on
 * saving. Choosing a country empties the state, since inCountry resets it, so a region picked
 * earlier has to be picked again.
 */
export const NewSchool = observer(function NewSchool({ choice }: { choice: RecordChoice }) {
  // chooseEntered sets the record's id to null, so the description is saved as a new school even
  // where it began as a copy of the account's present one.
  const { entered, enter, chooseEntered } = choice;
  return (
    <Form className={styles.form} onSubmit={chooseEntered}>
      <p>To add a new school, please enter the following information:</p>
      <SchoolText name="school_name" value={entered.school_name} onChange={enter} />
      <SchoolText name="street" value={entered.street} onChange={enter} />
      <SchoolText name="city" value={entered.city} onChange={enter} />
      <RegionPicker
        countryCode={entered.countryCode}
        selectedRegion={entered.state}
        onSelect={(region) => enter(inRegion(region))}
      />
      <SchoolText name="zip" value={entered.zip} onChange={enter} />
      <CountryPicker selectedCountry={entered.country} onSelect={(country) => enter(inCountry(country))} />
      <Button type="submit" variant="outlined">
        Next &gt;&gt;
      </Button>
    </Form>
  );
});
