/*
 * Takes comments on blog posts from people with an account and from visitors who only give a name.
 * Both ways look the post up with `postOnBlog` and end in `keepComment`, marked as blog comments.
 */
import type { CommentsReply } from "../../src/core/records/item";
import { isRecaptchaToken, useRecaptchaToken } from "../accounts/recaptcha";
import type { ApiRequest } from "../http/api";
import { refused } from "../http/errors";
import { keepComment } from "../journal/comments";
import { actor, allow, person } from "../rights";
import { postOnBlog } from "./posts";
import { isOnOwnPage } from "./readers";

const LONGEST_NAME = 50;

/** By somebody with an account. */
export function commentAsPerson(request: ApiRequest): Promise<CommentsReply> {
  // In the app a student may write from a class's shared session, which `actor` accepts; the
  // blog's own page asks for a `person`.
  const { personId: author_id } = (isOnOwnPage(request) ? person : actor)(request.session);
  return keepComment(request, postOnBlog(request), { author_id, is_blog_comment: true });
}

/** By anybody who gives a name, and isn't a machine. */
export async function commentAsVisitor(request: ApiRequest): Promise<CommentsReply> {
  const { service, parameters } = request;
  // Classes read it in the app, where everybody has a name already.
  allow(isOnOwnPage(request));
  const post = postOnBlog(request);
  const visitor_name = parameters.typed("anonymous_author_name")?.slice(0, LONGEST_NAME);
  if (!visitor_name) throw refused("Please enter your name.");
  const recaptcha = parameters.optionalText("g_recaptcha_response");
  if (!isRecaptchaToken(service, recaptcha)) {
    throw refused("Further action required", "Please complete the ReCAPTCHA.");
  }
  // Comes last, so a missing name or post doesn't use up the token.
  useRecaptchaToken(recaptcha);
  const writer = { visitor_name, is_blog_comment: true };
  // Without the session the comment counts as a visitor's even if the browser is signed in.
  return keepComment({ ...request, session: null }, post, writer);
}
