import styles from "./screenreader_header.module.css";

interface ScreenreaderHeaderProps {
  text: string;
  variant?: "h1" | "h2" | "h3" | "h4" | "h5" | "h6";
}

/** Names a part of the screen whose look says the same to the eye. */
export function ScreenreaderHeader({ text, variant: Heading = "h2" }: ScreenreaderHeaderProps) {
  return <Heading className={styles.hidden}>{text}</Heading>;
}
