/*
 * Holds the building blocks for the lines below a post: a frame, a line with an icon, a list of
 * names, and chips for places. `LikedBy` puts names into a line, and `Folders` turns the tags of a
 * post into chips. Both read the lists from the post themselves and draw nothing when there is
 * nothing to say.
 */
import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { ButtonBase } from "../../design/core/button_base";
import { joinClasses } from "../../design/core/join_classes";
import type { Icon } from "../../design/icons/create_icon";
import { FolderSolid } from "../../design/icons/folder_solid";
import { Liked } from "../../design/icons/liked";
import { ScreenreaderHeader } from "../../design/text/screenreader_header";
import { isolated, t } from "../../strings";
import type { Post } from "../records/posts";
import styles from "./post_lines.module.css";

/** What stands below the work: one line for each thing that there is to say. */
export function PostLines({ children }: { children: ReactNode }) {
  return (
    <div data-testid=":feed-item-info-bar" className={styles.lines}>
      {children}
    </div>
  );
}

interface LineProps {
  icon: Icon;
  title: string;
  className?: string;
  children: ReactNode;
}

/**
 * The icon is renamed because JSX takes only a capitalised name for a component; `<icon>` would
 * become an unknown HTML element.
 */
export function Line({ icon: LineIcon, title, className, children }: LineProps) {
  return (
    <div className={joinClasses(styles.line, className)}>
      <LineIcon size={20} title={title} />
      {children}
    </div>
  );
}

interface NamesProps {
  before?: string;
  people: readonly { display_name?: string }[];
  /** To what finds room on the line. */
  isCut: boolean;
}

/**
 * Somebody without a `display_name` counts as an empty name, so the word "undefined" can't get
 * into the text.
 */
export function Names({ before = "", people, isCut }: NamesProps) {
  return (
    <span className={isCut ? styles.cut : undefined} dir="auto">
      {before}
      {people.map(({ display_name = "" }) => isolated(display_name)).join(", ")}
    </span>
  );
}

export const LikedBy = observer(function LikedBy({ item, isCut }: { item: Post; isCut: boolean }) {
  // A post without `liked_by` is treated like one that nobody likes.
  const people = item.liked_by?.objects ?? [];
  if (!people.length) return null;
  return (
    <Line icon={Liked} title={t("journalFeed:likedBy")} className={styles.liked}>
      <Names isCut={isCut} people={people} />
    </Line>
  );
});

/** A press narrows the feed, where that is possible. */
export interface PlacePress {
  href?: string;
  onClick?: () => void;
}

interface FoldersProps {
  item: Post;
  pressOf?: (folderId: string) => PlacePress;
  /** Stands before them, such as the class. */
  children?: ReactNode;
}

/** Where the post belongs. */
export const Folders = observer(function Folders({ item, pressOf, children }: FoldersProps) {
  const folders = item.tags?.objects ?? [];
  // What the caller puts in front is enough to keep the row, even when the post has no folders.
  if (!folders.length && !children) return null;
  return (
    <div className={styles.chips}>
      <ScreenreaderHeader text={t("journalFeed:taggedFolders")} />
      {children}
      {folders.map(({ tag_id, tag_name, tag_color }) => (
        <Place key={tag_id} icon={<FolderSolid size={20} color={tag_color} />} {...pressOf?.(tag_id)}>
          {tag_name}
        </Place>
      ))}
    </div>
  );
});

interface PlaceProps extends PlacePress {
  icon?: ReactNode;
  children: ReactNode;
}

export function Place({ icon, children, ...press }: PlaceProps) {
  const content = (
    <>
      {icon}
      <span className={styles.cut} dir="auto">
        {children}
      </span>
    </>
  );
  // Either an address or a handler makes it a button. Without `pressOf`, `Folders` spreads
  // undefined, which adds no props, and the chip is a plain span with the same look and nothing to
  // press.
  return press.href || press.onClick ? (
    <ButtonBase {...press} className={styles.place}>
      {content}
    </ButtonBase>
  ) : (
    <span className={styles.place}>{content}</span>
  );
}
