// @vitest-environment jsdom
import type { FabricObject } from "fabric";
import { describe, expect, it } from "vitest";
import { VideoOrigin } from "../../media";
import { wrapText } from "./draw_frame_label";
import { KivoraShortcut } from "./kivora_shortcut";
import { toolTypeDetails, type ToolType } from "./tool_types";

const centered = { originX: "center", originY: "center", left: 100, top: 100 } as const;

describe("a response frame", () => {
  // The offsets x and y count from the frame's centre, in page directions, and must hit on both
  // sides of it. At 480 by 270 the reach lies between 159 and 161 across. Turned by 90 degrees the
  // reaches swap: 159 hits downwards and misses sideways. At 480 by 180 an offset of 79 still
  // hits, though a third of the height is only 60, so small frames keep a larger share.
  it.each([
    { width: 480, height: 270, angle: 0, x: 159, y: 89, outside: [161, 0] },
    { width: 480, height: 270, angle: 90, x: 89, y: 159, outside: [159, 0] },
    { width: 480, height: 180, angle: 0, x: 159, y: 79, outside: [0, 81] },
    { width: 300, height: 300, angle: 0, x: 129, y: 99, outside: [131, 0] },
  ])(
    "reacts to its middle: $width by $height, turned by $angle",
    ({ width, height, angle, x, y, outside }) => {
      const frame = new KivoraShortcut({ ...centered, width, height, angle });
      const isInside = (dx: number, dy: number) => frame.isPointInClickArea({ x: 100 + dx, y: 100 + dy });
      expect([isInside(x, y), isInside(-x, -y), isInside(outside[0], outside[1])]).toEqual([
        true,
        true,
        false,
      ]);
    },
  );

  const video = { type: "kivoraVideo", origin: VideoOrigin.FILE_UPLOAD };
  it.each<[string, object, ToolType[]]>([
    ["a photo", { type: "image" }, ["camera", "upload"]],
    ["a video", video, ["video", "upload"]],
    [
      "a screen recording",
      { ...video, origin: VideoOrigin.SCREEN_RECORDING },
      ["video", "drawAndRecord", "upload"],
    ],
    ["a label", { type: "textbox" }, ["text"]],
    ["a spoken label", { type: "textbox", audioSrc: "blob:1" }, ["voice", "text"]],
    ["another frame", { type: "kivoraShortcut", audioSrc: "blob:1" }, []],
  ])("takes %s for the right tools", (_, object, expected) => {
    // Each tool is tried in a frame of its own. The result follows the order of the keys in
    // toolTypeDetails, and so must the expected lists.
    const accepting = (Object.keys(toolTypeDetails) as ToolType[]).filter((toolType) =>
      new KivoraShortcut({ toolTypes: [toolType] }).objectCanBeDroppedHere(object as unknown as FabricObject),
    );
    expect(accepting).toEqual(expected);
  });

  it("starts its only tool, and lets students choose among several", () => {
    const started: string[] = [];
    const activate = (...toolTypes: ToolType[]) => {
      const frame = new KivoraShortcut({ toolTypes });
      frame.canvas = {
        fire: (_: string, event: { toolType: string }) => started.push(event.toolType),
      } as never;
      frame.activateFrame(() => started.push("choose"));
    };
    activate("voice");
    activate("voice", "text");
    // This adds nothing to the list: a frame with only "none" neither starts a tool nor asks.
    activate("none" as ToolType);
    expect(started).toEqual(["voice", "choose"]);
  });

  it("has an identity, also when it was copied with its page", () => {
    const frame = new KivoraShortcut({ guid: null });
    expect(Number.isSafeInteger(frame.guid) && frame.guid > 0).toBe(true);
    const { guid } = frame;
    // Null asks for an identity only where there is none yet; an existing one stays.
    frame.setGuid(null);
    expect(frame.guid).toBe(guid);
    expect(new KivoraShortcut({ guid: 7 }).guid).toBe(7);
  });

  it("wraps long instructions between words", () => {
    // Each word is measured with its space: "Draw " and "the " make 9, and 13 more would pass 12,
    // so a line ends there. The long word exceeds the room even alone and still isn't split.
    const lines = wrapText("Draw the unbelievably long root", 12, (part) => part.length);
    expect(lines).toEqual(["Draw the", "unbelievably", "long root"]);
  });
});
