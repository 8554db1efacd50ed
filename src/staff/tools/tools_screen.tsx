import { useRef, useState } from "react";
import { flushSync } from "react-dom";
import { defineScreen, ScreenController } from "../../console/screen";
import { MenuItem } from "../../design/core/menu_item";
import { Select } from "../../design/core/select";
import { StaffPage, staffFrame } from "../frame/staff_page";
import { TOOLS } from "./tools";
import styles from "./tools_screen.module.css";

/** All tools stand there all the time, so that nothing typed or found is lost with a look at another. */
function SupportToolsScreen() {
  const [open, setOpen] = useState(TOOLS[0]!.title);
  const tool = useRef<HTMLElement>(null);
  /** What comes next is typed into its first box, which is far from the list for those who use the keyboard. */
  const enter = (title: string) => {
    flushSync(() => setOpen(title));
    tool.current?.querySelector<HTMLElement>("input, textarea")?.focus();
  };
  return (
    <StaffPage>
      <div className={styles.layout}>
        <nav aria-label="Support tools" className={styles.list}>
          {TOOLS.map(({ title }) => (
            <MenuItem
              key={title}
              className={styles.entry}
              selected={title === open}
              onClick={() => enter(title)}
            >
              {title}
            </MenuItem>
          ))}
        </nav>
        <Select
          fullWidth
          className={styles.picker}
          label="Tool"
          value={open}
          onChange={setOpen}
          options={TOOLS.map(({ title }) => ({ value: title, label: title }))}
        />
        {TOOLS.map(({ title, Tool }) => (
          <section
            key={title}
            ref={title === open ? tool : undefined}
            aria-label={title}
            hidden={title !== open}
            className={styles.tool}
          >
            <Tool />
          </section>
        ))}
      </div>
    </StaffPage>
  );
}

export default defineScreen(ScreenController, SupportToolsScreen, {
  frame: staffFrame("Admin Support Tools Dashboard"),
});
