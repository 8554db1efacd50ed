/*
 * Fills a triangle that points right; it is not marked directional.
 */
import { createIcon } from "./create_icon";

export const Play = createIcon(<path fill="currentColor" d="M7.5 5v14L19 12z" />);
