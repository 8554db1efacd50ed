import type { BulkUpdateModelType } from "../../../src/core/records/bulk_update";
import { csvLine } from "../../files/csv";
import type { ApiRequest } from "../../http/api";
import { ServiceError } from "../../http/errors";
import { COLUMNS, templateColumns } from "./columns";

/** The first character tells spreadsheets that names may hold any letter. */
const BYTE_ORDER_MARK = "\uFEFF";

/** For new records. Spreadsheets open it, whoever made them. */
export function blankFile({ parameters, context }: ApiRequest): Response {
  const type = modelType(parameters.text("model_type"));
  return context.body(BYTE_ORDER_MARK + csvLine(templateColumns(type)), 200, {
    "content-type": "text/csv; charset=utf-8",
    "content-disposition": `attachment; filename="New ${type}.csv"`,
  });
}

export function modelType(name: string): BulkUpdateModelType {
  if (!Object.hasOwn(COLUMNS, name)) throw new ServiceError(400, "Such data can't be changed by file.");
  return name as BulkUpdateModelType;
}
