import { Linkify } from "./linkify";
import styles from "./shortcuts_text.module.css";
import { splitShortCodes } from "./split_short_codes";
import { Wrap } from "./wrap";

interface ShortcutsTextProps {
  textToConvert?: string | null;
  /** Turns web addresses into links. */
  bindLinks?: boolean;
}

/** Shows codes like ":pen:" as small pictures of the tools that they name. */
export function ShortcutsText({ textToConvert, bindLinks = false }: ShortcutsTextProps) {
  if (!textToConvert) return null;
  const segments = splitShortCodes(textToConvert);
  const linkified = (words: string) => (
    <Wrap if={bindLinks} wrapper={(children) => <Linkify>{children}</Linkify>}>
      {words}
    </Wrap>
  );

  if (!segments.some(({ isShortcut }) => isShortcut)) {
    return (
      <span className={styles.text}>
        <span className={styles.paragraph}>{linkified(textToConvert)}</span>
      </span>
    );
  }
  return (
    // One text to the ear: nobody wants to hear of a list with three items.
    <ul role="presentation" className={styles.list}>
      {segments.map((segment, index) => (
        // eslint-disable-next-line react/no-array-index-key -- a text's segments stay where they are
        <li key={index} role="presentation" className={styles.item}>
          <span className={styles.text}>
            {segment.isShortcut ? (
              <img src={segment.picture} alt={segment.text} className={styles.picture} />
            ) : (
              linkified(segment.text)
            )}
          </span>
        </li>
      ))}
    </ul>
  );
}
