/*
 * Sets each preset on a bare object and reads it back, so that writing a style and recognising it
 * stay in step. The other tests cover what that round trip leaves out: drawings made of parts,
 * light colours behind white text, which changes keep a chosen font, and when two looks are equal.
 */
import type { FabricObject } from "fabric";
import { describe, expect, it } from "vitest";
import { ColorUtils } from "../../design/theme/color_utils";
import { StylePreset, type PresetIdentifier } from "./style_preset";

const BLUE = "rgba(0, 188, 255, 1)";

/** An object on which a preset was set, as far as reading it back looks at it. */
function styled(preset: StylePreset): FabricObject {
  // Turns labelPreset1 into label, the key of the object to return.
  const kind = preset.getPresetIdentifier().replace(/Preset\d/, "");
  const style = preset.getStyle();
  const objects = {
    label: { type: "textbox", ...style },
    shape: { type: "kivoraArrow", ...style },
    frame: { type: "kivoraShortcut", stylePreset: style.preset, shortcutColor: style.color },
  };
  return objects[kind as keyof typeof objects] as unknown as FabricObject;
}

describe("StylePreset", () => {
  it.each<PresetIdentifier>([
    "labelPreset1",
    "labelPreset2",
    "labelPreset3",
    "shapePreset1",
    "shapePreset2",
    "shapePreset3",
    "framePreset1",
    "framePreset2",
    "framePreset3",
  ])("%s reads back from the object that wears it", (identifier) => {
    const preset = new StylePreset(identifier, "#00BCFF");
    const read = StylePreset.fromFabricObject(styled(preset));
    // The preset was made from a hex colour, but its constructor rewrites colours as rgba, so that
    // is what comes back.
    expect([read.isEqual(preset), read.getColor()]).toEqual([true, BLUE]);
  });

  it("reads a drawing from its parts, not from the block behind them", () => {
    // Comes first and is opaque: if maintainFillColor didn't rule it out, the drawing would read
    // as white.
    const block = { fill: "#ffffff", maintainFillColor: true };
    const part = { fill: "rgba(213, 1, 1, 1)", stroke: "rgba(0, 0, 0, 0.0)" };
    const drawing = { type: "group", getObjects: () => [block, part] } as unknown as FabricObject;
    expect(StylePreset.fromFabricObject(drawing).getColor()).toBe("rgba(213, 1, 1, 1)");
  });

  it("keeps white text readable", () => {
    const { backgroundColor } = new StylePreset("labelPreset3", "#ffffff").getStyle();
    // White is too light and is brought down to 0.9, while the blue below is dark enough to stay
    // as it is.
    expect(ColorUtils.getLightness(backgroundColor as string)).toBeCloseTo(0.9, 2);
    expect(new StylePreset("labelPreset3", BLUE).getStyle().backgroundColor).toBe(BLUE);
  });

  it("keeps a chosen font with the pattern, and drops it with another preset", () => {
    const lobster = new StylePreset("labelPreset1", BLUE).withFont("Lobster Two").withAlignment("left");
    // The border pattern belongs to labelPreset2, so the preset changes underneath while font and
    // alignment stay.
    const bordered = lobster.withPattern("border").withColor("#d50101", true);
    expect(bordered.getStyle()).toMatchObject({
      fontFamily: "Lobster Two",
      fontWeight: "400",
      textAlign: "left",
      textboxBorderColor: "rgba(213, 1, 1, 1)",
    });
    expect(lobster.withPresetIdentifier("labelPreset2").getStyle()).toMatchObject({
      fontFamily: "Poppins",
      fontWeight: "700",
      textAlign: "center",
    });
  });

  it("tells a look that is only tried from a chosen one", () => {
    const preset = new StylePreset("shapePreset1", BLUE);
    // The colour is the same both times; only the preview flag differs, and it is false when left
    // out.
    expect(preset.isEqual(preset.withColor(BLUE, true))).toBe(false);
    expect(preset.isEqual(preset.withColor(BLUE))).toBe(true);
    expect(preset.isEqual(null)).toBe(false);
  });
});
