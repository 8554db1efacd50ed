import type { ComponentProps, JSX } from "react";
import { useStyle, type StyleProp } from "./style_sheet";
import { testIDMistake, type TestID } from "./test_id";

/** The attributes of an element, and the names that the kit gives to some of them. */
export type KitProps<Tag extends keyof JSX.IntrinsicElements> = Omit<ComponentProps<Tag>, "style"> & {
  style?: StyleProp;
  testID?: TestID;
  accessibilityLabel?: string;
  accessibilityRole?: string;
};

/** What the element itself takes. */
export function useElementProps<Tag extends keyof JSX.IntrinsicElements>(
  props: KitProps<Tag>,
): ComponentProps<Tag> {
  const { style, testID, accessibilityLabel, accessibilityRole, ...others } = props;
  if (import.meta.env.DEV) {
    const mistake = testIDMistake(testID, accessibilityLabel ?? "View");
    if (mistake) console.error(mistake);
  }
  return {
    role: accessibilityRole,
    "aria-label": accessibilityLabel,
    "data-testid": testID,
    ...others,
    style: useStyle(style),
  } as ComponentProps<Tag>;
}
