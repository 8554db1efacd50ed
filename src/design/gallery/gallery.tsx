// Every component in all its states, for those who build with them. Not part of the app: open
// /src/design/gallery/ with `npx vite`. Each file in groups/ is a page.
import { StrictMode, type ComponentType } from "react";
import { createRoot } from "react-dom/client";
import "../theme/base.css";
import { I18NProvider, loadi18nNamespaces } from "../../strings";
import { OverlayHost } from "../overlays/dom_overlay";
import styles from "./gallery.module.css";

const groups = import.meta.glob<{ default: ComponentType }>("./groups/*.tsx");
const names = Object.keys(groups).map((path) => path.slice("./groups/".length, -".tsx".length));
const [name, direction = "ltr"] = (location.hash.slice(1) || names[0]).split(":");
const { default: Group } = await groups[`./groups/${name}.tsx`]();
void loadi18nNamespaces();

addEventListener("hashchange", () => location.reload());
document.body.dir = direction;

createRoot(document.getElementById("root")!).render(
  <StrictMode>
    <I18NProvider>
      <nav className={styles.pages}>
        {names.map((each) => (
          <a key={each} href={`#${each}`} aria-current={each === name ? "page" : undefined}>
            {each.replaceAll("_", " ")}
          </a>
        ))}
        <a href="/src/console/elements/gallery/">console</a>
        <a href="/src/messaging/gallery/">messages</a>
        <a href={direction === "rtl" ? `#${name}` : `#${name}:rtl`}>{direction === "rtl" ? "→" : "←"}</a>
      </nav>
      <main className={styles.main}>
        <Group />
      </main>
      <OverlayHost />
    </I18NProvider>
  </StrictMode>,
);
