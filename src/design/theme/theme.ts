import { actionBound, observableRef } from "mobx";
import { AppThemeColors } from "./colors";

type TextDirection = "ltr" | "rtl";

/** Narrowest window of each width class, in pixels. Media queries in styles repeat them. */
export const BREAKPOINTS = { xs: 0, sm: 600, md: 992, lg: 1280, xl: 1920 } as const;

/** The values that a theme may set anew, by their names in tokens.css. */
export const defaultThemeOptions = {
  ...AppThemeColors,
  font: '"Nunito", sans-serif',
  radiusControl: "6px",
};

type ThemeOptions = { [name in keyof typeof defaultThemeOptions]: string };

export interface Theme extends Readonly<ThemeOptions> {
  direction: TextDirection;
}

/** Derive others from it: `{ ...defaultTheme, textPrimary: "#FFFFFF" }`. */
export const defaultTheme: Theme = { ...defaultThemeOptions, direction: "ltr" };

type ThemeFunction = (theme: Theme) => Theme;

/** The look of the whole page, and the direction of its language. */
export class AppThemeStore {
  @observableRef accessor theme: Theme = defaultTheme;
  dir: TextDirection = "ltr";
  #override: ThemeFunction | undefined;

  @actionBound setAppTheme(theme: Theme): void {
    this.theme = { ...(this.#override?.(theme) ?? theme), direction: this.dir };
  }

  /** Adjusts every theme from now on. It meets its own results again, and must leave those as they are. */
  @actionBound setOverrideAppThemeFunction(override?: ThemeFunction): void {
    this.#override = override;
    this.setAppTheme(this.theme);
  }

  @actionBound setI18nDirection(direction: TextDirection): void {
    if (direction === this.dir) return;
    this.dir = direction;
    this.setAppTheme(this.theme);
  }
}

export const appTheme = new AppThemeStore();
