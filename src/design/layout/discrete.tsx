import type { ComponentType } from "react";
import { useStyle, type Style, type StyleProp } from "./style_sheet";

/** Lets a component take the kit's styles: lists of them, with variants for the size of the layout around it. */
export function Discrete<Props extends { style?: Style }>(Component: ComponentType<Props>) {
  function SizedComponent({ style, ...props }: Omit<Props, "style"> & { style?: StyleProp }) {
    return <Component {...(props as unknown as Props)} style={useStyle(style)} />;
  }
  SizedComponent.displayName = `Discrete(${(Component.displayName ?? Component.name) || "Component"})`;
  return SizedComponent;
}
