/*
 * Sifts the hotspots, questions and answers of an upload down to the entries whose checked fields
 * have the expected shape. Each entry is judged by itself: a bad one drops out whole, and its
 * neighbours stay. Fields that no check looks at pass through unchanged.
 */
import type { CompositeImageMap, HotspotAction } from "../../../src/core/records/item";
import { isRecord } from "../../http/json_values";
import { isMeasure } from "../sound_canvas";

/**
 * Feeds and summaries draw these parts of a post as they are. What no editor has made is left out: a page that stumbles over
 * it would show nothing at all, to the whole class.
 */
type Fields = Record<string, unknown>;

const isText = (value: unknown) => typeof value === "string";
const isTextOrNone = (value: unknown) => isText(value) || value === undefined || value === null;
const isNumber = (value: unknown) => typeof value === "number" && isMeasure(value);
/**
 * An empty list passes, a missing one doesn't.
 */
const areAll = (value: unknown, are: (entry: unknown) => boolean) => Array.isArray(value) && value.every(are);

const ACTIONS: Record<HotspotAction["action"], (payload: Fields) => boolean> = {
  link: ({ destination, externalLinkDetails: details }) =>
    isText(destination) && (!details || (isRecord(details) && isTextOrNone(details.title))),
  video: ({ captions }) => areAll(captions, isRecord),
  audio: ({ audioSrc_S3id }) => isText(audioSrc_S3id),
};

/**
 * `Object.hasOwn` has to come before the lookup: an unknown action would call undefined, and one
 * named `toString` would find an inherited function.
 */
const isAction = (value: unknown) =>
  isRecord(value) &&
  isRecord(value.payload) &&
  Object.hasOwn(ACTIONS, String(value.action)) &&
  ACTIONS[value.action as HotspotAction["action"]](value.payload);

const isPoint = (value: unknown) => isRecord(value) && isNumber(value.x) && isNumber(value.y);

/** Where a page's picture can be pressed. */
export function hotspotsIn(value: unknown): CompositeImageMap {
  // A missing corner becomes undefined in the list, which `isPoint` refuses, so all four are
  // required.
  const isHotspot = (hotspot: unknown) =>
    isRecord(hotspot) &&
    isNumber(hotspot.angle) &&
    isRecord(hotspot.coords) &&
    areAll(
      ["tl", "tr", "bl", "br"].map((corner) => (hotspot.coords as Fields)[corner]),
      isPoint,
    ) &&
    areAll(hotspot.actions, isAction);
  return (Array.isArray(value) ? value.filter(isHotspot) : []) as CompositeImageMap;
}

/**
 * `correctResponse` may be absent or null, but one that is given must be a list of texts.
 */
export const questionsIn = (value: Fields): Fields =>
  only(
    value,
    ({ questionText, responseOptions, correctResponse }) =>
      isText(questionText) &&
      areAll(responseOptions, isText) &&
      (!correctResponse || areAll(correctResponse, isText)),
  );

export const answersIn = (value: Fields): Fields => only(value, ({ response }) => areAll(response, isText));

/**
 * Keys survive, so entries can still be matched by them: of `{ a: { response: ["x"] }, b: {
 * response: "x" } }`, `answersIn` keeps just `a`.
 */
function only(value: Fields, isDrawable: (entry: Fields) => boolean): Fields {
  return Object.fromEntries(
    Object.entries(value).filter(([, entry]) => isRecord(entry) && isDrawable(entry)),
  );
}
