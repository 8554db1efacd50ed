import type { BlogPasswordReply } from "../../src/core/records/blog";
import { BLOG_ERRORS } from "../../src/core/records/classes";
import type { ApiRequest } from "../http/api";
import { ServiceError } from "../http/errors";
import { givePass } from "./password";
import { namedBlog, publicBlog, readBlog } from "./readers";

export function checkPassword(request: ApiRequest): BlogPasswordReply {
  return givePass(request, publicBlog(request, namedBlog(request)));
}

/** Whoever is still at the password hasn't arrived: the visit counts when they come back with the token. */
export function countVisit(request: ApiRequest): void {
  try {
    const { blog_id } = readBlog(request).blog;
    request.db.run("UPDATE blog SET num_visits = num_visits + 1 WHERE blog_id = @blog_id", { blog_id });
  } catch (error) {
    const isLocked =
      error instanceof ServiceError && error.errorDict.error_code === BLOG_ERRORS.passwordChanged;
    if (!isLocked) throw error;
  }
}
