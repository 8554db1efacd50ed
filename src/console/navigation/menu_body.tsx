/*
 * Lays out the side menu from top to bottom: the account, the list of places, and a footer with
 * school, scanner and help. One `MenuController` decides what is offered and carries out most
 * clicks, while the rows work out for themselves whether they are the current place. Entries,
 * actions and fixed places have their own row components; entries and places share `Row`, which
 * marks the current one and scrolls to it.
 */
import { observer } from "mobx-react-lite";
import { useCallback, useState, type ReactNode } from "react";
import { Avatar } from "../../design/core/avatar";
import { ButtonBase, type ButtonBaseProps } from "../../design/core/button_base";
import { ListItemText } from "../../design/core/list";
import here from "../../design/core/here.module.css";
import { joinClasses } from "../../design/core/join_classes";
import { Add } from "../../design/icons/add";
import { Archive } from "../../design/icons/archive";
import { Group } from "../../design/icons/group";
import { Scan } from "../../design/icons/scan";
import { School } from "../../design/icons/school";
import { ScreenreaderHeader } from "../../design/text/screenreader_header";
import { useText } from "../../strings";
import { TAUGHT_STUDENTS } from "../constants/routes";
import { Count } from "../elements/count";
import { router } from "../router/console_router";
import { scanQRCode } from "../scan/scan_qr_code";
import { badgeCountsService } from "./badge_counts_service";
import { HelpMenu } from "./help_menu";
import { LeftNavSummary } from "./left_nav_summary";
import { MenuController } from "./menu_controller";
import { getEntryId, isOnPath, type MenuEntry } from "./menu_entries";
import { leaveMenuFor } from "./settings_menu_items";
import styles from "./side_menu.module.css";

/** All that the side menu shows. */
export default observer(function MenuBody() {
  const t = useText("leftNavPanel");
  // Created once per mount. The controller remembers which entries existed when it was built, so a
  // new one at each render would mix late entries into the upper list.
  const [menu] = useState(() => new MenuController());
  const { navigationAriaLabel, isStudent } = menu;
  // Serves both lists, the first entries and the late ones, which are drawn with the fixed places
  // between them.
  const toRow = (entry: MenuEntry) => (
    <EntryRow key={getEntryId(entry)} entry={entry} onClick={() => menu.clickedMenuItem(entry)} />
  );
  return (
    <>
      <div className={styles.summary}>
        <LeftNavSummary menu={menu} />
      </div>
      <div className={styles.list}>
        {navigationAriaLabel && <ScreenreaderHeader text={navigationAriaLabel} />}
        <ul>
          {menu.isTeacher && (
            <ActionRow onClick={menu.openNewClassMenu}>{t("leftNavPanel:createClass")}</ActionRow>
          )}
          {menu.canJoinClass && (
            <ActionRow onClick={menu.openJoinClassModal}>{t("leftNavPanel:joinClass")}</ActionRow>
          )}
          {menu.isParent && (
            <ActionRow
              onClick={menu.openAddChildModal}
              instrument="clickAddChild"
              eventProperties={{ source: "family left nav" }}
            >
              {t("leftNavPanel:addJournal")}
            </ActionRow>
          )}
          {menu.menuItems.map(toRow)}
          {menu.isStudentArchivedWorkEnabled && (
            <PlaceRow path="student/archived_work/" icon={<Archive />} onClick={menu.goToStudentArchivedWork}>
              {t("leftNavPanel:pastWork")}
            </PlaceRow>
          )}
          {menu.showSchoolwidePortfolios && (
            <PlaceRow path={TAUGHT_STUDENTS} icon={<Group />} onClick={menu.goToSchoolwidePortfolios}>
              {t("leftNavPanel:schoolwidePortfolios")}
            </PlaceRow>
          )}
          {menu.lateMenuItems.map(toRow)}
        </ul>
      </div>
      <div className={styles.footer}>
        {menu.showSchoolMenuItem && (
          <ButtonBase
            className={styles.school}
            title={menu.schoolMenuItemText}
            onClick={menu.openViewSchoolModal}
          >
            <School />
            <span className={styles.label} dir="auto">
              {menu.schoolMenuItemText}
            </span>
            <Count displayNumber={badgeCountsService.schoolBadgeCount} />
          </ButtonBase>
        )}
        <ButtonBase instrument="clickLeftNavScanQRCode" onClick={scan}>
          <Scan title="QR Code" />
          {t("leftNavPanel:scan")}
        </ButtonBase>
        {!isStudent && <HelpMenu />}
      </div>
    </>
  );
});

/**
 * Defined below its use in `MenuBody`, which works because the component first reads it when
 * rendering, after the module has run.
 */
const scan = leaveMenuFor(() => void scanQRCode());

/**
 * The props are spread before `className`, so a class given by the caller would be replaced.
 */
function ActionRow({ children, ...props }: ButtonBaseProps) {
  return (
    <li>
      <ButtonBase {...props} className={joinClasses(styles.row, styles.action)}>
        <span className={styles.icon}>
          <Add />
        </span>
        {children}
      </ButtonBase>
    </li>
  );
}

interface RowProps {
  icon?: ReactNode;
  /**
   * Decides on the highlight, on `aria-current` and on the scrolling.
   */
  isSelected: boolean;
  onClick: () => void;
  children: ReactNode;
}

/** The menu opens with the current place on top of its list. */
function Row({ icon, isSelected, onClick, children }: RowProps) {
  // React calls a ref again when the function changes. Keeping it until `isSelected` changes means
  // the list scrolls on mount and when the row becomes current; an inline function would pull the
  // list back at each render. React passes null when it detaches the ref, hence `row?.`.
  const showCurrent = useCallback(
    (row: HTMLLIElement | null) => {
      if (isSelected) row?.scrollIntoView({ block: "start" });
    },
    [isSelected],
  );
  return (
    <li ref={showCurrent}>
      <ButtonBase
        className={joinClasses(styles.row, isSelected && here.row)}
        aria-current={isSelected ? "page" : undefined}
        onClick={onClick}
      >
        {icon}
        {children}
      </ButtonBase>
    </li>
  );
}

const EntryRow = observer(function EntryRow({ entry, onClick }: { entry: MenuEntry; onClick: () => void }) {
  // Schools and districts have no `class_id` and so get no avatar.
  const { label, image, theme_color, teachers, org_name, badge_count, class_id } = entry;
  // Empty parts drop out with their separator: teachers Ann and Ben without a school give "Ann,
  // Ben", a school alone gives just its name, and neither gives an empty string.
  const details = [teachers?.join(", "), org_name].filter(Boolean).join(" · ");
  return (
    <Row
      isSelected={isOnPath(getEntryId(entry))}
      onClick={onClick}
      icon={class_id && <Avatar src={image} size={36} style={{ border: `3px solid ${theme_color}` }} />}
    >
      <ListItemText primary={label} secondary={details} noWrap />
      <Count displayNumber={badge_count} />
    </Row>
  );
});

const PlaceRow = observer(function PlaceRow({
  path,
  icon,
  ...props
}: Omit<RowProps, "isSelected"> & { path: string }) {
  // A part of the path is enough, so "student/archived_work/" also matches
  // "/org/student/archived_work/person.1", where the id follows. The icon comes after the spread
  // props so that its wrapped form wins.
  return (
    <Row
      {...props}
      icon={<span className={styles.icon}>{icon}</span>}
      isSelected={router.location.path.includes(path)}
    />
  );
});
