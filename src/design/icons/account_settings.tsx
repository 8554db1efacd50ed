/*
 * A wrench: an open round head with a thicker handle.
 */
import { createIcon } from "./create_icon";

export const AccountSettings = createIcon(
  <>
    <path d="M19.9 8.2a5 5 0 1 1-4.1-4.1l-2 3.1 3 3z" />
    <path d="M11.3 12.7L5 19" strokeWidth={4} />
  </>,
);
