/*
 * Draws a cross on a disc, in --cut or else in white.
 */
import { createIcon, solid } from "./create_icon";

export const WrongFilled = createIcon(
  <>
    <circle {...solid} cx={12} cy={12} r={10} />
    <path stroke="var(--cut, #fff)" d="M8.5 8.5l7 7M15.5 8.5l-7 7" />
  </>,
);
