import type { Parameters } from "../../http/parameters";
import { countryCode, regionCode } from "./places";

/** What somebody has said of a school, as the directory keeps it. */
export function describedSchool(parameters: Parameters) {
  const country = countryCode(parameters.text("country")).slice(0, 60);
  return {
    name: parameters.text("school_name").trim().slice(0, 200),
    street: parameters.typed("street")?.slice(0, 100) || null,
    city: parameters.text("city").trim().slice(0, 40),
    state: regionCode(country, parameters.text("state")).slice(0, 40),
    zip: parameters.typed("zip")?.slice(0, 10) || null,
    country,
  };
}
