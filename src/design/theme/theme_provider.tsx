import { createContext, type CSSProperties } from "react";
import { defaultThemeOptions, type Theme } from "./theme";

export function themeVariables(theme: Theme): Record<string, string> {
  const names = Object.keys(defaultThemeOptions) as (keyof typeof defaultThemeOptions)[];
  return Object.fromEntries(names.map((name) => [`--${name}`, theme[name]]));
}

/** Dialogs and menus are drawn outside the place that opens them, and take its theme along. */
export const ThemeStyle = createContext<CSSProperties | undefined>(undefined);
