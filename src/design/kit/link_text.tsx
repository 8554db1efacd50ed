/*
 * Draws text that can be pressed, darker in every state but "inactive". The state comes from
 * `Pressable`, through its function child.
 */
import type { ReactNode } from "react";
import { StyleSheet, type StyleProp } from "../layout/style_sheet";
import { Colors } from "../theme/colors";
import { Pressable, type PressableProps } from "./pressable";
import { Text } from "./text";

/**
 * Children are plain content here, because the function form is already taken by the link's own
 * colours.
 */
export interface LinkTextProps extends Omit<PressableProps, "children"> {
  textStyle?: StyleProp;
  children: ReactNode;
}

const styles = StyleSheet.create({
  link: { color: Colors.primary },
  linkActive: { color: Colors.primaryDark },
});

export function LinkText({ textStyle, children, ...props }: LinkTextProps) {
  return (
    <Pressable {...props}>
      {(state) => (
        <Text style={[styles.link, state !== "inactive" && styles.linkActive, textStyle]}>{children}</Text>
      )}
    </Pressable>
  );
}
