// Each icon is drawn once: as a component where the page has one, else in public/images/icons. Its pictures in other
// colours, and the bitmaps that stand in instructions, are made here: in development when the page asks for one, in a
// build for all that the tables name.
import { existsSync, readFileSync } from "node:fs";
import sharp from "sharp";
import { runnerImport, type Plugin } from "vite";
import { ImageAssets } from "../src/design/pictures/image_assets.ts";
import { IMAGE_PATHS } from "../src/design/pictures/image_paths.ts";
import { icon, type IconForm } from "../src/design/pictures/picture_address.ts";
import { SHORT_CODES, shortCodePicture } from "../src/design/pictures/short_codes.ts";

/**
 * Components are drawn in this colour, and inForm searches for this exact text to recolour a
 * picture. A drawing in public/images/icons that spells its colour differently would keep it in
 * every form.
 */
const INK = "#333333";

/**
 * The wide key type lets any word from an address be looked up and come back undefined, while
 * `satisfies` still rejects a key that is no IconForm.
 */
const COLORS: Partial<Record<string, string>> = {
  white: "#FFFFFF",
  gray: "#5E6676",
  disabled: "#8E96A6",
  blue: "#396FBF",
  green: "#00884F",
  red: "#D50101",
  orange: "#C84B0E",
} satisfies Partial<Record<IconForm, string>>;

const CIRCLES: Partial<Record<string, [circle: string, icon: string]>> = {
  light_circle: ["#EBF6FF", "#396FBF"],
  green_circle: ["#00884F", "#FFFFFF"],
} satisfies Partial<Record<IconForm, [string, string]>>;

/**
 * Keys are file names without scale and ending, already decoded, hence the blank in one of them.
 * Values are addresses that makePicture resolves in turn.
 */
const SHORT_CODE_DRAWINGS: Record<string, string> = {
  add_response_button: icon("add_response"),
  add_page_shortcut: icon("add_page"),
  voice_label: icon("microphone"),
  arrow_shortcut: icon("forward"),
  background_shortcut: icon("background"),
  blog_shortcut: icon("blog"),
  "camera roll_shortcut": icon("photo"),
  caption_shortcut: icon("caption"),
  checkmark_green_xs: icon("check_circle", "green"),
  comment_shortcut: icon("comment"),
  more_shortcut: icon("more"),
  draft_shortcut: icon("draft", "orange"),
  drawing_shortcut: icon("drawing"),
  eraser_shortcut: icon("eraser"),
  upload_shortcut: icon("upload"),
  frame_voice_shortcut: icon("microphone", "framed"),
  frame_photo_shortcut: icon("camera", "framed"),
  frame_record_shortcut: icon("record", "framed"),
  frame_label_shortcut: icon("letter_t", "framed"),
  frame_student_choice_shortcut: icon("choice", "framed"),
  frame_upload_shortcut: icon("upload", "framed"),
  frame_video_shortcut: icon("video", "framed"),
  glowpen_shortcut: icon("glow_pen"),
  expand_shortcut: icon("expand"),
  highlighter_shortcut: icon("highlighter"),
  label_shortcut: icon("letter_t"),
  like_shortcut: icon("like"),
  link_shortcut: icon("link"),
  mic_shortcut: icon("microphone"),
  move_pen_shortcut: icon("hand"),
  note_shortcut: icon("note"),
  pages_shortcut: icon("pages"),
  pause_shortcut: icon("pause"),
  pen_shortcut: icon("pen"),
  pencil_shortcut: icon("pencil"),
  photo_shortcut: icon("camera"),
  add_green_xs: icon("add", "green_circle"),
  redo_shortcut: icon("redo"),
  shapes_shortcut: icon("shapes"),
  record_xs: icon("stop"),
  kivora: icon("kivora"),
  undo_shortcut: icon("undo"),
  video_shortcut: icon("video"),
  zoom_shortcut: icon("zoom"),
};
const SHORT_CODE_HEIGHT = 18;

export function pictures(): Plugin {
  return {
    name: "pictures",
    configureServer(server) {
      server.middlewares.use((request, response, next) => {
        const address = decodeURI(request.url?.split("?")[0] ?? "");
        if (!address.startsWith("/images/")) return next();
        makePicture(address).then((picture) => {
          // This handler runs before Vite's own, so what can't be drawn has to be passed on, or
          // files in public would never be served.
          if (!picture) return next();
          response.setHeader("content-type", address.endsWith(".png") ? "image/png" : "image/svg+xml");
          response.end(picture);
        }, next);
      });
    },
    async generateBundle() {
      await Promise.all(
        [...pictureAddresses()].map(async (address) => {
          // Vite copies the public folder into the build itself, so only what is absent there is
          // made.
          if (existsSync(`public${address}`)) return;
          const source = await makePicture(address);
          // A table entry without a drawing stops the build rather than leaving a broken picture
          // on the page.
          if (!source) throw new Error(`Nobody has drawn ${address}`);
          this.emitFile({ type: "asset", fileName: address.slice(1), source });
        }),
      );
    },
  };
}

