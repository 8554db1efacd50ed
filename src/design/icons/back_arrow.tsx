import { createIcon } from "./create_icon";

export const BackArrow = createIcon(
  <g transform="translate(-5 -5) scale(1.66667)">
    <path d="M20 12H4.5M11 5.2L4.2 12l6.8 6.8" />
  </g>,
  { viewBox: "-5 -5 40 40", isDirectional: true },
);
