import { createIcon } from "./create_icon";

export const Attachment = createIcon(
  <path d="M19.5 11.5l-7.3 7.3a4.6 4.6 0 0 1-6.5-6.5l7.8-7.8a3.1 3.1 0 0 1 4.4 4.4l-7.7 7.7a1.6 1.6 0 0 1-2.2-2.2l6.7-6.7" />,
  { isDirectional: true },
);
