/*
 * Draws an exclamation mark on a disc; its dot is filled with --cut too, as `solid` would hide it.
 */
import { createIcon, solid } from "./create_icon";

export const ErrorFilled = createIcon(
  <>
    <circle {...solid} cx={12} cy={12} r={10} />
    <path stroke="var(--cut, #fff)" d="M12 6.8v6" />
    <circle cx={12} cy={16.8} r={1.4} fill="var(--cut, #fff)" stroke="none" />
  </>,
);
