import styles from "./circle_image_container.module.css";

interface CircleImageContainerProps {
  image: string;
  color?: "primary";
  /** In pixels, like the padding. */
  size: number;
  padding?: number;
}

/** Holds a picture in a circle without cropping it. */
export function CircleImageContainer({ image, color, size, padding = 0 }: CircleImageContainerProps) {
  return (
    <span className={color ? styles.primary : styles.circle} style={{ width: size, height: size, padding }}>
      <img src={image} alt="" className={styles.picture} />
    </span>
  );
}
