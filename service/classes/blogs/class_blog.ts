/*
 * Creates, edits and presents the blog of a class. Work on an existing blog starts with a lookup
 * that also checks that the caller manages its class. Creating and editing share their steps:
 * helpers turn the request into column values that hold only what was sent, a last check looks at
 * protection and password together, and the row is written in a transaction. The reply is then
 * built from the row as it was read back, with the sealed password opened for those who manage the
 * class.
 */
import type { ClassBlog, SubdomainCheck } from "../../../src/core/records/classes";
import { LONGEST_SUBDOMAIN } from "../../../src/core/records/creation_limits";
import type { Database, Values } from "../../database/database";
import type { Tables } from "../../database/tables";
import { storePicture } from "../../files/store_picture";
import { fileUrl, holdFile } from "../../files/stored_files";
import type { ApiRequest } from "../../http/api";
import { gone, overtaken, refused } from "../../http/errors";
import { refuseToOverwrite } from "../../http/overwriting";
import { newId } from "../../ids";
import { allow, type PersonSession } from "../../rights";
import { hasBlockedWord, refuseBlockedName } from "../../people/blocked_words";
import { managedClass } from "../../people/requested_class";
import { managesClass } from "../../people/rights";
import type { ClassRow } from "../../people/rows";
import type { Service } from "../../service";
import { changeSettings } from "../settings/change_settings";

/**
 * A new subdomain over its limit is refused; the other texts are cut to theirs without a message.
 */
const LONGEST = { subdomain: LONGEST_SUBDOMAIN, name: 200, description: 1000, password: 200 };

export type BlogRow = Tables["blog"];

export function blogRow(db: Database, blogId: string): BlogRow | undefined {
  return db.get<BlogRow>("SELECT * FROM blog WHERE blog_id = @blogId", { blogId });
}

const urlPrefix = ({ pageOrigin }: Service) => `${pageOrigin}/blog/`;

/** What everybody may know of a blog. */
export function presentBlog(service: Service, row: BlogRow) {
  // Says nothing of a password, not even whether there is one, so it can also serve people who
  // don't manage the class.
  return {
    id: row.blog_id,
    name: row.name,
    subdomain: row.subdomain,
    url: urlPrefix(service) + row.subdomain,
    description: row.description,
    header_image_url: row.header_image ? fileUrl(service, row.header_image) : undefined,
    show_folders: Boolean(row.show_folders),
    comments_enabled: Boolean(row.comments_enabled),
  };
}

/** For those who look after it. */
function presentOwnBlog(service: Service, row: BlogRow): ClassBlog {
  return {
    ...presentBlog(service, row),
    password_enabled: Boolean(row.password_enabled),
    password: row.password === null ? undefined : service.secrets.unseal(row.password),
  };
}

/**
 * The row has to come first, since it names the class whose managers may go on.
 */
function ownBlog({ db, parameters, session }: ApiRequest<PersonSession>): BlogRow {
  const row = blogRow(db, parameters.text("blog_id"));
  if (!row) throw gone("This blog no longer exists.");
  allow(managesClass(db, session.personId, row.class_id));
  return row;
}

export function ownBlogInfo(request: ApiRequest<PersonSession>): { blog: ClassBlog } {
  return { blog: presentOwnBlog(request.service, ownBlog(request)) };
}

/**
 * Returns the message instead of throwing it: checkSubdomain reports it as an answer, givenTexts
 * refuses the request with it.
 */
function subdomainFault(
  { db, session }: ApiRequest<PersonSession>,
  subdomain: string,
  blogId?: string,
): string | undefined {
  // "room-12" passes; "-room", "room--12" and an empty text don't, as each hyphen needs a letter
  // or digit on both sides.
  if (subdomain.length > LONGEST.subdomain || !/^[a-z0-9]+(-[a-z0-9]+)*$/i.test(subdomain)) {
    return `Please use up to ${LONGEST.subdomain} letters, digits and single hyphens.`;
  }
  if (hasBlockedWord(db, "default_bad_words", subdomain)) {
    return "This address has words that don't belong in a classroom.";
  }
  const holder = db.get<ClassRow>(
    "SELECT class.* FROM blog JOIN class USING (class_id) WHERE subdomain = @subdomain AND blog_id IS NOT @blogId",
    { subdomain, blogId },
  );
  // The name of the archived class is told only to somebody who manages it.
  if (!holder) return undefined;
  // Last year's, mostly: its teachers would look for it in vain.
  return holder.archive_date !== null && managesClass(db, session.personId, holder.class_id)
    ? `The blog of your archived class "${holder.class_name}" has this address.`
    : "Another blog has this address already.";
}

/**
 * An answer in advance only: somebody may take the address meanwhile, so createBlog checks again
 * in its transaction.
 */
