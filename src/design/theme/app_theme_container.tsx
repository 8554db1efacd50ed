import { observer } from "mobx-react-lite";
import { useLayoutEffect, type ReactNode } from "react";
import { appTheme } from "./theme";
import { themeVariables } from "./theme_provider";

/** Puts the theme in force on the whole page, so that overlays and the ground behind them follow it too. */
export const AppThemeContainer = observer(function AppThemeContainer({ children }: { children: ReactNode }) {
  const { theme } = appTheme;
  useLayoutEffect(() => {
    for (const [name, value] of Object.entries(themeVariables(theme))) {
      document.documentElement.style.setProperty(name, value);
    }
  }, [theme]);
  return children;
});
