/*
 * Leads from a blog to its QR code and back. blogQrCode gives the address of a picture, and a
 * request to that address has blogQrPicture draw the blog's own URL. scanBlogCode takes the text
 * that a scanner has read and finds the blog by the subdomain in it.
 */
import QRCode from "qrcode";
import type { BlogQrCodeReply } from "../../src/core/records/blog";
import { presentBlog, type BlogRow } from "../classes/blogs/class_blog";
import { isBlogOff } from "../classes/blogs/connections";
import type { ApiRequest } from "../http/api";
import { namedBlog, publicBlog, readBlog } from "./readers";

export const PICTURE = "/api/class/blog/public/qr_code_picture";

export function blogQrCode(request: ApiRequest): BlogQrCodeReply {
  const { subdomain } = readBlog(request).blog;
  // The parameter must keep this name, as namedBlog looks for it when the picture is requested.
  const query = new URLSearchParams({ blog_subdomain: subdomain });
  return { qr_code_url: `${request.service.pageOrigin}${PICTURE}?${query}` };
}

/** The blog's address: any other scanner opens the blog itself. */
export async function blogQrPicture(request: ApiRequest): Promise<Response> {
  const { url } = presentBlog(request.service, publicBlog(request, namedBlog(request)));
  const picture = await QRCode.toBuffer(url, { margin: 2, width: 600 });
  return new Response(new Uint8Array(picture), { headers: { "content-type": "image/png" } });
}

/** Kivora's own scanner offers to connect the blog. */
export function scanBlogCode({ service, db }: ApiRequest, code: string): object | undefined {
  const prefix = `${service.pageOrigin}/blog/`;
  if (!code.startsWith(prefix)) return undefined;
  // One slash at the end is dropped, so "room-12/" finds "room-12". Anything else after the
  // subdomain stays in the search and finds no blog.
  const row = db.get<BlogRow>("SELECT * FROM blog WHERE subdomain = @subdomain", {
    subdomain: code.slice(prefix.length).replace(/\/$/, ""),
  });
  if (!row || isBlogOff(db, row)) return undefined;
  const { subdomain, password_enabled } = row;
  const { id, name, description, url } = presentBlog(service, row);
  // With a password the app looks the blog up once it knows that.
  return {
    type: "CONNECTED_BLOG",
    subdomain,
    require_password: Boolean(password_enabled),
    blog: { id, name, ...(!password_enabled && { description, url }) },
  };
}
