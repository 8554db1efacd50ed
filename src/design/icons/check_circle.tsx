/*
 * Draws a tick on a disc, in --cut or else in white.
 */
import { createIcon, solid } from "./create_icon";

export const CheckCircle = createIcon(
  <>
    <circle {...solid} cx={12} cy={12} r={10} />
    <path stroke="var(--cut, #fff)" d="M7.5 12.5l3 3 6-6.5" />
  </>,
);
