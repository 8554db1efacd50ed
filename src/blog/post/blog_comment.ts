/*
 * Prepares and sends comments on blog posts, either under an account or under a typed name with a
 * reCAPTCHA response. The draft decides between the two when it is sent, and the comments in the
 * reply are put into the post on show.
 */
import { observable } from "mobx";
import { runInvisibleRecaptcha } from "../../accounts";
import { tellError } from "../../console/alerts/or_tell";
import { locationService } from "../../console/data/location_service";
import { post } from "../../core/api/request";
import type { AuthUser } from "../../core/records/account";
import type { CommentsReply } from "../../core/records/item";
import { clearWithUser } from "../../core/store/user_data";
import { tell } from "../../design/dialogs/ask";
import { draftFor, PLACES, type Draft, type Post } from "../../journal";
import { visitor } from "../visitor";
import { takeComments } from "./blog_posts";

export const AS_PERSON = "/api/class/blog/public/add_comment";
export const AS_VISITOR = "/api/class/blog/public/add_anonymous_comment";

/** Of somebody without an account. It stays for their next comment, unless they give one up. */
export const signature = observable({ name: "" });
clearWithUser({ clearUserData: () => (signature.name = "") });

/**
 * The user is fixed when the draft is made: one made without a user is sent as anonymous even if
 * somebody signs in meanwhile.
 */
export function newBlogComment(item: Post, user: AuthUser | undefined): Draft {
  const { item_id } = item;
  return draftFor(visitor.comments, {
    writer: user,
    place: PLACES.comment(item_id),
    // False means that nothing was sent, as the name or the proof was missing. A failing request
    // throws to the caller instead.
    async send(comment_text, key) {
      const author = user ? { user_id: user.person_id } : await proveVisitor("blogAnonymousComment");
      if (!author) return false;
      const params = { item_id, comment_text, ...author };
      takeComments(item, await post<CommentsReply>(user ? AS_PERSON : AS_VISITOR, params, { key }));
      return true;
    },
  });
}

export function isNamed(): boolean {
  if (!signature.name.trim()) {
    void tell({ message: "Please enter your name." });
    return false;
  }
  // The proof comes from Google's reCAPTCHA, so where Google is blocked an account is the way that
  // remains.
  if (!locationService.isCountryAGoogleBlockedCountries()) return true;
  void tell({
    title: "Sign In Required",
    message: "Please sign into your Kivora Account or Create Account to post comments.",
  });
  return false;
}

/** The name, and the proof that a person has given it. Nothing when the visitor has been told what is missing. */
export async function proveVisitor(context: string): Promise<object | undefined> {
  if (!isNamed()) return undefined;
  const anonymous_author_name = signature.name.trim();
  try {
    const g_recaptcha_response = await runInvisibleRecaptcha({ context });
    return { anonymous_author_name, g_recaptcha_response };
  } catch (error) {
    void tellError(error);
    return undefined;
  }
}
