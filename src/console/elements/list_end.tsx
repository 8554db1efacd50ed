import { observer } from "mobx-react-lite";
import { CircularProgress } from "../../design/core/circular_progress";
import { isLineLost } from "../../core/api/api_error";
import type { PagedList } from "../data/paged_list";
import styles from "./list_end.module.css";
import { LoadFailure } from "./show";
import { TryAgain } from "./try_again";

interface ListEndProps {
  list: Pick<PagedList<unknown>, "isLoading" | "error" | "items" | "loadMoreItems">;
}

/** Stands below what has come of a list: whether more is on its way, or what keeps it. */
export const ListEnd = observer(function ListEnd({ list }: ListEndProps) {
  const { isLoading, error, items, loadMoreItems } = list;
  // Another one for each page: the first needn't move to the end of what it has brought.
  if (isLoading) return <CircularProgress key={items.length} className={styles.waiting} />;
  if (isLineLost(error)) return <LoadFailure error={error} onTryAgain={loadMoreItems} />;
  // Other failures have been told.
  return error ? <TryAgain onClick={loadMoreItems} /> : null;
});
