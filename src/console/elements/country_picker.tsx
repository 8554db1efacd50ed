/*
 * Fills a PlacePicker with the countries that locationService supports. Being an observer, it
 * draws again when observable data read from there changes; without a list yet, it offers no
 * places.
 */
import { observer } from "mobx-react-lite";
import { locationService } from "../data/location_service";
import { PlacePicker, type Place, type PlaceFieldProps } from "./place_picker";

interface CountryPickerProps extends PlaceFieldProps {
  /** By its name. */
  selectedCountry?: string | null;
  /**
   * Reaches PlacePicker with the rest of the props, as does whatever else PlaceFieldProps allows.
   */
  onSelect: (country: Place) => void;
}

export const CountryPicker = observer(function CountryPicker({
  selectedCountry,
  placeholder = "Country",
  ...props
}: CountryPickerProps) {
  return (
    <PlacePicker
      {...props}
      placeholder={placeholder}
      places={locationService.supportedCountries() ?? []}
      selected={selectedCountry ?? ""}
    />
  );
});
