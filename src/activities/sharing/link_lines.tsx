import type { ReactNode } from "react";
import { ButtonBase } from "../../design/core/button_base";
import { copyAndSay } from "../../design/dialogs/copy_text";
import styles from "./sharing.module.css";

interface ShareLineProps {
  title: string;
  /** What the line offers, in a word. */
  action: string;
  "aria-label"?: string;
  onClick: () => void;
  /** Explains it. */
  children?: ReactNode;
}

/** One way to pass something on. */
export function ShareLine({ title, action, children, ...press }: ShareLineProps) {
  return (
    <div className={styles.line}>
      <div>
        <strong>{title}</strong>
        {children && <p>{children}</p>}
      </div>
      <ButtonBase className={styles.action} {...press}>
        {action}
      </ButtonBase>
    </div>
  );
}

/** `name` says what the link leads to, such as "Teacher". */
export function CopyLine({
  name,
  text,
  title = `Get ${name} Link`,
}: {
  name: string;
  text: string;
  title?: string;
}) {
  return (
    <ShareLine
      title={title}
      action="Copy"
      aria-label={title.replace(/^Get/, "Copy")}
      onClick={() => void copyAndSay(text)}
    />
  );
}

/** The page of each network that shares a link, and the parameters in which it takes that. */
const NETWORKS = {
  Twitter: ["https://twitter.com/intent/tweet", "url"],
  Facebook: ["https://www.facebook.com/sharer/sharer.php", "u"],
  Pinterest: ["https://pinterest.com/pin/create/button/", "media", "url"],
};

export function SocialLinks({ link }: { link: string }) {
  return (
    <div className={styles.line}>
      <strong>Share on Social Media</strong>
      <span className={styles.networks}>
        {Object.entries(NETWORKS).map(([name, [page, ...parameters]]) => (
          <a
            key={name}
            href={`${page}?${parameters.map((parameter) => `${parameter}=${encodeURIComponent(link)}`).join("&")}`}
            target="_blank"
            rel="noopener noreferrer"
            aria-label={`Share on ${name}`}
          >
            {name}
          </a>
        ))}
      </span>
    </div>
  );
}
