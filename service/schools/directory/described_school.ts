import type { Parameters } from "../../http/parameters";

/** What somebody has said of a school, as the directory keeps it. */
export function describedSchool(parameters: Parameters) {
  return {
    name: parameters.text("school_name").trim().slice(0, 200),
    street: parameters.typed("street")?.slice(0, 100) || null,
    city: parameters.text("city").trim().slice(0, 40),
    state: parameters.text("state").trim().slice(0, 40),
    zip: parameters.typed("zip")?.slice(0, 10) || null,
    country: parameters.text("country").trim().slice(0, 60),
  };
}