export function checkSubdomain(request: ApiRequest<PersonSession>): SubdomainCheck {
  const { service, parameters } = request;
  const message = subdomainFault(request, parameters.text("subdomain").trim());
  return { available: message === undefined, message, url_prefix: urlPrefix(service) };
}

/** The texts of a request, within their limits. */
function givenTexts(request: ApiRequest<PersonSession>, row?: BlogRow): Values {
  const { db, parameters } = request;
  const [subdomain, name] = [parameters.typed("subdomain"), parameters.typed("name")];
  // An address that stays the same isn't checked again, so a blog can keep one that today's word
  // list would refuse.
  const isNew = subdomain !== undefined && subdomain !== row?.subdomain;
  const fault = isNew ? subdomainFault(request, subdomain, row?.blog_id) : undefined;
  if (fault) throw refused("This address can't be used.", fault);
  if (name === "") throw refused("Please enter a name for the blog!");
  refuseBlockedName(db, name, row?.name);
  const texts = { subdomain, name, description: parameters.typed("description") };
  // What wasn't sent is left out, so that an edit doesn't touch its column.
  return Object.fromEntries(
    Object.entries(texts).flatMap(([key, text]) =>
      text === undefined ? [] : [[key, text.slice(0, LONGEST[key as keyof typeof texts])]],
    ),
  );
}

const SWITCHES = ["show_folders", "comments_enabled", "password_enabled"] as const;

function givenSwitches({ parameters }: ApiRequest<PersonSession>): Values {
  return Object.fromEntries(
    SWITCHES.filter((name) => parameters.has(name)).map((name) => [name, parameters.flag(name)]),
  );
}

/**
 * Connected classes remember the version, so it rises only with a real change: at version 3, the
 * same password again changes nothing and another one makes it 4. An empty one leaves the stored
 * password as it is.
 */
function givenPassword({ service, parameters }: ApiRequest<PersonSession>, row?: BlogRow): Values {
  const password = parameters.typed("password")?.slice(0, LONGEST.password);
  if (!password || (row?.password && service.secrets.unseal(row.password) === password)) return {};
  return { password: service.secrets.seal(password), password_version: (row?.password_version ?? 0) + 1 };
}

export function createBlog(request: ApiRequest<PersonSession>): { blog: ClassBlog } {
  const { service, db, parameters } = request;
  const row = managedClass(request);
  const { class_id } = row;
  // Called only to insist on both texts, because givenTexts takes a missing one for unchanged.
  parameters.text("subdomain");
  parameters.text("name");
  const blog_id = newId("blog");
  db.transaction(() => {
    if (db.has("SELECT 1 FROM blog WHERE class_id = @class_id", { class_id })) {
      throw overtaken(
        "This class has a blog already.",
        "It was created a moment ago. Please reload the page to see it.",
      );
    }
    const given = { ...givenTexts(request), ...givenSwitches(request), ...givenPassword(request) };
    refuseOpenProtection(given);
    db.put("blog", { blog_id, class_id, ...given, create_date: service.now() });
    // Without blog_enabled the new blog would count as switched off, so both are written together.
    changeSettings(service, row, { blog_enabled: true, can_student_blog: true });
  });
  return { blog: presentOwnBlog(service, blogRow(db, blog_id)!) };
}

export async function editBlog(request: ApiRequest<PersonSession>): Promise<{ blog: ClassBlog }> {
  const { service, db, parameters, session } = request;
  const { blog_id, class_id } = ownBlog(request);
  const picture = parameters.optionalText("header_image");
  // Stored before the transaction, whose callback can't wait. The rights were checked above, so
  // nobody stores a picture for a class they don't manage.
  const header_image = picture && (await storePicture({ service, session, classId: class_id }, picture));
  db.transaction(() => {
    // It may have gone while the picture came in.
    const row = ownBlog(request);
    refuseToOverwrite(parameters, row, ["name", "description"]);
    // Later entries win: with both a removal and a new picture in the request, the new picture
    // stays.
    const changes: Values = {
      ...givenTexts(request, row),
      ...givenSwitches(request),
      ...givenPassword(request, row),
      ...(parameters.flag("remove_header_image") && { header_image: null }),
      ...(header_image && { header_image }),
    };
    // The stored password goes in first, so protection can be switched on again without typing it
    // anew.
    refuseOpenProtection({ password: row.password, ...changes });
    if (header_image) holdFile(db, header_image);
    db.change("blog", { ...changes, blog_id });
  });
  return { blog: presentOwnBlog(service, blogRow(db, blog_id)!) };
}

/** A blog that says it is protected must not be open. */
function refuseOpenProtection({ password_enabled, password }: Values): void {
  if (password_enabled && !password) throw refused("Please enter a password for the blog!");
}
