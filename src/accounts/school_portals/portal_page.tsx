/*
 * Provides the frame, the waiting sign and the store buttons for the pages on which people land
 * from a school's portal. StoreLinks looks its labels and addresses up in STORES, so its callers
 * name a store by key.
 */
import type { ReactNode } from "react";
import { buildSettings } from "../../core/build_settings";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { t } from "../../strings";
import styles from "./portal_page.module.css";

/** A page on the way from a school's portal that asks for something. */
export function PortalPage({ title, children }: { title?: ReactNode; children: ReactNode }) {
  return (
    <div className={styles.page}>
      <img src={IMAGE_PATHS.kivora_linear} alt={t("common:kivoraLogoAriaLabel")} height={56} />
      {title && <h1>{title}</h1>}
      {children}
    </div>
  );
}

/**
 * The spinner is hidden from screen readers; the text beneath it speaks for both.
 */
export function PortalWaiting() {
  return (
    <div className={styles.page}>
      <CircularProgress aria-hidden />
      <p aria-live="polite">{t("common:loadingEllipses")}</p>
    </div>
  );
}

/**
 * Each pair is the label, then the address; StoreLinks reads them by position, as 0 and 1.
 */
const STORES = {
  appStore: ["Download on the App Store", buildSettings.phoneApp.appStoreUrl],
  googlePlay: ["Get it on Google Play", buildSettings.phoneApp.googlePlayUrl],
} as const;

export function StoreLinks({ stores }: { stores: (keyof typeof STORES)[] }) {
  return stores.map((store) => (
    <Button
      key={store}
      variant="outlined"
      color="primary"
      size="large"
      href={STORES[store][1]}
      target="_blank"
    >
      {STORES[store][0]}
    </Button>
  ));
}
