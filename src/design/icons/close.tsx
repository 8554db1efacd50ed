/*
 * Draws a cross from two diagonals that meet at 12, 12.
 */
import { createIcon } from "./create_icon";

export const Close = createIcon(<path d="M5.5 5.5l13 13M18.5 5.5l-13 13" />);
