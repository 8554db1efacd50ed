import { observer } from "mobx-react-lite";
import { LookUp } from "../frame/look_up";
import { NotificationRows } from "./notification_rows";
import styles from "./notifications.module.css";
import type { NotificationSearch } from "./search";

const PAGE_SIZES = [10, 25];

interface SearchTabProps {
  search: NotificationSearch;
  /** What the box takes. */
  takes: string;
}

export const SearchTab = observer(function SearchTab({ search, takes }: SearchTabProps) {
  const { wanted, found, table, lookUp } = search;
  const name = found?.person?.display_name ?? found?.org?.name;
  return (
    <>
      <div className={styles.tools}>
        <LookUp placeholder={takes} applied={wanted} onLookUp={lookUp} />
      </div>
      {found && (
        <div className={styles.found}>
          {found.item?.main_image_url && <img src={found.item.main_image_url} alt="The post" />}
          {name && <h2 dir="auto">{name}</h2>}
          <span>Result Count: {found.count.toLocaleString()}</span>
        </div>
      )}
      {wanted && <NotificationRows table={table} sizes={PAGE_SIZES} />}
    </>
  );
});
