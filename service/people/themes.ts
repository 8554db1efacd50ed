/*
 * Holds the fixed list of colour themes and finds one by its ID.
 */
import type { ThemeRecord } from "../../src/core/records/class_info";

/** White text can be read on all of them. */
export const THEMES: ThemeRecord[] = [
  { theme_id: "theme.iris", name: "Iris", color: "#5D44A0" },
  { theme_id: "theme.lake", name: "Lake", color: "#396FBF" },
  { theme_id: "theme.pine", name: "Pine", color: "#2C7A4B" },
  { theme_id: "theme.lagoon", name: "Lagoon", color: "#0B7285" },
  { theme_id: "theme.berry", name: "Berry", color: "#B0285A" },
  { theme_id: "theme.brick", name: "Brick", color: "#B23A2E" },
  { theme_id: "theme.amber", name: "Amber", color: "#9A5B00" },
  { theme_id: "theme.slate", name: "Slate", color: "#4A5568" },
];

export function themeOf(themeId: string | undefined): ThemeRecord {
  // A missing or unknown ID gives the first theme, Iris, so the order of the list decides the
  // default. The list must never become empty, as the assertion relies on it.
  return THEMES.find((theme) => theme.theme_id === themeId) ?? THEMES[0]!;
}
