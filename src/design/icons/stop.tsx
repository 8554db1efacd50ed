/*
 * Fills a rounded square of 14, centred on the grid.
 */
import { createIcon, solid } from "./create_icon";

export const Stop = createIcon(<rect {...solid} x={5} y={5} width={14} height={14} rx={2.5} />);
