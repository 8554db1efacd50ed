import { LIBRARY_ENVIRONMENTS, type LibraryEnvironment } from "../../../src/core/records/library_approval";
import type { Database } from "../../database/database";
import { isRecord, recordsIn, textOf } from "../../http/json_values";
import { isStaff } from "../../people/rights";
import type { PageRequest } from "./parts";

/** Activities that Kivora's editors recommend, in their order. */
export interface LibraryBoard {
  title: string;
  prompt_ids: string[];
}

/** What Kivora's editors add to a page of the library. What is left empty stays as it always is. */
interface Arrangement {
  title: string;
  introduction: string;
  boards: LibraryBoard[];
}

/** The pages that everybody sees alike. */
export const ARRANGED_PAGES = ["community", "kivora"];

const MOST = { boards: 20, activities: 24 };

/** As it was stored, whatever that is. */
export function storedArrangement(db: Database, environment: LibraryEnvironment, pageId: string): unknown {
  const row = db.get<{ configuration: string }>(
    "SELECT configuration FROM library_page WHERE environment = @environment AND page_id = @pageId",
    { environment, pageId },
  );
  return row
    ? JSON.parse(row.configuration)
    : ({ title: "", introduction: "", boards: [] } satisfies Arrangement);
}

/** Never fails: a page that somebody has arranged badly shows what it understands. */
export function arrangementOf(request: PageRequest, pageId: string): Arrangement {
  const stored = storedArrangement(request.service.db, environmentOf(request), pageId);
  const { title, introduction, boards } = isRecord(stored) ? stored : {};
  return {
    title: textOf(title, 200) ?? "",
    introduction: textOf(introduction, 2000) ?? "",
    boards: recordsIn(boards)
      .slice(0, MOST.boards)
      .map((board) => ({
        title: textOf(board.title, 200) ?? "",
        prompt_ids: (Array.isArray(board.prompt_ids) ? board.prompt_ids : [])
          .filter((id): id is string => typeof id === "string")
          .slice(0, MOST.activities)
          .map((id) => id.trim()),
      })),
  };
}

/** Staff look at the pages of "?environment=beta" before teachers get them. */
function environmentOf({ service, parameters, viewer }: PageRequest): LibraryEnvironment {
  const wanted = LIBRARY_ENVIRONMENTS.find((one) => one === parameters.optionalText("environment"));
  return wanted && viewer.personId && isStaff(service.db, viewer.personId) ? wanted : "prod";
}
