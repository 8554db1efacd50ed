/*
 * Shows the form fields, with the parent holding most of their values. What a field reports goes
 * into state, and comes back to it as its value or appears in an output with a test id. Fields
 * that depend on each other meet here: the two passwords are compared, and the chosen country
 * decides which regions are on offer. The code field keeps its own text and tells only of whole
 * codes.
 */
import { useState } from "react";
import { focusNextFieldOnEnter } from "../../../core/utils/focus_next_field";
import { TextField } from "../../../design/core/text_field";
import { States } from "../../../design/gallery/states";
import { CheckedForm, FormField } from "../checked_form";
import { CountryPicker } from "../country_picker";
import { InputOtp } from "../input_otp";
import { InputPassword } from "../input_password";
import type { Place } from "../place_picker";
import { RegionPicker } from "../region_picker";
import { SelectDate } from "../select_date";
import { TextButton } from "../text_button";
import { UrlField } from "../url_field";
import { useFocusMe } from "../use_focus_me";

/**
 * Shared by the form and by the stacked fields. At most 400 pixels wide, and on a narrower screen
 * as wide as its parent.
 */
const column = { display: "grid", gap: 12, width: "min(400px, 100%)" };

export function Fields() {
  // True from a press on Search until the field loses the focus. The blur has to reset it:
  // otherwise the second press would set true again, which is no change, and nothing would be
  // drawn anew.
  const [isSearching, setSearching] = useState(false);
  const search = useFocusMe(isSearching);
  // Also chooses the error text: without any input it asks for an address, while "ann@" gets the
  // text about a valid one.
  const [email, setEmail] = useState("");
  const [password, setPassword] = useState("");
  // Compared with `password` at each drawing, so a later change of the first field makes this one
  // wrong too. Two equal but short passwords are still refused, since InputPassword adds its own
  // check of the length.
  const [confirmation, setConfirmation] = useState("");
  // Counts the calls of the form's `onSubmit`, to tell a submission that went through from one
  // that was held back.
  const [sent, setSent] = useState(0);
  // Each whole code is appended, not put in place of the last. Replacing the last digit of 123456
  // by 7 therefore leads to "123456,123457".
  const [codes, setCodes] = useState<string[]>([]);
  const [website, setWebsite] = useState("");
  // Name and code have to belong together: the country picker is given the name, the region picker
  // the code.
  const [country, setCountry] = useState<Place>({ name: "United States", code: "US" });
  const [region, setRegion] = useState<Place>({ name: "" });
  // Has three kinds of value: undefined until SelectDate first reports, which the output writes as
  // "undefined", then a number, or the empty text that is shown as "at once".
  const [time, setTime] = useState<number | "">();
  return (
    <>
      <States of="CheckedForm, FormField, InputPassword">
        <CheckedForm aria-label="New account" style={column} onSubmit={() => setSent(sent + 1)}>
          <FormField
            label="Email"
            type="email"
            required
            value={email}
            onChange={setEmail}
            onKeyDown={focusNextFieldOnEnter}
            errorMessage={email ? "Enter valid email address" : "Enter your email address"}
          />
          <InputPassword label="New Password" value={password} onChange={setPassword} />
          <InputPassword
            label="Confirm New Password"
            value={confirmation}
            onChange={setConfirmation}
            isWrong={confirmation !== password}
            errorMessage="Passwords must match"
          />
          <TextButton type="submit">Create Account</TextButton>
          <output data-testid="sent">{sent}</output>
        </CheckedForm>
      </States>
      <States of="InputOtp">
        <InputOtp autoFocus={false} onComplete={(code) => setCodes([...codes, code])} />
        <InputOtp autoFocus={false} disabled aria-label="Not yet" />
        <output data-testid="codes">{codes.join()}</output>
      </States>
      <States of="useFocusMe">
        <TextButton color="secondary" onClick={() => setSearching(true)}>
          Search
        </TextButton>
        <TextField ref={search} aria-label="Name of a student" onBlur={() => setSearching(false)} />
      </States>
      <States of="UrlField">
        <div style={column}>
          <UrlField
            label="Website"
            value={website}
            onChange={setWebsite}
            errorMessage="Enter a web address"
          />
          <output data-testid="website">{website}</output>
        </div>
      </States>
      <States of="CountryPicker, RegionPicker">
        <div style={column}>
          <CountryPicker
            selectedCountry={country.name}
            onSelect={(chosen) => {
              setCountry(chosen);
              // A region belongs to its country. Without this step, going from Washington in the
              // United States to Canada would leave "Washington, Canada". Both updates land in the
              // same drawing, so that pair is never on show.
              setRegion({ name: "" });
            }}
          />
          <RegionPicker countryCode={country.code} selectedRegion={region.name} onSelect={setRegion} />
          <output data-testid="place">{`${region.name}, ${country.name}`}</output>
        </div>
      </States>
      <States of="SelectDate">
        <SelectDate onUpdateTimestamp={setTime} />
        <output data-testid="time">{time === "" ? "at once" : String(time)}</output>
      </States>
    </>
  );
}
