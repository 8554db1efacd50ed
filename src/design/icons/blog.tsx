import { createIcon } from "./create_icon";

/** A globe, as texts call it: everybody may read a blog. */
export const Blog = createIcon(
  <>
    <circle cx={12} cy={12} r={9} />
    <ellipse cx={12} cy={12} rx={4} ry={9} />
    <path d="M3.5 9h17M3.5 15h17" />
  </>,
);
