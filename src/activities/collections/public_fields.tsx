/*
 * Draws the inputs for a public name, description and colour, and a save button to go with them.
 * The inputs write straight into the object they are given, and the button reads the name from its
 * model's fields, so both follow the same draft without callbacks between them.
 */
import { runInAction } from "mobx";
import { observer } from "mobx-react-lite";
import { CheckButton } from "../../console/elements/square_buttons";
import { ThemePicker } from "../../console/elements/theme_picker";
import { TextField } from "../../design/core/text_field";
import type { PublicWords } from "./public_words";

interface PublicFieldsProps {
  /**
   * Has to be observable, as it is changed in place and the inputs are drawn from it.
   */
  fields: PublicWords;
  name: FieldTexts;
  description: FieldTexts;
  colorHeading: string;
}

/**
 * Spread onto a text field, so the keys must be names of its props.
 */
interface FieldTexts {
  label: string;
  placeholder: string;
  maxLength: number;
}

/** How a collection or an author appears to those who look for activities. */
export const PublicFields = observer(function PublicFields(props: PublicFieldsProps) {
  const { fields, colorHeading } = props;
  // Merges just the given keys: a new name leaves description and theme alone.
  const set = (change: Partial<typeof fields>) => runInAction(() => Object.assign(fields, change));
  return (
    <>
      <TextField
        fullWidth
        {...props.name}
        value={fields.name}
        onChange={({ target }) => set({ name: target.value })}
      />
      <TextField
        multiline
        fullWidth
        {...props.description}
        value={fields.description}
        onChange={({ target }) => set({ description: target.value })}
      />
      <h3>{colorHeading}</h3>
      <ThemePicker selected={fields.theme} onSelect={(theme) => set({ theme })} />
    </>
  );
});

interface SaveProps {
  /**
   * Names only what the button needs, so editors of different kinds fit.
   */
  model: { fields: { name: string }; isBusy: boolean; save: () => Promise<void> };
}

/** Nothing is saved without a name. */
export const SaveNamed = observer(function SaveNamed({ model }: SaveProps) {
  return (
    <CheckButton disabled={!model.fields.name.trim() || model.isBusy} onClick={() => void model.save()} />
  );
});