function pictureAddresses(): Set<string> {
  const addresses = new Set(SHORT_CODES.map(([, file]) => decodeURI(shortCodePicture(file))));
  // Tables may be nested to any depth: strings are taken as addresses, all else is searched
  // further. The set keeps an address named twice from being made twice.
  const collect = (table: object) => {
    for (const entry of Object.values(table)) {
      if (typeof entry === "string") addresses.add(entry);
      else collect(entry);
    }
  };
  collect(ImageAssets);
  collect(IMAGE_PATHS);
  return addresses;
}

/** What stands at an address that has no file of its own; nothing where no drawing serves for it. */
async function makePicture(address: string): Promise<string | Buffer | undefined> {
  const bitmap = address.match(/^\/images\/shortcuts\/(.+?)(?:@?([34])x)?\.png$/);
  if (bitmap) {
    const [, name, scale = "3"] = bitmap;
    const drawing = SHORT_CODE_DRAWINGS[name];
    return drawing && toBitmap(drawing, SHORT_CODE_HEIGHT * Number(scale));
  }
  // "pen.blue.svg" gives the name "pen" and the form "blue". Without a match both are undefined,
  // and so is the result.
  const [, name, form] = address.match(/^\/images\/icons\/(\w+)(?:\.(\w+))?\.svg$/) ?? [];
  const ink = name && (await inInk(name));
  return ink && form ? inForm(ink, form) : ink;
}

async function toBitmap(drawing: string, height: number): Promise<Buffer | undefined> {
  const svg = await makePicture(drawing);
  // Rendering at 600 dpi instead of sharp's default of 72 gives the resize more pixels to work
  // from, which keeps edges crisp. The width follows from the height.
  return svg ? sharp(Buffer.from(svg), { density: 600 }).resize({ height }).png().toBuffer() : undefined;
}

type Components = typeof import("./draw_component.tsx");
/**
 * Holds the promise, not the module, so that pictures made at the same time in a build share one
 * load.
 */
let components: ReturnType<typeof runnerImport<Components>> | undefined;

async function inInk(name: string): Promise<string | undefined> {
  const file = `public/images/icons/${name}.svg`;
  // A file wins over a component of the same name.
  if (existsSync(file)) return readFileSync(file, "utf8");
  components ??= runnerImport<Components>("./scripts/draw_component.tsx", { plugins: [withoutStyles] });
  return (await components).module.drawComponent(name, INK);
}

/** A picture has none, and Vite can't load them outside a page. */
const withoutStyles: Plugin = {
  name: "without styles",
  enforce: "pre",
  resolveId: (id) => (id.endsWith(".css") ? "no-styles" : undefined),
  load: (id) => (id === "no-styles" ? "export default {}" : undefined),
};

function inForm(ink: string, form: string): string | undefined {
  const color = COLORS[form];
  // With a string as pattern, only the first occurrence is replaced, so the ink should stand in a
  // drawing once.
  if (color) return ink.replace(INK, color);

  // Splits at the first ">", so a drawing must begin with its svg tag, with no XML declaration or
  // comment before it.
  const shapes = ink.slice(ink.indexOf(">") + 1, ink.lastIndexOf("</svg>"));
  const head = ink.slice(0, ink.indexOf(">") + 1);
  const circle = CIRCLES[form];
  if (circle) {
    const [ground, color] = circle;
    // Centres the icon on a field of 24: 24 * .6 = 14.4, which leaves 4.8 on each side. The stroke
    // shrinks along, from 2.6 to about 1.56. The circle comes first, as later shapes cover earlier
    // ones.
    return `${head.replace(INK, color)}<circle cx="12" cy="12" r="12" fill="${ground}" stroke="none"/><g transform="translate(4.8 4.8) scale(.6)" stroke-width="2.6">${shapes}</g></svg>`;
  }
  if (form === "framed") {
    const edge = `<rect x="1.5" y="1.5" width="21" height="21" rx="4" stroke-dasharray="3.7 3.5" stroke-dashoffset="1"/>`;
    // The edge stays outside the scaled group and keeps its full size. Inside, 24 * .54 is about
    // 13, which leaves 5.5 on each side. Any other form falls through and yields nothing.
    return `${head.replace(INK, COLORS.blue!)}${edge}<g transform="translate(5.5 5.5) scale(.54)" stroke-width="3">${shapes}</g></svg>`;
  }
}
