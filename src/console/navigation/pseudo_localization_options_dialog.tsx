import { useState } from "react";
import { Button } from "../../design/core/button";
import { Checkbox } from "../../design/core/checkbox";
import { CloseButton } from "../../design/core/close_button";
import { Dialog, DialogActions, DialogContent, DialogTitle } from "../../design/core/dialog";
import { Radio, RadioGroup } from "../../design/core/radio";
import { TextField } from "../../design/core/text_field";
import { useIsWidescreen } from "../../design/theme/use_is_widescreen";
import { useText } from "../../strings";
import {
  readPseudoLocalizationOptions,
  savePseudoLocalizationOptions,
} from "../../strings/pseudo_localization_options";
import styles from "./pseudo_localization_options_dialog.module.css";

/** For testers: makes texts longer and shows which of them can't be translated. */
export function PseudoLocalizationOptionsDialog({ onClose }: { onClose: () => void }) {
  const t = useText("accountSettingsMenu");
  const isWidescreen = useIsWidescreen();
  const [options, setOptions] = useState(readPseudoLocalizationOptions);
  const change = (changes: Partial<typeof options>) => setOptions({ ...options, ...changes });
  const save = () => {
    savePseudoLocalizationOptions(options);
    window.location.reload();
  };
  return (
    <Dialog open maxWidth="sm" fullWidth fullScreen={!isWidescreen} onClose={onClose}>
      <CloseButton className={styles.close} aria-label={t("common:closeModal")} onClick={onClose} />
      <DialogTitle>{t("accountSettingsMenu:pseudo.title")}</DialogTitle>
      <DialogContent className={styles.fields}>
        <Checkbox
          label={t("accountSettingsMenu:pseudo.enabled")}
          checked={options.enabled}
          onChange={(_event, enabled) => change({ enabled })}
        />
        {options.enabled && (
          <RadioGroup
            label={t("accountSettingsMenu:pseudo.type")}
            value={options.type}
            onChange={(type) => change({ type })}
          >
            <Radio value="i18n" label={t("accountSettingsMenu:pseudo.i18n")} />
            <Radio value="all" label={t("accountSettingsMenu:pseudo.all")} />
          </RadioGroup>
        )}
        {options.enabled && options.type === "i18n" && (
          <>
            <TextField
              label={t("accountSettingsMenu:pseudo.languageToPseudo")}
              value={options.languageToPseudo}
              onChange={(event) => change({ languageToPseudo: event.target.value })}
            />
            <TextField
              label={t("accountSettingsMenu:pseudo.letterMultiplier")}
              type="number"
              min={1}
              defaultValue={options.letterMultiplier}
              onChange={(event) => change({ letterMultiplier: parseInt(event.target.value) || 1 })}
            />
          </>
        )}
      </DialogContent>
      <DialogActions>
        <Button variant="contained" testId=":pseudo-save" onClick={save}>
          {t("accountSettingsMenu:pseudo.save")}
        </Button>
      </DialogActions>
    </Dialog>
  );
}
