/*
 * Draws a tick as one line, with ends rounded by createIcon.
 */
import { createIcon } from "./create_icon";

export const Check = createIcon(<path d="M4.5 12.8l4.8 4.7L19.5 7" />);
