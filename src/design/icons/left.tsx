/*
 * Draws a chevron to the left; being directional, it turns with the script.
 */
import { createIcon } from "./create_icon";

export const Left = createIcon(<path d="M15 5.5L8.5 12l6.5 6.5" />, { isDirectional: true });
