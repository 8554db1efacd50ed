/*
 * Draws a solid circle above and to the right of an outlined square.
 */
import { createIcon, solid } from "./create_icon";

export const Shapes = createIcon(
  <>
    <rect x={3.5} y={11.5} width={9} height={9} rx={1.5} />
    <circle {...solid} cx={16} cy={8} r={5} />
  </>,
);
