import { Fragment } from "react";
import { withScreenTracking } from "../../core/tracking/tracking_context";
import { Button } from "../../design/core/button";
import { ButtonBase } from "../../design/core/button_base";
import { Right } from "../../design/icons/right";
import { useText } from "../../strings";
import { features } from "../features";
import styles from "./breadcrumbs.module.css";
import { navService } from "./nav_service";

interface BreadcrumbsProps {
  breadcrumbs?: readonly { title: string; link: string }[];
  showAddChildBtn?: boolean;
}

/** The way to where a family stands among its children's journals. */
export const Breadcrumbs = withScreenTracking("JournalFamily")(function Breadcrumbs({
  breadcrumbs = [],
  showAddChildBtn = false,
}: BreadcrumbsProps) {
  const t = useText("journalFeed");
  return (
    <nav
      className={styles.breadcrumbs}
      aria-label={t("journalFeed:breadcrumbsAriaLabel")}
      data-testid=":journal-breadcrumbs"
    >
      <span className={styles.crumbs}>
        {breadcrumbs.map(({ title, link }, index) => (
          <Fragment key={link}>
            {index > 0 && <Right size={20} className={styles.between} />}
            <ButtonBase
              className={styles.crumb}
              testId={`:journal-breadcrumbs__crumb_${index}`}
              aria-current={index === breadcrumbs.length - 1 ? "page" : undefined}
              onClick={() => navService.goToPath(link)}
            >
              {title}
            </ButtonBase>
          </Fragment>
        ))}
      </span>
      {showAddChildBtn && (
        <Button
          variant="contained"
          instrument="clickAddChild"
          eventProperties={{ source: "journal" }}
          onClick={() => features.openAddChildModal()}
        >
          {t("families:addStudent.addButton")}
        </Button>
      )}
    </nav>
  );
});
