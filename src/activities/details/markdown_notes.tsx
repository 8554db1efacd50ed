import Markdown from "markdown-to-jsx/react";
import { splitShortCodes } from "../../design/text/split_short_codes";
import styles from "./markdown_notes.module.css";

/** Below the headings of the page. */
const HEADINGS = Object.fromEntries(
  ["h1", "h2", "h3", "h4", "h5", "h6"].map((level) => [level, { component: "h3" }]),
);

/** As Kivora's editors write them. Codes like ":pen:" are pictures here, too. */
export default function MarkdownNotes({ notes }: { notes: string }) {
  const segments = splitShortCodes(notes);
  return (
    <Markdown
      className={styles.notes}
      options={{
        wrapper: "div",
        forceWrapper: true,
        breaks: true,
        disableParsingRawHTML: true,
        disableFrontmatter: true,
        overrides: {
          ...HEADINGS,
          a: { props: { target: "_blank", rel: "noopener noreferrer" } },
          // Only Kivora's own pictures can be shown.
          img: ({ alt, src }: { alt?: string; src?: string }) =>
            segments.some((one) => one.isShortcut && one.picture === src) ? <img alt={alt} src={src} /> : alt,
        },
      }}
    >
      {segments.map((one) => (one.isShortcut ? `![${one.text}](${one.picture})` : one.text)).join("")}
    </Markdown>
  );
}
