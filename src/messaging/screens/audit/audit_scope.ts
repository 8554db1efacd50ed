import { AUDIT_DATE_FORMAT, AUDIT_MAX_RANGE_DAYS } from "../../audit/date_range";
import type { AuditScope } from "../../audit/messaging_audit";
import { dayjs } from "../../../strings";

/** What the address asks for. Without whole dates, the first before the last, there is nothing to ask. */
export function readAuditScope(
  params: Partial<Record<string, string>>,
  search: string,
): { scope?: AuditScope; isValidRange: boolean } {
  const query = new URLSearchParams(search);
  const [startDate, endDate] = [query.get("start_date") ?? "", query.get("end_date") ?? ""];
  const [start, end] = [startDate, endDate].map((text) => dayjs(text, AUDIT_DATE_FORMAT, true));
  const isValidRange =
    start!.isValid() &&
    end!.isValid() &&
    !start!.isAfter(end) &&
    !start!.add(AUDIT_MAX_RANGE_DAYS, "day").isBefore(end);
  const auditType = params.auditType === "class" ? "class" : "person";
  const orgId = query.get("org") ?? undefined;
  // A person is the business of a school only.
  if (!isValidRange || (auditType === "person" && !orgId)) return { isValidRange };
  return { isValidRange, scope: { auditType, auditId: params.auditId ?? "", orgId, startDate, endDate } };
}
