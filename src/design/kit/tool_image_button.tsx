import { Image, type ImageProps } from "../layout/image";
import { Pressable, type PressableProps } from "./pressable";

export interface ToolImageButtonProps extends Omit<PressableProps, "children"> {
  imageSrc: string;
  imageHoverSrc?: string;
  imageDisabledSrc?: string;
  imageProps?: Partial<ImageProps>;
}

/** A button that shows a picture: give it an `accessibilityLabel`. */
export function ToolImageButton({
  imageSrc,
  imageHoverSrc = imageSrc,
  imageDisabledSrc = imageSrc,
  imageProps,
  ...props
}: ToolImageButtonProps) {
  const sources = {
    inactive: imageSrc,
    hover: imageHoverSrc,
    active: imageHoverSrc,
    disabled: imageDisabledSrc,
    looksDisabledButPressable: imageDisabledSrc,
  };
  return (
    <Pressable {...props}>
      {(state) => (
        // Each drawing is a document of its own to the browser. The page one draws on is there before all its tools.
        <Image loading="lazy" resizeMode="contain" {...imageProps} source={sources[state]} />
      )}
    </Pressable>
  );
}
