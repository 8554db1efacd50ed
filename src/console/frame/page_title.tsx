import { observer } from "mobx-react-lite";
import { Fragment } from "react";
import { ButtonBase } from "../../design/core/button_base";
import { IconButton } from "../../design/core/icon_button";
import { joinClasses } from "../../design/core/palette";
import { DownArrow } from "../../design/icons/down_arrow";
import { appConfig, type PageTitleSection } from "../start/app_config";
import styles from "./page_title.module.css";

/** Where one is: a title in the middle, or the steps that lead there. Without room for it, only for screen readers. */
export const PageTitle = observer(function PageTitle() {
  const { pageTitle, showPageTitle, showPageTitleMobile } = appConfig;
  const isTrail = pageTitle.length > 1;
  const isHidden = isTrail ? !showPageTitle : !showPageTitle && !showPageTitleMobile;
  const isOnlyForPhones = !isTrail && showPageTitleMobile;
  const sections = pageTitle.filter(({ text, image, link, selector }) => text || image || link || selector);
  if (!sections.length) return null;
  return (
    <h1
      className={joinClasses(
        styles.title,
        isHidden && styles.hidden,
        isOnlyForPhones && styles.hiddenOnWideWindows,
      )}
    >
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

function Section(section: PageTitleSection) {
  const { text, image, imageAltText = "", onImageClick, link, linkText, selector, callback } = section;
  const picture = image && <img src={image} alt={imageAltText} className={styles.picture} />;
  return (
    <>
      {onImageClick ? <ButtonBase onClick={onImageClick}>{picture}</ButtonBase> : picture}
      {text && (
        <span className={styles.text} dir="auto">
          {text}
        </span>
      )}
      {link && (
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
