/*
 * Fills a disc of radius 10, with no line to widen it.
 */
import { createIcon, solid } from "./create_icon";

export const FullCircle = createIcon(<circle {...solid} cx={12} cy={12} r={10} />);
