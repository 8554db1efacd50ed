/*
 * Fills a funnel, and the inherited line rounds its corners.
 */
import { createIcon } from "./create_icon";

export const Filter = createIcon(<path fill="currentColor" d="M4 5h16l-6.3 7.2v5L10.3 19v-6.8z" />);
