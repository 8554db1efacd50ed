/*
 * Shows the community status of a person as a settings section: a picture, the name of the status
 * with the date since when they have had it, and for the person themselves a link to the matching
 * toolkit. One lookup by status decides about both the picture and the link.
 */
import { buildSettings } from "../../core/build_settings";
import type { AccountInfo, CommunityStatus } from "../../core/records/account_settings";
import { Link } from "../../design/core/link";
import { drawing } from "../../design/pictures/picture_address";
import { useText } from "../../strings";
import styles from "./main_menu.module.css";
import { SettingsSection } from "../../console/elements/settings_rows";

/** Each has a picture, and a page for those who have it. */
const TOOLKITS: Partial<Record<string, string>> = {
  pioneer: "pioneer-toolkit",
  ambassador: "ambassador-toolkit",
  certified_educator: "certified-educator-toolkit",
} satisfies Record<CommunityStatus, string>;

interface CommunityStatusBlockProps {
  userInfo: AccountInfo;
  /** Only for the person themselves. */
  hasToolkit: boolean;
}

/** What somebody has become by helping others with Kivora. */
export function CommunityStatusBlock({ userInfo, hasToolkit }: CommunityStatusBlockProps) {
  const t = useText("accountSettings");
  // The start is multiplied by 1000 below, from seconds to the milliseconds of JavaScript dates:
  // 1700000000 becomes 1700000000000. The default keeps that product a number.
  const { community_status, readable_community_status, first_became_community_status = 0 } = userInfo;
  // Undefined for a missing status or one without an entry above; then picture and link both stay
  // away, and only the text remains.
  const toolkit = TOOLKITS[community_status ?? ""];
  // Shown only beside the toolkit link; without one the parentheses are left out too.
  const password = userInfo.community_toolkit_password;
  return (
    <SettingsSection title={t("accountSettings:communityStatus")}>
      <div className={styles.community}>
        {toolkit && <img src={drawing(`community_${community_status}`)} alt="" width={180} height={160} />}
        <p>
          <strong>{readable_community_status}</strong>{" "}
          {t("accountSettings:communityStatusSince", { date: first_became_community_status * 1000 })}
        </p>
        {hasToolkit && toolkit && (
          <p>
            <Link href={`${buildSettings.webSiteUrl}/${toolkit}`} target="_blank">
              {readable_community_status} Toolkit
            </Link>{" "}
            {password && `(password: ${password})`}
          </p>
        )}
      </div>
    </SettingsSection>
  );
}
