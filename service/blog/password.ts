/*
 * Opens protected blogs with signed tokens. `givePass` checks the password and signs a random id;
 * `isBlogToken` computes that signature again from the request's header and compares. The tokens
 * aren't stored, so the signature alone decides.
 */
import { randomBytes } from "node:crypto";
import type { BlogPasswordReply } from "../../src/core/records/blog";
import type { BlogRow } from "../classes/blogs/class_blog";
import { deviceOf, type ApiRequest } from "../http/api";
import { isSameText } from "../secrets";
import type { Service } from "../service";
import { guess } from "../slow_down";

const FREE_PASSWORDS = 10;

/** Whoever knows the password gets a token, which opens this one blog until its password changes. */
export function givePass(request: ApiRequest, blog: BlogRow): BlogPasswordReply {
  const { service, parameters } = request;
  // Somebody may have switched the protection off while the visitor was typing.
  if (blog.password_enabled) {
    // Guesses count for one blog and one address together, so wrong tries elsewhere don't hold up
    // this visitor.
    const subject = `blog password ${blog.blog_id} at ${deviceOf(request.context).address}`;
    const isRight = guess(service, { subject, free: FREE_PASSWORDS, what: "the blog" }, () =>
      isSameText(parameters.typed("password") ?? "", service.secrets.unseal(blog.password!) ?? ""),
    );
    if (!isRight) {
      return {
        is_valid: false,
        error_message: "This password is wrong. Please ask the teacher who manages the blog.",
      };
    }
  }
  const id = randomBytes(16).toString("hex");
  return { is_valid: true, blog_token: `${id}.${signatureOf(service, blog, id)}` };
}

function signatureOf({ secrets }: Service, { blog_id, password_version }: BlogRow, id: string): string {
  // With the version inside, going from 1 to 2 makes each older token fail.
  return secrets.sign(`blog ${blog_id} ${password_version} ${id}`);
}

/** An open blog needs none. */
export function isBlogToken({ service, context }: ApiRequest, blog: BlogRow): boolean {
  if (!blog.password_enabled) return true;
  const token = context.req.header("blogauthorization")?.replace(/^Bearer\s*/, "") ?? "";
  // Missing parts become empty text, so a request without the header is compared and refused
  // instead of throwing.
  const [id = "", signature = ""] = token.split(".");
  return isSameText(signature, signatureOf(service, blog, id));
}
