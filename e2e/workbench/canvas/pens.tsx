/*
 * Renders a pen picker and a colour slider over an empty page and keeps the chosen pen, with a
 * size and a colour per pen, in React state. The callbacks note their name and values in `calls`;
 * those for the pen, its size and the previewed colour also set the state, so both controls
 * follow. `calls` and `show` go on `window`, where a script reads the log or renders again with
 * other picker options.
 */
import { useState } from "react";
import { createRoot } from "react-dom/client";
import { ColorSlider } from "../../../src/canvas/pens/color_slider";
import { PEN_DEFINITIONS, type PenId } from "../../../src/canvas/pens/pen_definitions";
import { PenPicker, type PenPickerProps } from "../../../src/canvas/pens/pen_picker";
import { LayoutSizeProvider } from "../../../src/design/layout/layout_size_provider";

const calls: unknown[][] = [];
/**
 * Works in two steps: `note("size")` gives a handler, and calling that with 12 appends `["size",
 * 12]`.
 */
const note =
  (name: string) =>
  (...values: unknown[]): void => {
    calls.push([name, ...values]);
  };

/** The tools around a page, as the editor holds them. Options of the pen row come from the address. */
function Tools(options: Partial<PenPickerProps>) {
  const [pen, setPen] = useState<PenId>("pencil");
  const [sizes, setSizes] = useState<Partial<Record<PenId, number>>>({});
  const [colors, setColors] = useState<Partial<Record<PenId, string>>>({ pen: "#46a758" });
  // A pen without a colour of its own falls back to its default, so at first only "pen" departs
  // from its definition.
  const pens = Object.fromEntries(
    Object.entries(PEN_DEFINITIONS).map(([id, { defaultColor }]) => [
      id,
      { color: colors[id as PenId] ?? defaultColor },
    ]),
  ) as PenPickerProps["pens"];
  // `options` is spread last into the picker, so an option given to `show` wins over the state and
  // callbacks here.
  return (
    <div style={{ position: "fixed", inset: 0, overflow: "hidden", background: "#fffdf6" }}>
      <ColorSlider
        style={{ position: "absolute", right: 16, top: 80, width: 40, height: 460 }}
        color={pens[pen].color}
        onPreviewColor={(color) => {
          note("preview")(color);
          setColors({ ...colors, [pen]: color });
        }}
        onSelectColor={(_event, color, name) => note("select")(color, name)}
        onCancel={note("cancel")}
      />
      <div
        style={{ position: "absolute", bottom: 0, left: "50%", width: "min(549px, 100%)", translate: "-50%" }}
      >
        <PenPicker
          pen={pen}
          size={sizes[pen] ?? PEN_DEFINITIONS[pen].defaultSize}
          pens={pens}
          onPenChange={(next) => {
            note("pen")(next);
            setPen(next);
          }}
          onPenSizeChange={(size) => {
            note("size")(size);
            setSizes({ ...sizes, [pen]: size });
          }}
          onEraseAll={note("eraseAll")}
          dimensions={{ width: innerWidth, height: innerHeight }}
          shouldShowHandTool
          shouldShowPointerTool={false}
          hasFullScreenTabletAspectRatio
          {...options}
        />
      </div>
    </div>
  );
}

const root = createRoot(document.getElementById("root")!);

function show(options: Partial<PenPickerProps> = {}): void {
  // Updates the mounted tree instead of mounting a new one, so pen, sizes and colours survive.
  // Options aren't merged with earlier ones: `show()` drops them.
  root.render(
    <LayoutSizeProvider>
      <Tools {...options} />
    </LayoutSizeProvider>,
  );
}

show();
const workbench = { calls, show };
export type PensWorkbench = typeof workbench;
Object.assign(window, workbench);
