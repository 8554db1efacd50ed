/*
 * Shows the form fields in their states: empty, filled, wrong, right, disabled. Two values are
 * held in state, for the grade and the audience, and go down as `value` and come back through
 * `onChange`. The other fields start from defaultValue or defaultChecked, or from nothing, and no
 * code here reads them. Error and success are set by hand, so typing doesn't change them.
 */
import { useState } from "react";
import { Checkbox } from "../../core/checkbox";
import { IconButton } from "../../core/icon_button";
import { Radio, RadioGroup } from "../../core/radio";
import { Select } from "../../core/select";
import { Switch } from "../../core/switch";
import { TextField } from "../../core/text_field";
import { Search } from "../../icons/search";
import { Show } from "../../icons/show";
import { States } from "../states";

/**
 * Value and label are the same text, so the state holds what is shown, such as "First Grade".
 */
const grades = ["Kindergarten", "First Grade", "Second Grade"].map((label) => ({ value: label, label }));

export default function Fields() {
  // Belongs to the first Select. The disabled one has the fixed value "First Grade" and doesn't
  // follow it.
  const [grade, setGrade] = useState("");
  // "nobody" is missing from the type because its radio is disabled. Enabling that radio means
  // widening the type as well.
  const [audience, setAudience] = useState<"everyone" | "groups">("everyone");
  // The button in the password field is pulled outwards with marginInlineEnd, which follows the
  // direction of the page and so also fits right to left. Switches without a visible label get an
  // aria-label, or they would have no name for screen readers.
  return (
    <>
      <States of="TextField">
        <TextField label="First Name" placeholder="First Name" />
        <TextField label="Last Name" defaultValue="Featherstone" />
        <TextField
          label="Email"
          placeholder="Enter email"
          error
          helperText="An email address is required to sign in."
        />
        <TextField
          label="Confirm Password"
          type="password"
          defaultValue="0123456789"
          success
          helperText="Passwords match!"
          endAdornment={
            <IconButton aria-label="Show Password" style={{ marginInlineEnd: -10 }}>
              <Show />
            </IconButton>
          }
        />
        <TextField label="School" defaultValue="Willowbrook Primary" disabled />
        <TextField aria-label="Search" placeholder="Search" startAdornment={<Search size={20} />} />
      </States>
      <States of="TextField, multiline">
        <TextField
          fullWidth
          multiline
          maxRows={5}
          label="Caption"
          helperText="Everyone in your class will see it."
          defaultValue="First we put the bean in a jar with wet paper so we could see inside."
        />
      </States>
      <States of="Select">
        <Select
          label="Grade"
          placeholder="Select a grade"
          value={grade}
          onChange={setGrade}
          options={grades}
        />
        <Select label="Grade" value="First Grade" onChange={setGrade} options={grades} disabled />
      </States>
      <States of="Checkbox">
        <Checkbox label="Science" defaultChecked />
        <Checkbox label="School garden" />
        <Checkbox label="Some" indeterminate />
        <Checkbox label="Not now" disabled />
        <Checkbox label="Done for you" disabled defaultChecked />
        <Checkbox label="Approved" color="secondary" defaultChecked />
      </States>
      <States of="Radio">
        <RadioGroup label="Who can see it?" row value={audience} onChange={setAudience}>
          <Radio value="everyone" label="Everyone" />
          <Radio value="groups" label="Groups" />
          <Radio value="nobody" label="Nobody" disabled />
        </RadioGroup>
      </States>
      <States of="Switch">
        <Switch aria-label="Notifications" defaultChecked />
        <Switch aria-label="Notifications" />
        <Switch label="Likes" />
        <Switch aria-label="Notifications" disabled />
        <Switch label="Families" disabled defaultChecked />
      </States>
    </>
  );
}
