/*
 * Draws two speech bubbles; the outlined one stops short where the solid one stands in front of
 * it.
 */
import { createIcon, solid } from "./create_icon";

export const Messages = createIcon(
  <>
    <path d="M7.5 14.5L3.5 17.5V6A2.5 2.5 0 0 1 6 3.5h9A2.5 2.5 0 0 1 17.5 6v1" />
    <path
      {...solid}
      d="M12.5 9.5h7A2.5 2.5 0 0 1 22 12v9.5L18.5 18.5h-6A2.5 2.5 0 0 1 10 16v-4a2.5 2.5 0 0 1 2.5-2.5z"
    />
  </>,
);
