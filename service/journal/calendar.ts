import type { RecordList } from "../../src/core/records/account";
import type { CalendarDayCount, ItemRecord, StudentFeedFilters } from "../../src/core/records/item";
import type { ItemRow } from "../access/posts";
import { DAY, daysOf, quarterOf } from "../days";
import type { ApiRequest } from "../http/api";
import type { Session } from "../rights";
import { list } from "../http/record_list";
import { feedFilters } from "./feeds";
import { presentItems } from "./presenters";
import type { Scope } from "./scopes";

type ScopeOf<Who extends Session> = (request: ApiRequest<Who>) => Scope;

/** How many posts there are on each of the viewer's days, in order. */
export function countDays(
  request: Pick<ApiRequest, "db" | "parameters" | "context">,
  { condition, values }: Scope,
): Map<number, number> {
  const quarters = request.db.all<{ quarter: number; count: number }>(
    `SELECT ${quarterOf("item.create_date")} AS quarter, count(*) AS count
     FROM item WHERE ${condition} GROUP BY quarter ORDER BY quarter`,
    values,
  );
  return daysOf(request).count(quarters);
}

/**
 * How many posts there are on each day, from the first day of the month of the first post to today. Days without posts
 * are there too: the page takes a month that is missing for one that it hasn't loaded.
 */
export const calendarCounts =
  <Who extends Session>(scopeOf: ScopeOf<Who>) =>
  (request: ApiRequest<Who>): { counts: RecordList<CalendarDayCount>; filter_data?: StudentFeedFilters } => {
    const { service, parameters } = request;
    const scope = scopeOf(request);
    const counts = countDays(request, scope);
    const days = [...counts.keys()];
    const today = daysOf(request).dayOf(service.now());
    const first = new Date((days[0] ?? today) * DAY * 1000);
    const start = Date.UTC(first.getUTCFullYear(), first.getUTCMonth(), 1) / 1000 / DAY;
    const last = Math.max(today, days.at(-1) ?? 0);
    return {
      counts: list(
        Array.from({ length: last - start + 1 }, (_, index) => ({
          timestamp: (start + index) * DAY,
          count: counts.get(start + index) ?? 0,
        })),
      ),
      ...(parameters.flag("should_return_filter_data") && { filter_data: feedFilters(service, scope) }),
    };
  };

/** The posts of the viewer's day in which the instant lies. */
export const calendarItems =
  <Who extends Session>(scopeOf: ScopeOf<Who>) =>
  (request: ApiRequest<Who>): { items: RecordList<ItemRecord> } => {
    const { service, db, parameters } = request;
    const { condition, values, viewerOf } = scopeOf(request);
    const days = daysOf(request);
    const { start, end } = days.spanOf(days.dayOf(parameters.number("timestamp") ?? service.now()));
    const rows = db.all<ItemRow>(
      `SELECT item.* FROM item WHERE ${condition} AND item.create_date >= @start AND item.create_date < @end
       ORDER BY item.create_date DESC LIMIT 500`,
      { ...values, start, end },
    );
    return { items: list(presentItems(service, rows, viewerOf)) };
  };
