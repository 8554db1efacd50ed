import { scrubUrl } from "./scrubbing";

type Attributes = Record<string, unknown>;

interface DrawnNode {
  attributes?: Attributes;
  textContent?: string;
  childNodes?: DrawnNode[];
}

/** What the recorder tells, as far as people's words and pictures may be in it. */
export interface ReplayEvent {
  data: {
    href?: string;
    /** The whole page. */
    node?: DrawnNode;
    adds?: { node?: DrawnNode }[];
    texts?: { value: string | null }[];
    attributes?: { attributes: Attributes }[];
    /** What now stands in a field. */
    text?: string;
  };
}

/**
 * Drawings, photos, films and voices, and pages of others. Only Kivora's own pictures are drawn. Masked or not, a field tells
 * of each letter that is typed: passwords have none.
 */
export const NEVER_DRAWN =
  'canvas, video, audio, iframe, object, embed, image, [type="password"], img:not([src^="/assets/"], [src^="/images/"])';

const OWN_FILES = ["/assets/", "/images/"].map((folder) => globalThis.location?.origin + folder);

/** What shapes an element. All else that is written at it may be a name, an answer, or the address of a photo. */
const LOOKS =
  /^(class|style|_cssText|rel|media|type|dir|hidden|rows|cols|(col|row)span|width|height|rr_(width|height|scroll\w+|open_mode)|viewBox|d|[cr]?[xyr][12]?|points|transform|fill(-\w+)*|stroke(-\w+)*|opacity)$/;

/** Replays show how a page was used, never what children, families and teachers have on it. */
export function maskEvent({ data }: ReplayEvent): void {
  if (data.href) data.href = scrubUrl(data.href);
  if (data.text) data.text = maskField(data.text);
  for (const node of [data.node, ...(data.adds ?? []).map((added) => added.node)]) if (node) maskNode(node);
  for (const text of data.texts ?? []) text.value &&= maskText(text.value);
  for (const change of data.attributes ?? []) change.attributes = maskAttributes(change.attributes);
}

function maskNode(node: DrawnNode): void {
  if (node.textContent) node.textContent = maskText(node.textContent);
  if (node.attributes) node.attributes = maskAttributes(node.attributes);
  node.childNodes?.forEach(maskNode);
}

const maskText = (text: string): string => text.replace(/\S/g, "*");

/** Not even how long a password is. */
const maskField = (text: unknown): string => (text ? "***" : "");

function maskAttributes(attributes: Attributes): Attributes {
  const looks = Object.entries(attributes).filter(([name, value]) => isLook(name, value));
  if ("value" in attributes) looks.push(["value", maskField(attributes.value)]);
  return Object.fromEntries(looks);
}

function isLook(name: string, value: unknown): boolean {
  // Whether something is pressed, disabled or selected, and what an element has lost.
  if (!value || value === true || value === "true" || value === "false") return true;
  const text = JSON.stringify(value);
  if (name === "src" || name === "href") return OWN_FILES.some((folder) => text.startsWith(`"${folder}`));
  // Styles may show a photo.
  return LOOKS.test(name) && (name === "_cssText" || !text.includes("url("));
}
