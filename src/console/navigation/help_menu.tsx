/*
 * Shows a help button and the menu it opens, whose entries lead to support, the help centre and
 * the privacy policy in a new window. The button's own element is the one piece of state: while it
 * is held, the menu is open and anchored to it, and null closes the menu again.
 */
import { useState } from "react";
import { buildSettings } from "../../core/build_settings";
import { openURLInNewWindow } from "../../core/utils/open_url";
import { ButtonBase } from "../../design/core/button_base";
import { Menu } from "../../design/core/menu";
import { MenuItem } from "../../design/core/menu_item";
import { Help } from "../../design/icons/help";
import { useText } from "../../strings";
import { GDPR_CONSTANTS, HELP_CENTER_URLS } from "../constants/links";

/**
 * Pairs of text key and address. The key is also the React key of its row, so no two may be equal;
 * `as const` keeps the keys literal instead of widening them to `string`.
 */
const PAGES = [
  ["leftNavPanel:contact", buildSettings.supportRequestUrl],
  ["leftNavPanel:helpCenter", HELP_CENTER_URLS.helpCenter],
  ["leftNavPanel:privacy", GDPR_CONSTANTS.PRIVACY_POLICY_URL],
] as const;

export function HelpMenu() {
  const t = useText("leftNavPanel");
  const [button, setButton] = useState<Element | null>(null);
  const close = () => setButton(null);
  return (
    <>
      <ButtonBase
        instrument="clickLeftNavHelp"
        aria-haspopup="menu"
        aria-expanded={button !== null}
        onClick={(event) => setButton(event.currentTarget)}
      >
        <Help />
        {t("leftNavPanel:help")}
      </ButtonBase>
      <Menu
        open={button !== null}
        anchorEl={button}
        anchorOrigin={{ vertical: "top", horizontal: "left" }}
        transformOrigin={{ vertical: "bottom", horizontal: "left" }}
        aria-label={t("leftNavPanel:help")}
        onClose={close}
      >
        {PAGES.map(([text, address]) => (
          <MenuItem
            key={text}
            onClick={() => {
              close();
              openURLInNewWindow(address);
            }}
          >
            {t(text)}
          </MenuItem>
        ))}
      </Menu>
    </>
  );
}
