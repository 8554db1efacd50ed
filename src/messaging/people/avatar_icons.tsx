import { createIcon, solid } from "../../design/icons/create_icon";

/** Somebody whose messages one doesn't want. */
export const Blocked = createIcon(
  <>
    <circle cx={12} cy={12} r={8} />
    <path d="M6.4 6.4l11.2 11.2" />
  </>,
);

/** Somebody who has left the class or school, and doesn't see the conversation any more. */
export const Unconnected = createIcon(
  <>
    <circle {...solid} cx={10} cy={8} r={3.8} />
    <path {...solid} d="M3 20v-1.5a5 5 0 0 1 5-5h4a5 5 0 0 1 2.6.7L13 20z" />
    <path d="M16.5 15.5l4.5 4.5M21 15.5L16.5 20" />
  </>,
);
