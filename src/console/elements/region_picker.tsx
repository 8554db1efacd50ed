/*
 * Lets somebody name a region: from a list where the location service has regions for the country,
 * otherwise in a text field. Both ways report a Place through the same onSelect, but a typed one
 * has a name and no code.
 */
import { observer } from "mobx-react-lite";
import { locationService } from "../data/location_service";
import { FormField } from "./checked_form";
import { PlacePicker, type Place, type PlaceFieldProps } from "./place_picker";

const MAX_LENGTH = 40;

interface RegionPickerProps extends PlaceFieldProps {
  countryCode?: string | null;
  /** By its name. */
  selectedRegion?: string | null;
  onSelect: (region: Place) => void;
}

/** A state, province or the like. Where we know none of the country, one may type it. */
export const RegionPicker = observer(function RegionPicker({
  countryCode,
  selectedRegion,
  placeholder,
  errorMessage = "",
  ...props
}: RegionPickerProps) {
  // PlacePicker gets props whole, with onSelect in it. FormField reports text through onChange, so
  // onSelect is kept out of what is spread on it.
  const { onSelect, ...field } = props;
  const regions = locationService.regionsForCountryCode(countryCode) ?? [];
  const words = placeholder ?? locationService.regionTitleForCountryCode(countryCode) ?? "Region";
  // Both fields work with a string, so null and undefined become an empty one.
  const selected = selectedRegion ?? "";
  if (regions.length) {
    return (
      <PlacePicker
        {...props}
        placeholder={words}
        errorMessage={errorMessage}
        places={regions}
        selected={selected}
      />
    );
  }
  return (
    <FormField
      {...field}
      required
      placeholder={words}
      aria-label={field.label ? undefined : words}
      errorMessage={errorMessage}
      maxLength={MAX_LENGTH}
      value={selected}
      onChange={(name) => onSelect({ name })}
    />
  );
});
