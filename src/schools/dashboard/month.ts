import { today } from "../../strings";

/** The four weeks that the tables count: "11/30/2026 to 12/27/2026". */
export function monthRange(): string {
  return `${today().subtract(27, "day").format("l")} to ${today().format("l")}`;
}
