import { renderToStaticMarkup } from "react-dom/server";
import type { Icon } from "../src/design/icons/create_icon";

const icons = import.meta.glob<Record<string, Icon>>("../src/design/icons/*.tsx", { eager: true });

/** An icon of the page as a picture of its own; nothing where there is no such component. */
export function drawComponent(name: string, ink: string): string | undefined {
  const [Drawing] = Object.values(icons[`../src/design/icons/${name}.tsx`] ?? {});
  if (!Drawing) return;
  const picture = renderToStaticMarkup(<Drawing xmlns="http://www.w3.org/2000/svg" color={ink} />);
  // What is cut out shows the ground of the page, which a picture doesn't know.
  return picture.replaceAll("var(--cut, #fff)", "#fff");
}
