/*
 * Draws the messaging settings of a school or a district as labelled sections with a select for
 * each setting. The sections come from schoolMessagingSettingsSections, and the values live in the
 * EditedRecord passed in: rows read its edited values and report changes to it. Nothing is saved
 * here, so that is up to the owner of the record.
 */
import { observer } from "mobx-react-lite";
import { useId } from "react";
import type { EditedRecord } from "../../core/store/edited_record";
import { Select } from "../../design/core/select";
import { ClickableTooltip } from "../../design/inputs/clickable_tooltip";
import {
  schoolMessagingSettingsSections,
  type MessageChoiceValues,
  type MessagingSettingSection,
} from "../../messaging";
import { t, useText } from "../../strings";
import styles from "./message_choices.module.css";

interface SectionsProps {
  choices: EditedRecord<MessageChoiceValues>;
  /** Those that the district has fixed. */
  locked?: readonly string[];
  /** A district may leave each to its schools. */
  isOfDistrict?: boolean;
}

export const MessageChoiceSections = observer(function MessageChoiceSections(props: SectionsProps) {
  useText("schoolMessagingSettings");
  // Headings need ids for aria-labelledby. The prefix keeps them apart from other instances on the
  // page and the index from each other: the second section's ends in "-1".
  const id = useId();
  const sections = schoolMessagingSettingsSections({ isDistrictDashboard: props.isOfDistrict });
  return (
    <div>
      {sections.map((section, index) => (
        // The rows of each say the same as those of the others.
        <section
          key={section.rows[0]?.settingType}
          aria-labelledby={`${id}-${index}`}
          className={styles.section}
        >
          <h4 id={`${id}-${index}`}>{section.sectionLabel}</h4>
          {section.rows.map((row) => (
            <Row key={row.settingType} row={row} {...props} />
          ))}
        </section>
      ))}
    </div>
  );
});

const Row = observer(function Row({
  row,
  choices,
  locked = [],
  isOfDistrict,
}: SectionsProps & { row: MessagingSettingSection["rows"][number] }) {
  const { settingType, title, options } = row;
  const id = `${settingType}-select`;
  // A lock disables the select for a school but not for the district, which has to be able to
  // change what it fixed. The note about the district appears in both cases.
  const isLocked = locked.includes(settingType);
  // A setting without a value shows as an empty choice. A change passes just the one key, so the
  // other settings aren't part of it.
  return (
    <div className={styles.row}>
      <label id={`${settingType}-label`} htmlFor={id}>
        {title}
      </label>
      <div>
        <Select
          id={id}
          fullWidth
          disabled={isLocked && !isOfDistrict}
          options={options}
          value={choices.edited[settingType] ?? ""}
          onChange={(value) => choices.change({ [settingType]: value })}
        />
        {isLocked && (
          <small className={styles.locked}>
            {t("districtWideSettings:setByDistrictAdmin")}{" "}
            <ClickableTooltip tooltipTitle={t("districtWideSettings:setByDistrictAdminTooltip")} />
          </small>
        )}
      </div>
    </div>
  );
});
