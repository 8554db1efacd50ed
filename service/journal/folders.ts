/*
 * Answers the requests about the folders of a class: it lists them with counts of posts, and adds,
 * changes or removes one. For a listing, the request becomes a scope, an SQL condition with its
 * values, and the counting queries take it over, so each number covers the posts in that scope.
 * Changes check first that the person manages the class, and those to an existing folder also that
 * it belongs there. Both replies with a single folder have the shape of the listed ones, count
 * included.
 */
import type { RecordList } from "../../src/core/records/account";
import { TEACHERS_FOLDERS } from "../../src/core/records/item";
import type { ClassFolder } from "../../src/core/records/class_info";
import type { Database } from "../database/database";
import type { ApiRequest } from "../http/api";
import { gone, refused } from "../http/errors";
import type { Parameters } from "../http/parameters";
import { newId } from "../ids";
import { allow, type PersonSession, type Session } from "../rights";
import { FOLDER_COLUMNS } from "../people/present_class";
import { managedClass } from "../people/requested_class";
import { managesClass } from "../people/rights";
import { classScope, classViewer, familyScope, type Scope } from "./scopes";

interface FolderSection {
  name: string;
  tags: RecordList<ClassFolder>;
}

/**
 * The folders of a class with the number of posts that the viewer sees in them. "tag_list" picks folders for a post,
 * "filter_list" narrows a feed, "class_folder_list" is for changing them.
 */
export function folderSections(request: ApiRequest<Session>): { tag_lists: FolderSection[] } {
  const { db, parameters } = request;
  const viewer = classViewer(request);
  const scope = classScope(request, viewer);
  // Narrowing the scope has to come before the first count, as the folders of the class and those
  // for teachers are both counted with it.
  const personId = parameters.optionalText("person_id");
  if (personId) {
    scope.condition +=
      " AND item.item_id IN (SELECT item_id FROM item_person WHERE person_id = @countedPerson)";
    scope.values.countedPerson = personId;
  }
  const folders = {
    name: "FOLDERS",
    tags: { objects: countedFolders(db, parameters.text("class_id"), scope) },
  };
  const mode = parameters.optionalText("mode") ?? "filter_list";
  // Without a mode the request counts as "filter_list". Families, students and colleagues stop
  // here, and so does a manager who is changing folders, since the teachers' folders are no rows
  // of class_tag.
  if (viewer.relation !== "manager" || mode === "class_folder_list") return { tag_lists: [folders] };

  // `mark` is the column of item that stands for such a folder. It goes into the SQL as text, so
  // it has to come from the constant and not from a request, and it is taken out of what is sent.
  // A count of 0 stays for "tag_list", where an empty folder can still be picked, and drops out of
  // a filter.
  const own = TEACHERS_FOLDERS.map(({ mark, ...folder }) => ({
    ...folder,
    count: db.count(`SELECT count(*) FROM item WHERE ${scope.condition} AND item.${mark} = 1`, scope.values),
  })).filter(({ count }) => mode === "tag_list" || count);
  // New folders are put into the last section.
  return { tag_lists: [...(own.length ? [{ name: "TEACHERS ONLY", tags: { objects: own } }] : []), folders] };
}

export function childFolders(request: ApiRequest<PersonSession>): { tag_lists: FolderSection[] } {
  const { db, parameters } = request;
  const classId = parameters.text("class_id");
  const scope = familyScope(request, parameters.text("child_id"), classId);
  const folders = countedFolders(db, classId, scope).filter(({ count }) => count);
  return { tag_lists: [{ name: "FOLDERS", tags: { objects: folders } }] };
}

/**
 * The left join keeps folders without posts, whose missing count becomes 0. A post in two folders
 * counts in both. `folderClass` has a name of its own so that it doesn't overwrite a value of the
 * scope.
 */
function countedFolders(db: Database, classId: string, { condition, values }: Scope): ClassFolder[] {
  return db.all<ClassFolder>(
    `SELECT ${FOLDER_COLUMNS}, coalesce(count, 0) AS count FROM class_tag
     LEFT JOIN (SELECT tag_id, count(*) AS count FROM item_tag JOIN item USING (item_id)
       WHERE ${condition} GROUP BY tag_id) USING (tag_id)
     WHERE class_id = @folderClass ORDER BY folded(tag_name)`,
    { ...values, folderClass: classId },
  );
}

interface FolderReply {
  tag: ClassFolder;
}

export function addFolder({ db, service, parameters, session }: ApiRequest<PersonSession>): FolderReply {
  const { class_id } = managedClass({ db, parameters, session });
  // The spread comes last: a name of 250 characters is replaced by its first 200, and a colour
  // that was sent replaces the default.
  const tag = {
    tag_id: newId("tag"),
    tag_name: parameters.text("tag_name"),
    tag_color: "#396FBF",
    ...writtenFolder(parameters),
  };
  db.put("class_tag", { ...tag, class_id, create_date: service.now() });
  return { tag: { ...tag, count: 0 } };
}

export function editFolder(request: ApiRequest<PersonSession>): FolderReply {
  const { db, parameters } = request;
  const tagId = ownFolder(request);
  db.change("class_tag", { tag_id: tagId, ...writtenFolder(parameters) });
  // Read back after the change, so that the reply has the stored name and colour, also where just
  // one of them was sent.
  const [tag] = countedFolders(db, parameters.text("class_id"), classScope(request)).filter(
    ({ tag_id }) => tag_id === tagId,
  );
  return { tag: tag! };
}

/** What isn't sent stays: a co-teacher may be at the same folder. */
function writtenFolder(parameters: Parameters): { tag_name?: string; tag_color?: string } {
  // An empty name is refused, a missing one is left out of the result. With a colour alone the
  // result has no tag_name, so the change leaves that column as it is.
  const name = parameters.typed("tag_name");
  if (name === "") throw refused("Please enter a name for the folder!");
  const color = parameters.optionalText("tag_color_value");
  return {
    ...(name && { tag_name: name.slice(0, 200) }),
    ...(color && { tag_color: color.slice(0, 40) }),
  };
}

/** The posts in it stay. */
export function removeFolder(request: ApiRequest<PersonSession>): void {
  request.db.remove("class_tag", { tag_id: ownFolder(request) });
}

function ownFolder({ db, parameters, session }: ApiRequest<PersonSession>): string {
  const [classId, tagId] = [parameters.text("class_id"), parameters.text("tag_id")];
  // Rights come before the lookup, so whoever doesn't manage the class is refused alike whether
  // the folder exists or not. The class is part of the lookup because managing one class gives no
  // right to the folders of another.
  allow(managesClass(db, session.personId, classId));
  if (!db.has("SELECT 1 FROM class_tag WHERE tag_id = @tagId AND class_id = @classId", { tagId, classId })) {
    throw gone("This folder no longer exists.");
  }
  return tagId;
}
