/*
 * Checks that a theme store carries the language's direction and the adjustment function through
 * changes of theme. Each test makes a store of its own, so the shared one stays as it was.
 */
import { autorun } from "mobx";
import { expect, test } from "vitest";
import { AppThemeStore, defaultTheme } from "./theme";

test("the language's direction is stamped on every theme", () => {
  const store = new AppThemeStore();
  const seen: string[] = [];
  autorun(() => seen.push(store.theme.direction));
  store.setI18nDirection("rtl");
  store.setI18nDirection("rtl");
  store.setAppTheme({ ...defaultTheme, textPrimary: "#FFFFFF" });
  expect(store.theme).toMatchObject({ textPrimary: "#FFFFFF", direction: "rtl" });
  // The second "rtl" returns early and adds nothing; the third entry comes from the new theme
  // object, though its direction is the same.
  expect(seen).toEqual(["ltr", "rtl", "rtl"]);
});

test("an adjustment holds for the current and for later themes", () => {
  const store = new AppThemeStore();
  store.setOverrideAppThemeFunction((theme) => ({ ...theme, primary: "#000000" }));
  expect(store.theme.primary).toBe("#000000");
  store.setAppTheme(defaultTheme);
  expect(store.theme.primary).toBe("#000000");
  store.setOverrideAppThemeFunction();
  store.setAppTheme(defaultTheme);
  expect(store.theme).toEqual(defaultTheme);
});
