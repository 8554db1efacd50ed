/*
 * Draws a capital T with serifs from lines, so no font is needed.
 */
import { createIcon } from "./create_icon";

export const LetterT = createIcon(<path d="M5 7.5V4.5h14v3M12 4.5v15M9 19.5h6" />);
