/*
 * Turns the title of the current frame into one heading. A plain string becomes a list of one
 * section, so both forms are drawn the same way. Each section shows its picture, text, link and
 * arrow in that order, as far as it has them.
 */
import { observer } from "mobx-react-lite";
import { Fragment } from "react";
import { ButtonBase } from "../../design/core/button_base";
import { IconButton } from "../../design/core/icon_button";
import { joinClasses } from "../../design/core/join_classes";
import { DownArrow } from "../../design/icons/down_arrow";
import { router } from "../router/console_router";
import type { TitleSection } from "./frame";
import styles from "./page_title.module.css";

/** Where one is: a title in the middle, or the steps that lead there. */
export const PageTitle = observer(function PageTitle() {
  // A missing title becomes an empty list, which counts as empty below.
  const { title = [], hasClassPanel } = router.frame;
  const sections = typeof title === "string" ? [{ text: title }] : title;
  // An empty string or a section with nothing but handlers counts as empty too, so screen readers
  // meet no blank heading.
  const isEmpty = !sections.some(
    ({ text, image, linkText, selector }) => text || image || linkText || selector,
  );
  if (isEmpty) return null;
  // The separator stands before each section but the first, so three sections have two, and screen
  // readers skip it.
  return (
    <h1 className={joinClasses(styles.title, hasClassPanel && styles.besidePanel)}>
      {sections.map((section, index) => (
        // eslint-disable-next-line react/no-array-index-key -- a section is where it stands
        <Fragment key={index}>
          {index > 0 && <span aria-hidden>{"\u00a0>\u00a0"}</span>}
          <Section {...section} />
        </Fragment>
      ))}
    </h1>
  );
});

function Section(section: TitleSection) {
  const { text, image, imageAltText = "", onImageClick, linkText, selector, callback } = section;
  // Without an alternative text `alt` is empty, which marks the picture as decoration for screen
  // readers.
  const picture = image && <img src={image} alt={imageAltText} className={styles.picture} />;
  // The arrow is only an icon, so it is named after the text or, without one, the link.
  return (
    <>
      {onImageClick ? <ButtonBase onClick={onImageClick}>{picture}</ButtonBase> : picture}
      {text && (
        <span className={styles.text} dir="auto">
          {text}
        </span>
      )}
      {linkText && (
        <ButtonBase className={styles.link} onClick={callback}>
          {linkText}
        </ButtonBase>
      )}
      {selector && (
        <IconButton size="small" aria-label={text ?? linkText} aria-haspopup="menu" onClick={callback}>
          <DownArrow size={20} />
        </IconButton>
      )}
    </>
  );
}
