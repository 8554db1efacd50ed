// @vitest-environment jsdom
import type { FabricObject } from "fabric";
import type { FeatureFlags } from "../../core/flags/feature_flags";
import { FlagSnapshot } from "../../core/flags/flags";
import { expect, it } from "vitest";
import { buildObjectMenus, type ScreenRecordingState } from "./object_menus";

/**
 * The base for the table of cases. A case's own flags are spread over it, so it can turn a single
 * one off, as the drop zone case does. The last test passes its flags without this base.
 */
const FLAGS = {
  "canvas-object-infinite-clone": "ON",
  "enable-quiz-canvas-widget": "ON",
  "enable-quiz-drag-and-drop": "ON",
  "enable-lock-size": true,
};

/**
 * Only the object is required. What a case leaves out means the base flags, no template flow and
 * no recording.
 */
interface Case {
  object: object;
  flags?: FeatureFlags;
  isTemplate?: boolean;
  isRecording?: boolean;
}

/** The rows from top to bottom; those that can't be pressed stand in brackets. */
function menuOf({ object, flags = {}, isTemplate = false, isRecording = false }: Case): string {
  // The two answers stay opposite, as both come from one boolean.
  const recording: ScreenRecordingState = { isActive: () => isRecording, isOff: () => !isRecording };
  const { main_menu } = buildObjectMenus(
    object as FabricObject,
    new FlagSnapshot({ ...FLAGS, ...flags }),
    recording,
    isTemplate,
  );
  // Names are joined by single spaces, so a row of two words, such as Edit Question, can't be told
  // from two rows. Order and brackets are both part of what is compared.
  return main_menu.map(({ text, isDisabled }) => (isDisabled ? `(${text})` : text)).join(" ");
}

const locked = { kivoraLockStatus: "locked" };
/**
 * A group of this kind counts as a shape, hence the Style row that an image lacks.
 */
const heart = { type: "group", kivoraGroupType: "shape" };
const frame = { type: "kivoraShortcut" };
const card = { type: "kivoraQuestionWidget" };
const zone = { type: "kivoraQuestionDropZone" };
/**
 * Both a clone source and partly locked. The clone rule goes first, so even Unlock stands in
 * brackets and only Disable Clone can be pressed.
 */
const source = { type: "image", infiniteClone: true, kivoraLockStatus: "move_only" };

// Each entry gives the name of the test, the input and the expected rows. A new row in the main
// menu has to be added here in its exact place for each kind of object that gets it.
it.each<[string, Case, string]>([
  ["an image", { object: { type: "image" } }, "Order Lock Link Voice Duplicate Delete"],
  [
    "a locked image",
    { object: { type: "image", ...locked } },
    "(Order) Unlock (Link) (Voice) (Duplicate) (Delete)",
  ],
  [
    "a label while the screen is recorded",
    { object: { type: "textbox" }, isRecording: true },
    "Style Order Lock Link (Voice) Duplicate Delete",
  ],
  [
    "a response frame",
    { object: frame, flags: { "canvas-custom-alt-text": true }, isTemplate: true },
    "Style Order Lock Tools Instructions Voice Duplicate Accessibility Delete",
  ],
  ["a question card of a student", { object: card }, "Order Lock Link Voice Delete"],
  [
    "a question card of its teacher",
    { object: card, isTemplate: true },
    "Order Lock Link Voice Duplicate Edit Question Delete",
  ],
  [
    "a drop zone where such questions are off",
    { object: zone, isTemplate: true, flags: { "enable-quiz-drag-and-drop": "OFF" } },
    "Style Order Lock Link Voice Duplicate Delete",
  ],
  [
    "a shape in an activity",
    { object: heart, isTemplate: true },
    "Style Order Lock Link Voice Duplicate Infinite Clone Delete",
  ],
  [
    "an endless source",
    { object: source, isTemplate: true },
    "(Order) (Unlock) (Link) (Voice) (Duplicate) Disable Clone (Delete)",
  ],
  [
    "a video with captions",
    { object: { type: "kivoraVideo" }, flags: { "video-captions-mode": "ON" } },
    "Order Lock Link Voice Duplicate Accessibility Delete",
  ],
])("%s has its own menu", (_, object, menu) => {
  expect(menuOf(object)).toBe(menu);
});

it("offers what the flags allow in the menus beside it", () => {
  // No recording state is passed here, which the builder accepts.
  const menus = (flags: FeatureFlags) =>
    buildObjectMenus(heart as FabricObject, new FlagSnapshot(flags), undefined, false);
  const count = ({ order_menu, lock_menu }: ReturnType<typeof menus>) => [
    order_menu.length,
    lock_menu.length,
  ];
  // Without flags there are two order rows and no lock rows; the two flags below raise that to
  // four and two.
  expect(count(menus({}))).toEqual([2, 0]);
  expect(count(menus({ "show-fine-tuned-order-options": true, "enable-lock-size": true }))).toEqual([4, 2]);
});
