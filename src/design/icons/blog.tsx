import { createIcon, solid } from "./create_icon";

export const Blog = createIcon(
  <>
    <rect x={3} y={4} width={18} height={16} rx={2.5} />
    <rect {...solid} x={6.5} y={7.5} width={5} height={5} rx={1} />
    <path d="M15 8.5h2.5M15 12h2.5M7.5 16h10" />
  </>,
);
