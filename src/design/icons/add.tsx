/*
 * A plus sign, both strokes crossing at 12, 12.
 */
import { createIcon } from "./create_icon";

export const Add = createIcon(<path d="M12 4.5v15M4.5 12h15" />);
