/*
 * Draws a chevron that points up, the same in either reading direction.
 */
import { createIcon } from "./create_icon";

export const Up = createIcon(<path d="M5.5 15L12 8.5l6.5 6.5" />);
