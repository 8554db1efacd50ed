/*
 * Draws a house in outline with a solid, arched door on its floor line.
 */
import { createIcon, solid } from "./create_icon";

export const Home = createIcon(
  <>
    <path d="M4 10.6 12 4l8 6.6v7.2a2.5 2.5 0 0 1-2.5 2.5h-11A2.5 2.5 0 0 1 4 17.8z" />
    <path {...solid} d="M9.8 20.3v-4.1a2.2 2.2 0 0 1 4.4 0v4.1z" />
  </>,
);
