import { Link } from "../../design/core/link";

/** An id that leads to all that staff know of the account. */
export function PersonLink({ id }: { id: string }) {
  return <Link href={`#/admin/user/lookup/${encodeURIComponent(id)}`}>{id}</Link>;
}
