/*
 * A circle for the head over an open outline of shoulders.
 */
import { createIcon } from "./create_icon";

export const Account = createIcon(
  <>
    <circle cx={12} cy={8} r={4} />
    <path d="M4.5 20.5V19a5 5 0 0 1 5-5h5a5 5 0 0 1 5 5v1.5" />
  </>,
);
