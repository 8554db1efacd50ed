import { Image, type ImageProps } from "../layout/image";

interface AspectRatioImageProps extends ImageProps {
  /** Width to height. */
  aspectRatio?: number;
}

/** Give it a width or a height: the other one follows. */
export function AspectRatioImage({ aspectRatio = 1, style, ...props }: AspectRatioImageProps) {
  return <Image {...props} style={[style, { aspectRatio }]} />;
}
