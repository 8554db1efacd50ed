import { Readable } from "node:stream";
import type { BulkUpdateModelType } from "../../../src/core/records/bulk_update";
import type { TaskInfo } from "../../../src/core/records/tasks";
import { startTask } from "../../core/tasks";
import { csvLine } from "../../files/csv";
import type { ApiRequest } from "../../http/api";
import { refused } from "../../http/errors";
import { offerFile } from "../../files/unused_files";
import { nextTurn } from "../../pauses";
import type { PersonSession } from "../../rights";
import { administeredSchool } from "../../people/administered_school";
import { ARCHIVED, KIVORA_ID } from "./columns";
import type { Cells } from "./file_row";
import { MODELS } from "./models";
import type { SchoolWork } from "./models/model";

/** The first character tells spreadsheets that names may hold any letter. */
const BYTE_ORDER_MARK = "\uFEFF";
const LINES_AT_ONCE = 100;

/** As the page names the files when it asks for them back. */
const FILE_NAMES: Record<BulkUpdateModelType, string> = {
  class: "Classes",
  family: "Families",
  lesson_restrictions: "Lesson restrictions",
  skill: "Skills",
  student: "Students",
  teacher: "Teachers",
};

/** All that the school has now, to be edited and sent back. */
export function downloadData(request: ApiRequest<PersonSession>): TaskInfo {
  const { service, parameters, session } = request;
  const school: SchoolWork = { service, orgId: administeredSchool(request), adminId: session.personId };
  const type = modelType(parameters.text("model_type"));
  const model = MODELS[type];
  const withArchived = parameters.flag("include_archived");
  return startTask(service, {
    personId: session.personId,
    orgId: school.orgId,
    work: async () => {
      const address = await offerFile(
        request,
        "csv",
        Readable.from(
          recordTable([KIVORA_ID, ...model.columns], model.ids(school, withArchived), (id) =>
            model.cells(school, id),
          ),
        ),
      );
      return { download_url: `${address}?save_as=${encodeURIComponent(FILE_NAMES[type])}` };
    },
  });
}

/** A few records at a time, with the id of each in the first column. */
export async function* recordTable(
  columns: readonly string[],
  ids: readonly string[],
  cellsOf: (id: string) => Cells | undefined,
) {
  yield BYTE_ORDER_MARK + csvLine([...columns]);
  for (let start = 0; start < ids.length; start += LINES_AT_ONCE) {
    await nextTurn();
    const lines = ids.slice(start, start + LINES_AT_ONCE).map((id) => {
      // Some may have left the school meanwhile.
      const cells = cellsOf(id);
      return cells ? csvLine([id, ...columns.slice(1).map((column) => cells[column] ?? "")]) : "";
    });
    yield lines.join("");
  }
}

/** For new records. Spreadsheets open it, whoever made them. */
export function blankFile({ parameters, context }: ApiRequest): Response {
  const type = modelType(parameters.text("model_type"));
  const columns = MODELS[type].columns.filter((column) => column !== ARCHIVED);
  return context.body(BYTE_ORDER_MARK + csvLine(columns), 200, {
    "content-type": "text/csv; charset=utf-8",
    "content-disposition": `attachment; filename="New ${FILE_NAMES[type].toLowerCase()}.csv"`,
  });
}

export function modelType(name: string): BulkUpdateModelType {
  if (!Object.hasOwn(MODELS, name)) throw refused("Such data can't be changed by file.");
  return name as BulkUpdateModelType;
}
