import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { LinkRow } from "../../console/elements/settings_rows";
import type { ClassSettings, SettingsPage } from "./class_settings";

interface PageRowProps {
  model: ClassSettings;
  label: string;
  page: SettingsPage;
  onOpen?: () => void;
  children?: ReactNode;
}

/** Leads to a page of the settings, and takes the focus again when one comes back from it. */
export const PageRow = observer(function PageRow({ model, label, page, onOpen, children }: PageRowProps) {
  return (
    <LinkRow label={label} autoFocus={model.cameFrom === page} onClick={onOpen ?? (() => model.open(page))}>
      {children}
    </LinkRow>
  );
});
