import { createContext, useMemo, type CSSProperties, type ReactNode } from "react";
import { defaultThemeOptions, type Theme } from "./theme";

export function themeVariables(theme: Theme): Record<string, string> {
  const names = Object.keys(defaultThemeOptions) as (keyof typeof defaultThemeOptions)[];
  return Object.fromEntries(names.map((name) => [`--${name}`, theme[name]]));
}

/** Dialogs and menus are drawn outside the place that opens them, and take its theme along. */
export const ThemeStyle = createContext<CSSProperties | undefined>(undefined);

/** Draws one part of a screen in a theme of its own. */
export function ThemeProvider({ theme, children }: { theme: Theme; children: ReactNode }) {
  const style = useMemo<CSSProperties>(
    () => ({ ...themeVariables(theme), color: "var(--textPrimary)", fontFamily: "var(--font)" }),
    [theme],
  );
  return (
    <ThemeStyle value={style}>
      <div style={{ ...style, display: "contents" }}>{children}</div>
    </ThemeStyle>
  );
}
