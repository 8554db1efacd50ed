import Markdown from "markdown-to-jsx/react";
import styles from "./teacher_notes.module.css";

/** Below the headings of the page. */
const HEADINGS = Object.fromEntries(
  ["h1", "h2", "h3", "h4", "h5", "h6"].map((level) => [level, { component: "h3" }]),
);

/** Kivora's editors set notes in Markdown. Most teachers just write, so their lines stay as they are. */
export default function TeacherNotes({ notes }: { notes: string }) {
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
          img: ({ alt }: { alt?: string }) => alt,
        },
      }}
    >
      {notes}
    </Markdown>
  );
}
