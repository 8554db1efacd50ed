import { createIcon } from "./create_icon";

/** Something is shown to the whole class. */
export const Board = createIcon(
  <>
    <rect x={3} y={4} width={18} height={12} rx={2.5} />
    <path d="M12 16v2M8.5 21l3.5-3 3.5 3M8 8.5h8M8 12h4" />
  </>,
);
