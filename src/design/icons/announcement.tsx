/*
 * A megaphone with a solid body, two sound waves and a short handle.
 */
import { createIcon, solid } from "./create_icon";

export const Announcement = createIcon(
  <>
    <path {...solid} d="M13 4.8v13.4L7.5 15H6a3.5 3.5 0 0 1-3.5-3.5A3.5 3.5 0 0 1 6 8h1.5z" />
    <path d="M17 8.5a4.5 4.5 0 0 1 0 6M19.6 5.5a9 9 0 0 1 0 12M7.5 16l1 4.5" />
  </>,
);
