/*
 * Draws two level lines, 6 apart, as a handle to drag by.
 */
import { createIcon } from "./create_icon";

export const Reorder = createIcon(<path d="M4 9h16M4 15h16" />);
