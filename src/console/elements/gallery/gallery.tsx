// The console's shared elements in all their states, for those who build screens with them. Not part of the app: open
// /src/console/elements/gallery/ with `npx vite`.
import { StrictMode } from "react";
import { createRoot } from "react-dom/client";
import styles from "../../../design/gallery/gallery.module.css";
import { OverlayHost } from "../../../design/overlays/dom_overlay";
import "../../../design/theme/base.css";
import { I18NProvider } from "../../../strings";
import { beginConsole } from "../../lifetime";
import { Buttons } from "./buttons";
import { Feedback } from "./feedback";
import { Fields } from "./fields";
import { Holders } from "./holders";

/**
 * Names and codes are paired by position, so both lists need the same order and length: index 1
 * joins Fiji with FJ. The keys of the regions and of their proper names are these codes. Fiji and
 * the United Kingdom have no regions here, which shows the region picker without any.
 */
const STORED_PLACES = {
  supported_countries: ["Canada", "Fiji", "United Kingdom", "United States"].map((name, index) => ({
    name,
    code: ["CA", "FJ", "UK", "US"][index],
  })),
  supported_regions: { US: { WA: "Washington", OR: "Oregon", ME: "Maine" }, CA: { QC: "Quebec" } },
  region_proper_names: { US: "State", CA: "Province" },
};
// Each entry is stored as JSON under its own key and replaces what was there. This comes before
// the console begins and before the first drawing, so that readers of these keys find them in
// time.
for (const [key, value] of Object.entries(STORED_PLACES)) localStorage.setItem(key, JSON.stringify(value));
beginConsole();
// Read once, while the page loads. Adding the hash to the address of an open page doesn't load it
// again, so a reload is needed to turn the direction.
if (location.hash === "#rtl") document.body.dir = "rtl";

// The overlay host stands beside the main part but within the same provider of texts. In
// development StrictMode sets effects up, cleans them up and sets them up again, so elements that
// don't clean up properly show it here.
createRoot(document.getElementById("root")!).render(
  <StrictMode>
    <I18NProvider>
      <main className={styles.main} style={{ gridTemplateColumns: "minmax(0, 1fr)" }}>
        <Buttons />
        <Holders />
        <Fields />
        <Feedback />
      </main>
      <OverlayHost />
    </I18NProvider>
  </StrictMode>,
);
