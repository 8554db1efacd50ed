import { readFile } from "node:fs/promises";
import QRCode from "qrcode";
import { FILE_HEADERS } from "../files/serve";
import { NotFound } from "../http/errors";
import type { Subsystem } from "../subsystem";
import type { ClassCode } from "./class_codes";
import { makeDemoSchool } from "./demo";
import { ICONS, ICONS_FOLDER } from "./icons";

const DRAWING_HEADERS = {
  ...FILE_HEADERS,
  "content-type": "image/svg+xml",
  "content-security-policy": "default-src 'none'",
};

export const school: Subsystem = {
  schema: new URL("schema.sql", import.meta.url),

  addRoutes({ app }, { db }) {
    app.get("/files/icons/:file", async (context) => {
      const icon = ICONS.find((name) => context.req.param("file") === `${name}.svg`);
      if (!icon) throw new NotFound();
      // Dozens of them stand on every page; a newer Kivora may draw them anew.
      const headers = { ...DRAWING_HEADERS, "cache-control": "public, max-age=86400" };
      return context.body(await readFile(new URL(`${icon}.svg`, ICONS_FOLDER)), 200, headers);
    });

    // The picture of a QR code. Its address names the picture, not the code, which would let people in.
    app.get("/files/codes/:file", async (context) => {
      const row = db.get<ClassCode>("SELECT * FROM class_code WHERE image_id = @id", {
        id: context.req.param("file").replace(/\.svg$/, ""),
      });
      if (!row) throw new NotFound();
      if (!row.is_shown) db.change("class_code", { code: row.code, is_shown: true });
      const picture = await QRCode.toString(row.code, { type: "svg", margin: 2 });
      return context.body(picture, 200, { ...DRAWING_HEADERS, "cache-control": "no-store" });
    });
  },

  makeDemoData: makeDemoSchool,
};
