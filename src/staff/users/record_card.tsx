/*
 * Draws an account as indented JSON with links in it, and the push tokens of its devices.
 * `LinkedRecord` turns the record into text, `linkify` cuts that into pieces by the given rules,
 * and `Word` draws those that are links or field names; the rest stays bare text. React escapes
 * the pieces, so markup inside a record shows as words.
 */
import type { UserRecord } from "../../core/records/staff";
import { Link } from "../../design/core/link";
import { joinClasses } from "../../design/core/join_classes";
import { CopyId } from "../frame/copy_id";
import { linkify, type STAFF_LINKS } from "./linkify";
import styles from "./user.module.css";

interface RecordCardProps {
  /**
   * Only `person_info` is needed by type, for the id to copy, but whatever else the object holds
   * is printed too.
   */
  record: Pick<UserRecord, "person_info">;
  /**
   * Takes any list of rules, in the order they should apply; the import is of the type alone.
   */
  links: typeof STAFF_LINKS;
}

/** All that the service tells of somebody, with ways to what is named there. */
export function RecordCard({ record, links }: RecordCardProps) {
  return (
    <div className={joinClasses(styles.card, styles.record)}>
      <LinkedRecord record={record} links={links} testId=":user-record" />
      <CopyId id={record.person_info._dy_person_id} className={styles.copy} />
    </div>
  );
}

interface LinkedRecordProps {
  /**
   * Goes through `JSON.stringify`: fields that are undefined don't show, and dates become ISO
   * texts.
   */
  record: object;
  links: typeof STAFF_LINKS;
  /** The links open beside the page. */
  opensTabs?: boolean;
  testId?: string;
}

/** Any record as text. */
export function LinkedRecord({ record, links, opensTabs, testId }: LinkedRecordProps) {
  // Without `opensTabs` the links get no target.
  const target = opensTabs ? "_blank" : undefined;
  return (
    <pre className={styles.text} data-testid={testId}>
      {linkify(JSON.stringify(record, null, 4), links).map(({ text, href, isKey }, place) =>
        href || isKey ? (
          // eslint-disable-next-line react/no-array-index-key -- the text never changes its order
          <Word key={place} text={text} href={href} target={target} />
        ) : (
          text
        ),
      )}
    </pre>
  );
}

/**
 * Gets only pieces with an `href` or `isKey`, so one without an `href` must be the name of a
 * field.
 */
function Word({ text, href, target }: { text: string; href?: string; target?: string }) {
  if (!href) return <span className={styles.key}>{text}</span>;
  return (
    <Link href={href} target={target}>
      {text}
    </Link>
  );
}

interface TokensProps {
  title: "IOS TOKENS" | "ANDROID TOKENS" | "WEB TOKENS";
  /**
   * Each token is also the React key of its row, so a list must not hold the same one twice.
   */
  tokens: readonly string[];
  /** In place of none. */
  empty?: string;
  /**
   * Left out, the tokens show without a way to remove them.
   */
  onRemove?: (token: string) => void;
}

/** The devices that get somebody's notifications. */
export function Tokens({ title, tokens, empty, onRemove }: TokensProps) {
  // The heading stays even when there are no tokens; below it comes either `empty` or the card,
  // never both.
  return (
    <>
      <h2 className={styles.heading}>{title}</h2>
      {!tokens.length && empty}
      {tokens.length > 0 && (
        <div className={styles.card}>
          {tokens.map((token) => (
            <div key={token} className={styles.token}>
              <code>{token}</code>
              {onRemove && (
                <Link
                  className={styles.remove}
                  aria-label={`REMOVE ${token}`}
                  onClick={() => onRemove(token)}
                >
                  REMOVE
                </Link>
              )}
            </div>
          ))}
        </div>
      )}
    </>
  );
}
