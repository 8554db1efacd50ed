/*
 * Head and shoulders, moved left to leave room for a plus.
 */
import { createIcon } from "./create_icon";

export const AddPerson = createIcon(
  <>
    <circle cx={9.5} cy={8} r={4} />
    <path d="M2.5 20.5V19a5 5 0 0 1 5-5h4a5 5 0 0 1 2.5.7M18.5 14v7M15 17.5h7" />
  </>,
);
