import type { RecordList } from "../../src/core/records/account";
import type { CalendarDayCount, ItemRecord, StudentFeedFilters } from "../../src/core/records/item";
import type { ItemRow } from "../access/posts";
import type { ApiRequest } from "../http/api";
import type { Session } from "../rights";
import { list } from "../http/record_list";
import { feedFilters } from "./feeds";
import { presentItems } from "./presenters";
import type { Scope } from "./scopes";

export const DAY = 24 * 3600;

type ScopeOf<Who extends Session> = (request: ApiRequest<Who>) => Scope;

/** Seconds by which the viewer's clock is ahead of UTC: their calendar days are counted, not the service's. */
export function clockOffset({ parameters }: Pick<ApiRequest, "parameters">): number {
  return Math.min(Math.max(parameters.number("_tz_offset") ?? 0, -DAY), DAY);
}

/** The viewer's days with posts, in order, by their number since 1970. */
export function countDays(request: Pick<ApiRequest, "db" | "parameters">, { condition, values }: Scope) {
  return request.db.all<{ day: number; count: number }>(
    `SELECT CAST(floor((item.create_date + @offset) / ${DAY}) AS INTEGER) AS day, count(*) AS count
     FROM item WHERE ${condition} GROUP BY day ORDER BY day`,
    { ...values, offset: clockOffset(request) },
  );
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
    const days = countDays(request, scope);
    const today = Math.floor((service.now() + clockOffset(request)) / DAY);
    const counts = new Map(days.map(({ day, count }) => [day, count]));
    const first = new Date((days[0]?.day ?? today) * DAY * 1000);
    const start = Date.UTC(first.getUTCFullYear(), first.getUTCMonth(), 1) / 1000 / DAY;
    const last = Math.max(today, days.at(-1)?.day ?? 0);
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
    const offset = clockOffset(request);
    const start =
      Math.floor(((parameters.number("timestamp") ?? service.now()) + offset) / DAY) * DAY - offset;
    const rows = db.all<ItemRow>(
      `SELECT item.* FROM item WHERE ${condition} AND item.create_date >= @start AND item.create_date < @end
       ORDER BY item.create_date DESC LIMIT 500`,
      { ...values, start, end: start + DAY },
    );
    return { items: list(presentItems(service, rows, viewerOf)) };
  };
