/*
 * Draws a chevron to the right; being directional, it turns with the script.
 */
import { createIcon } from "./create_icon";

export const Right = createIcon(<path d="M9 5.5l6.5 6.5L9 18.5" />, { isDirectional: true });
