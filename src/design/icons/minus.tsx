/*
 * Draws one level line through the middle of the grid.
 */
import { createIcon } from "./create_icon";

export const Minus = createIcon(<path d="M5 12h14" />);
