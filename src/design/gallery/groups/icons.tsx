/*
 * Lays out the exports of the icon modules as captioned figures, each drawn at 16, at its default
 * size and at 40. A new icon file shows up by itself through the glob, while SecondaryListItemIcon
 * gets a hand-written list, because its look depends on whether a row is the last.
 */
import type { Icon } from "../../icons/create_icon";
import { SecondaryListItemIcon } from "../../icons/secondary_list_item_icon";
import styles from "../gallery.module.css";
import { States } from "../states";

/**
 * Vite expands this call at build time, so the patterns must stay literals. An extra export in a
 * matched file would be rendered as an icon too.
 */
const modules = import.meta.glob<Record<string, Icon>>(
  ["../../icons/*.tsx", "!**/{create_icon,user_role_icon,secondary_list_item_icon}.tsx"],
  { eager: true },
);

export default function Icons() {
  return (
    <>
      <div className={styles.icons}>
        {Object.values(modules)
          .flatMap((module) => Object.entries(module))
          .map(([name, Drawing]) => (
            <figure key={name}>
              <div style={{ display: "flex", alignItems: "end", gap: 8 }}>
                <Drawing size={16} />
                <Drawing />
                <Drawing size={40} />
              </div>
              <figcaption>{name}</figcaption>
            </figure>
          ))}
      </div>
      <States of="SecondaryListItemIcon">
        <div>
          {["First", "Second", "Last"].map((text) => (
            <div key={text} style={{ display: "flex", alignItems: "center", height: 52 }}>
              <SecondaryListItemIcon isLastSecondaryResult={text === "Last"} /> {text}
            </div>
          ))}
        </div>
      </States>
    </>
  );
}
