/*
 * Draws two chevrons, one pointing up and one down.
 */
import { createIcon } from "./create_icon";

export const Sortable = createIcon(<path d="M7.5 9.5L12 5l4.5 4.5M7.5 14.5L12 19l4.5-4.5" />);
