/*
 * A slanted paper clip, drawn as one line that winds inward.
 */
import { createIcon } from "./create_icon";

export const Attachment = createIcon(
  <path d="M19.6 11.3l-7.7 7.7a4.7 4.7 0 0 1-6.6-6.6l7.9-7.9a3.2 3.2 0 0 1 4.5 4.5l-7.9 7.9a1.6 1.6 0 0 1-2.3-2.3l7.1-7.1" />,
);
